#include "framework/content/asset_bundles_service.h"

#include "engine/bundles/assets.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"

namespace vantrel {

void AssetBundlesService::InitializeManifest() {
    if (!IsInitialized()) return;
    _monoService = GetService<MonoService>();
    _updates = _monoService->OnUpdate.Add([this](float) { RunRequests(); });
    const std::string* embedded = _assets.FindData("manifest", "Embedded");
    ResultOf<BundleManifest> manifest = BundleManifest::Decode(embedded ? *embedded : "");
    if (manifest.Success()) {
        _manifest = std::move(manifest.Data);
    } else {
        Debugger::LogError("[Service][ABS] there is no content manifest", manifest.ToString());
    }
    // Told in the next frame, like everything that is loaded.
    _monoService->WaitForUpdateFrames(1, [this, hasManifest = manifest.Success()] {
        _state = hasManifest ? InitializationStates::Success : InitializationStates::Failed;
        OnServiceInitialized.Raise();
    });
}

bool AssetBundlesService::AssetExists(const std::string& asset, const std::string& fallbackAsset) const {
    const auto exists = [this](const std::string& name) {
        return !name.empty() && (_manifest.AssetExists(name) || _assets.FindData("views", name));
    };
    return exists(asset) || exists(fallbackAsset);
}

int AssetBundlesService::Add(Request request) {
    _requests.push_back(std::move(request));
    return ++_nextAssetLoadRequestID;
}

void AssetBundlesService::RunRequests() {
    if (_state == InitializationStates::Pending) return;
    // What the callbacks ask for comes in the next frame.
    for (size_t left = _requests.size(); left > 0 && !_requests.empty(); --left) {
        const Request request = std::move(_requests.front());
        _requests.pop_front();
        if (_state == InitializationStates::Failed) {
            request.fail(Result::Failure("Failed to initialize asset bundle service"));
            continue;
        }
        Result result;
        bool isDelivered = false;
        for (const std::string& name : {request.asset, request.fallbackAsset}) {
            if (name.empty() || isDelivered) continue;
            result.AddResult(OpenBundleOf(name));
            Guard("asset " + name, [&] { isDelivered = request.deliver(name); });
        }
        if (isDelivered) continue;
        result.SetFailure("there is no asset " + request.asset +
                          (request.fallbackAsset.empty() ? "" : " and no " + request.fallbackAsset));
        request.fail(result);
    }
}

Result AssetBundlesService::OpenBundleOf(const std::string& asset) {
    if (!_manifest.AssetExists(asset)) return {};  // then it is built in, or nowhere
    const ResultOf<std::string> bundle = _manifest.GetContainingBundle(asset);
    if (bundle.Failed()) return bundle;
    for (const std::string& name : _manifest.GetAllDependencies(bundle.Data)) {
        if (_loadedBundles.contains(name)) continue;
        if (!_assets.Open(_device.ContentFolder() / "EmbeddedAssetBundles" / name)) {
            return Result::Failure("Bundle could not be loaded: " + name);
        }
        _loadedBundles.insert(name);
    }
    return {};
}

int AssetBundlesService::LoadView(const std::string& asset, const std::string& fallbackAsset,
                                  SceneObject* parent,
                                  std::function<void(const ResultOf<SceneObject*>&)> onComplete) {
    return Add({asset, fallbackAsset,
                [this, parent = Ref<SceneObject>(parent), hasParent = parent != nullptr,
                 onComplete](const std::string& name) {
                    if (!_assets.FindData("views", name)) return false;
                    if (hasParent && !parent) {
                        onComplete(ResultOf<SceneObject*>::Failure("the parent of " + name + " is gone"));
                        return true;
                    }
                    onComplete(ResultOf<SceneObject*>(_views.Create(_scene, name, parent.Get())));
                    return true;
                },
                [onComplete](const Result& result) { onComplete(result); }});
}

int AssetBundlesService::LoadSprite(const std::string& asset,
                                    std::function<void(const ResultOf<const Sprite*>&)> onComplete) {
    return Add({asset, "",
                [this, onComplete](const std::string& name) {
                    const Sprite* sprite = _assets.FindSprite(name);
                    if (sprite) onComplete(ResultOf<const Sprite*>(sprite));
                    return sprite != nullptr;
                },
                [onComplete](const Result& result) { onComplete(result); }});
}

int AssetBundlesService::LoadSound(const std::string& asset,
                                   std::function<void(const ResultOf<const AudioClip*>&)> onComplete) {
    return Add({asset, "",
                [this, onComplete](const std::string& name) {
                    const AudioClip* clip = _assets.FindSound(name);
                    if (clip) onComplete(ResultOf<const AudioClip*>(clip));
                    return clip != nullptr;
                },
                [onComplete](const Result& result) { onComplete(result); }});
}

int AssetBundlesService::LoadText(const std::string& kind, const std::string& asset,
                                  const std::string& fallbackAsset,
                                  std::function<void(const ResultOf<const std::string*>&)> onComplete) {
    return Add({asset, fallbackAsset,
                [this, kind, onComplete](const std::string& name) {
                    const std::string* text = _assets.FindData(kind, name);
                    if (text) onComplete(ResultOf<const std::string*>(text));
                    return text != nullptr;
                },
                [onComplete](const Result& result) { onComplete(result); }});
}

void AssetBundlesService::Dispose() {
    _updates.End();
    _requests.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
