#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/records/each_field.h"
#include "engine/records/json.h"
#include "framework/content/asset_bundle_rules.h"
#include "framework/content/content_schema.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class Assets;
class AudioClip;
class BundleDownloads;
class ContentStore;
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
    int MaxParallelBundleRequests = 3;
    int BundleRequestTimeoutSeconds = 120;  ///< without a sign of life
    std::string _manifestVersionNameFormat = "ManifestVersion-{0}-{1}.json";
    bool ForceEmbeddedForNewUsers = true;  ///< the first start asks for nothing newer
    /// The bundles that need nothing of the others. Newer ones count as soon as they are here, also while the
    /// rest is still on its way.
    std::vector<std::string> Independent;
    AssetBundleRules Rules;  ///< for the packer

    /// The name of the little file that says which content is the newest for some games. `uniqueID` tells
    /// them from others: the branch from which they were built, and the format of their content.
    std::string GetManifestVersionFileName(const std::string& uniqueID, const std::string& environment) const;
};
BOOST_DESCRIBE_STRUCT(AssetBundlesConfig, (BaseCommonServiceConfig),
                      (CloudStorageBaseUrl, AssetBundlesVersion, MaxParallelBundleRequests,
                       BundleRequestTimeoutSeconds, _manifestVersionNameFormat, ForceEmbeddedForNewUsers,
                       Independent, Rules))

/// Gives views, texts, pictures and sounds by name, out of whichever bundle holds them. Nothing arrives
/// inside the call that asks for it; what is asked for before the service is ready waits, and comes in the
/// order in which it was asked.
///
/// What earlier runs have brought counts as soon as this object exists, so that configurations may be newer
/// than the game too. Newer content from the server is waited for a little at the start; what takes longer
/// counts from the next one, but for bundles that need nothing of the others: they are used as soon as they
/// come. Where a newer text makes no sense, the one that came with the game serves. Content that is older
/// than the game, or was made for another version of it, is never used.
class AssetBundlesService : public ConfiguredService<AssetBundlesConfig> {
public:
    enum class InitializationStates { Pending, Success, Failed };

    /// `storage` replaces the configured address of newer content, for this run. `takesOlder`: whatever lies
    /// there counts as newer than the game.
    AssetBundlesService(Assets& assets, ViewFiles& views, Scene& scene, const Device& device,
                        std::string storage = {}, bool takesOlder = false);

    ~AssetBundlesService() override;

    /// Raised when the service is ready, after a failure too.
    Event<> OnServiceInitialized;
    InitializationStates InitializationState() const { return _state; }
    const std::string& BundleManifestHash() const;
    int BundleManifestBuildId() const;
    /// Tells how it was decided what content there is.
    const std::string& ManifestInitializerResult() const;

    /// Always true with its settings, which only switch newer content off: without its own content the game
    /// could show nothing.
    bool IsEnabled() const override { return GetConfig() != nullptr; }
    void InitializeManifest();
    /// Says that the player has come as far as playing: after a few seconds more, this content counts as
    /// good.
    void StartConfirming();
    bool AssetExists(const std::string& asset, const std::string& fallbackAsset = {}) const;
    /// The name of the asset's bundle, with its hash. Empty, with a line in the log, for an unknown asset.
    std::string GetBundleName(const std::string& asset) const;
    bool IsBundleCached(const std::string& bundle);

    /// The bundles, without their hashes, for which no start waits and which are not here yet.
    std::vector<std::string> BundlesToCome() const;
    /// Brings a bundle, by its name without the hash, before anybody needs it.
    void DownloadBundle(const std::string& cleanName, Done onComplete);
    /// Brings the bundles that an asset needs, before anybody needs it.
    void DownloadAssetBundle(const std::string& asset, const std::string& fallbackAsset, Done onComplete);
    /// Frees memory: pictures that are not seen and sounds that are not heard come back when they are needed.
    void UnloadUnusedAssets();
    /// Sets the share of bundles that fail, for developers.
    void SetDebugAssetBundleFailRate(float rate);

    /// Load an asset, and give the number of the request. The fallback serves where there is no such asset. A
    /// view is built anew under the parent; everything else is shared.
    int LoadView(const std::string& asset, const std::string& fallbackAsset, SceneObject* parent,
                 std::function<void(const ResultOf<SceneObject*>&)> onComplete);
    int LoadSprite(const std::string& asset, std::function<void(const ResultOf<const Sprite*>&)> onComplete);
    int LoadSound(const std::string& asset,
                  std::function<void(const ResultOf<const AudioClip*>&)> onComplete);
    int LoadText(const std::string& kind, const std::string& asset, const std::string& fallbackAsset,
                 std::function<void(const ResultOf<const std::string*>&)> onComplete);
    /// The text as it came with the game, none for one that came later.
    const std::string* FindOwnText(const std::string& kind, const std::string& asset) const;
    /// Reads a text. False for one that makes no sense; then the next best one is offered. The last one is
    /// offered once more, without `error`, for whoever can use a part of it.
    using Read = std::function<bool(const std::string& text, std::string* error)>;
    int LoadText(const std::string& kind, const std::string& asset, const std::string& fallbackAsset,
                 Read read, Done onComplete);
    /// Loads a record, a new one for each request.
    template <class T>
    int LoadRecord(const std::string& kind, const std::string& asset, const std::string& fallbackAsset,
                   std::function<void(const ResultOf<T>&)> onComplete) {
        (void)isContentRecord<T>;
        const auto record = std::make_shared<T>();
        return LoadText(
            kind, asset, fallbackAsset,
            [record](const std::string& text, std::string* error) {
                *record = T();
                return error ? FromJson(text, *record, error)
                             : ReadEachField(text, TypeOf<T>(), record.get(), nullptr);
            },
            [record, onComplete](const Result& result) {
                onComplete(ResultOf<T>(result, result.Success() ? std::move(*record) : T()));
            });
    }

    void Dispose() override;

private:
    struct AssetLoadRequest {
        std::string asset, fallbackAsset;
        /// Hands over the asset of this name. False when it isn't there.
        std::function<bool(const std::string& name)> deliver;
        Done fail;
        bool hasWaited = false;  ///< for its bundles
    };

    void MakeUpdater();
    void UseBrought();
    void OnFinishedInitialization(InitializationStates state);
    int Add(AssetLoadRequest request);
    void RunRequests();
    void Run(AssetLoadRequest request);
    std::vector<std::string> MissingBundles(const std::string& asset);
    std::string TryGetAssetNameVariant(const std::string& asset) const;
    std::string VariantOf(const std::string& asset) const;
    void Bring(const std::vector<std::string>& bundles, Done onComplete);

    Assets& _assets;
    ViewFiles& _views;
    Scene& _scene;
    const Device& _device;
    const std::string _storage, _format;
    const std::unique_ptr<ContentStore> _store;
    std::vector<std::filesystem::path> _independent;  ///< of newer content that is not whole yet
    bool _hasManifest = false;
    std::shared_ptr<Timer> _confirming;
    MonoService* _monoService = nullptr;
    InitializationStates _state = InitializationStates::Pending;
    std::deque<AssetLoadRequest> _queuedAssetRequests;
    int _nextAssetLoadRequestID = 0;
    Subscription _updates;
    std::shared_ptr<BundleDownloads> _downloads;
    std::shared_ptr<ContentUpdater> _updater;
    std::shared_ptr<Timer> _timeout;
};

}  // namespace vantrel
