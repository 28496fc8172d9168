#include "framework/content/asset_bundles_service.h"

#include <algorithm>

#include "engine/bundles/assets.h"
#include "engine/device/device.h"
#include "engine/render/camera.h"
#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "framework/content/content_updater.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"

namespace vantrel {

static constexpr char EmbeddedFolder[] = "EmbeddedAssetBundles";

void AssetBundlesService::InitializeManifest() {
    if (!IsInitialized()) return;
    _monoService = GetService<MonoService>();
    _updates = _monoService->OnUpdate.Add([this](float) { RunRequests(); });
    const std::string* embedded = _assets.FindData("manifest", "Embedded");
    ResultOf<BundleManifest> manifest = BundleManifest::Decode(embedded ? *embedded : "");
    // Told in the next frame, like everything that is loaded.
    const auto getReady = [this](InitializationStates state) {
        _monoService->WaitForUpdateFrames(1, [this, state] { GetReady(state); });
    };
    if (manifest.Failed()) {
        Debugger::LogError("[Service][ABS] there is no content manifest", manifest.ToString());
        return getReady(InitializationStates::Failed);
    }
    _manifest = std::move(manifest.Data);
    _updater = MakeUpdater();
    if (!_updater || (_updater->IsFirstTime() && Config().ForceEmbeddedForNewUsers))
        return getReady(InitializationStates::Success);

    constexpr float longestWait = 5;
    if (auto cached = _updater->TakeCached()) _manifest = std::move(*cached);
    _patience = GetService<TimerService>()->StartTimer(longestWait,
                                                       [this] { GetReady(InitializationStates::Success); });
    _updater->Update(_manifest.Model().hash(), [this](std::optional<BundleManifest> newer) {
        if (newer && _state == InitializationStates::Pending) _manifest = std::move(*newer);
        GetReady(InitializationStates::Success);
    });
}

void AssetBundlesService::GetReady(InitializationStates state) {
    if (_state != InitializationStates::Pending) return;
    _state = state;
    TimerService::StopTimer(_patience);
    OnServiceInitialized.Raise();
}

int AssetBundlesService::BundleManifestBuildId() const {
    const Preferences* preferences = _scene.Engine().preferences;
    return preferences ? ContentUpdater::BuildIdOf(BundleManifestHash(), *preferences) : 0;
}

std::filesystem::path AssetBundlesService::CachedFolder() const {
    return _device.DataFolder() / "AssetBundles";
}

/// None when there is nowhere to ask.
std::shared_ptr<ContentUpdater> AssetBundlesService::MakeUpdater() const {
    std::string storage = _storage.empty() ? Config().CloudStorageBaseUrl : _storage;
    auto* http = Services()->Find<HTTPService>();
    Preferences* preferences = _scene.Engine().preferences;
    if (storage.empty() || !http || !preferences || _device.DataFolder().empty()) return nullptr;
    storage += "/AssetBundles/Android/";
    const std::string version = PaddedVersion(_device.ApplicationVersion());
    return std::make_shared<ContentUpdater>(
        *http, *preferences,
        ContentUpdater::Places{.version = storage + version + "/ManifestVersion-" +
                                          Configs()->ClientConfig()._uniqueID + "-" +
                                          EnvironmentName(Configs()->Environment()) + ".json",
                               .storage = storage + Config().AssetBundlesVersion + "/",
                               .manifestPrefix = "BundleManifest_" + version,
                               .embedded = _device.ContentFolder() / EmbeddedFolder,
                               .cached = CachedFolder()});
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
        for (const std::string& name : {VariantOf(request.asset), VariantOf(request.fallbackAsset)}) {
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

/// Some content has a form of its own for wide windows.
std::string AssetBundlesService::VariantOf(const std::string& asset) const {
    const Camera* camera = _scene.Engine().camera;
    const Vec2 screen = camera ? camera->Pixels() : Vec2{1, 2};
    const bool isWide = std::max(screen.x, screen.y) < 2 * std::min(screen.x, screen.y);
    return isWide ? _manifest.GetVariant(asset, {"_widescreen", "_tablet"}) : asset;
}

Result AssetBundlesService::OpenBundleOf(const std::string& asset) {
    if (!_manifest.AssetExists(asset)) return {};  // then it is built in, or nowhere
    const ResultOf<std::string> bundle = _manifest.GetContainingBundle(asset);
    if (bundle.Failed()) return bundle;
    for (const std::string& name : _manifest.GetAllDependencies(bundle.Data)) {
        if (_loadedBundles.contains(name)) continue;
        std::error_code ignored;
        const std::filesystem::path cached = CachedFolder() / name;
        const bool isCached = std::filesystem::exists(cached, ignored);
        if (!_assets.Open(isCached ? cached : _device.ContentFolder() / EmbeddedFolder / name)) {
            if (isCached) std::filesystem::remove(cached, ignored);  // so that it is brought once more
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
    if (_updater) _updater->Cancel();
    TimerService::StopTimer(_patience);
    _updates.End();
    _requests.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
