#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <set>
#include <string>

#include "engine/base/event.h"
#include "engine/records/json.h"
#include "framework/content/bundle_manifest.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class Assets;
class AudioClip;
class ContentUpdater;
class Device;
class MonoService;
class Scene;
class SceneObject;
class Timer;
class ViewFiles;
struct Sprite;

struct AssetBundlesConfig : BaseCommonServiceConfig {
    std::string CloudStorageBaseUrl;  ///< where newer content lies; empty for nowhere
    std::string AssetBundlesVersion = "1.0.0";
    bool ForceEmbeddedForNewUsers = true;  ///< the first start asks for nothing newer
};
BOOST_DESCRIBE_STRUCT(AssetBundlesConfig, (BaseCommonServiceConfig),
                      (CloudStorageBaseUrl, AssetBundlesVersion, ForceEmbeddedForNewUsers))

/// Gives views, texts, pictures and sounds by name, out of whichever bundle holds them. Nothing arrives
/// inside the call that asks for it; what is asked for before the service is ready waits, and comes in the
/// order in which it was asked.
///
/// Newer content from the server is waited for a little at the start; what takes longer counts from the next
/// one.
class AssetBundlesService : public ConfiguredService<AssetBundlesConfig> {
public:
    enum class InitializationStates { Pending, Success, Failed };

    /// `storage` replaces the configured address of newer content, for this run.
    AssetBundlesService(Assets& assets, ViewFiles& views, Scene& scene, const Device& device,
                        std::string storage = {})
        : _assets(assets), _views(views), _scene(scene), _device(device), _storage(std::move(storage)) {}

    /// Raised after a failure too.
    Event<> OnServiceInitialized;
    InitializationStates InitializationState() const { return _state; }
    const std::string& BundleManifestHash() const { return _manifest.Model().hash(); }
    /// 0 for the content that came with the game.
    int BundleManifestBuildId() const;

    void InitializeManifest();
    bool AssetExists(const std::string& asset, const std::string& fallbackAsset = {}) const;

    /// Each gives the number of the request. The fallback serves where there is no such asset. A view is
    /// built anew under the parent; everything else is shared.
    int LoadView(const std::string& asset, const std::string& fallbackAsset, SceneObject* parent,
                 std::function<void(const ResultOf<SceneObject*>&)> onComplete);
    int LoadSprite(const std::string& asset, std::function<void(const ResultOf<const Sprite*>&)> onComplete);
    int LoadSound(const std::string& asset,
                  std::function<void(const ResultOf<const AudioClip*>&)> onComplete);
    int LoadText(const std::string& kind, const std::string& asset, const std::string& fallbackAsset,
                 std::function<void(const ResultOf<const std::string*>&)> onComplete);
    /// A record of its own for each request.
    template <class T>
    int LoadRecord(const std::string& kind, const std::string& asset, const std::string& fallbackAsset,
                   std::function<void(const ResultOf<T>&)> onComplete) {
        return LoadText(
            kind, asset, fallbackAsset, [asset, onComplete](const ResultOf<const std::string*>& text) {
                if (text.Failed()) return onComplete(ResultOf<T>(text));
                T record;
                std::string error;
                if (!FromJson(*text.Data, record, &error)) {
                    return onComplete(ResultOf<T>::Failure("the asset " + asset + " is broken: " + error));
                }
                onComplete(ResultOf<T>(std::move(record)));
            });
    }

    void Dispose() override;

private:
    struct Request {
        std::string asset, fallbackAsset;
        /// Whether the asset of this name was there and has been handed over.
        std::function<bool(const std::string& name)> deliver;
        std::function<void(const Result&)> fail;
    };

    std::shared_ptr<ContentUpdater> MakeUpdater() const;
    void GetReady(InitializationStates state);
    std::filesystem::path CachedFolder() const;
    int Add(Request request);
    void RunRequests();
    Result OpenBundleOf(const std::string& asset);
    std::string VariantOf(const std::string& asset) const;

    Assets& _assets;
    ViewFiles& _views;
    Scene& _scene;
    const Device& _device;
    const std::string _storage;
    MonoService* _monoService = nullptr;
    BundleManifest _manifest;
    InitializationStates _state = InitializationStates::Pending;
    std::set<std::string> _loadedBundles;
    std::deque<Request> _requests;
    int _nextAssetLoadRequestID = 0;
    Subscription _updates;
    std::shared_ptr<ContentUpdater> _updater;
    std::shared_ptr<Timer> _patience;
};

}  // namespace vantrel
