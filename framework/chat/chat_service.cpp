#include "framework/chat/chat_service.h"

#include "engine/scene/scene_object.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

void ChatService::Initialize() {
    if (auto* bundles = GetService<AssetBundlesService>())
        _contentReady = bundles->OnServiceInitialized.Add([this] { WarmUp(); });
}

void ChatService::WarmUp() {
    _contentReady.End();
    const std::string& asset = Config()._emojiLookupCacheAsset;
    auto* mono = GetService<MonoService>();
    if (asset.empty() || !mono) return;
    GetService<AssetBundlesService>()->LoadView(asset, {}, nullptr,
                                                [mono](const ResultOf<SceneObject*>& result) {
                                                    if (result.Failed()) return;
                                                    result.Data->KeepAcrossScenes();
                                                    mono->WaitForUpdateFrames(2, [object = Ref(result.Data)] {
                                                        if (object) object->Destroy();
                                                    });
                                                });
}

void ChatService::LoadEmojiAsset(const std::string& emojiAssetName,
                                 std::function<void(const ResultOf<EmojiAsset>&)> callback) {
    using Loaded = ResultOf<EmojiAsset>;
    if (!GetConfig()) return callback(Loaded::Failure("The configuration file is missing."));
    if (!IsEnabled()) return callback(Loaded::Failure("The chat service is disabled."));
    auto* bundles = GetService<AssetBundlesService>();
    if (!bundles) return callback(Loaded::Failure("emoji can't be loaded without the bundles' service"));
    bundles->LoadRecord<SpriteSet>("emoji", emojiAssetName, Config()._emojiAssetName,
                                   [callback](const ResultOf<SpriteSet>& result) {
                                       callback({result, std::make_shared<const SpriteSet>(result.Data)});
                                   });
}

void ChatService::Dispose() {
    _contentReady.End();
    BaseService::Dispose();
}

}  // namespace vantrel
