#include "framework/content/asset_bundles_service.h"

#include <algorithm>
#include <cctype>
#include <set>

#include "engine/animation/clip.h"
#include "engine/audio/mixer.h"
#include "engine/base/log.h"
#include "engine/bundles/assets.h"
#include "engine/bundles/bundle_file.h"
#include "engine/device/device.h"
#include "engine/device/machine.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "framework/analytics/analytics_events.h"
#include "framework/content/bundle_downloads.h"
#include "framework/content/content_store.h"
#include "framework/content/content_updater.h"
#include "framework/core/client_version_utils.h"
#include "framework/core/debugger.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"
#include "framework/net/network_utils.h"

namespace vantrel {

static void AddNames(const Value& view, std::set<std::string_view>& names) {
    if (const auto* list = view.As<Value::List>()) {
        for (const Value& entry : *list) AddNames(entry, names);
    } else if (const auto* map = view.As<Value::Map>()) {
        for (const auto& [key, value] : *map) {
            if (key == "name") names.insert(value.Text());
            if (key != "sample") AddNames(value, names);
        }
    }
}

/// Whether a newer view still has all that the game's code may rely on: the components, the file that it
/// uses, and every object by its name, since code looks for some.
static bool KeepsItsParts(const Value& view, const std::string* own) {
    Value known;
    if (!own || !FromJson(*own, known) || !known.As<Value::Map>()) return true;
    for (const auto& [key, value] : *known.As<Value::Map>()) {
        const Value* kept = view.Find(key);
        const bool isClass = key[0] >= 'A' && key[0] <= 'Z';
        if ((isClass && !kept) || (key == "use" && (!kept || kept->Text() != value.Text()))) return false;
    }
    std::set<std::string_view> names, knownNames;
    AddNames(view, names);
    AddNames(known, knownNames);
    return std::ranges::includes(names, knownNames);
}

/// Whether a downloaded text can be read. Those who read it may find further faults, and then use the game's
/// own text.
static bool MakesSense(Assets& assets, const std::string& kind, const std::string& name,
                       const std::string& text) {
    if (kind == "sounds" || kind == "features") return true;
    // The settings of services, such as addresses, are never taken from a download.
    if (kind == "config" && name.find('/') != std::string::npos && !name.starts_with("FeatureConfigs/"))
        return false;
    std::string error;
    Value value;
    bool isSound = FromJson(text, value, &error);
    for (const ConfigKind& config : ConfigKinds()) {
        if (isSound && kind == "config" && config.folder + config.name == name)
            isSound = !config.readAndWrite(text, &error).empty();
    }
    if (isSound && kind == "clips") isSound = Clip::Parse(text, &error) != nullptr;
    if (isSound && kind == "views" && !KeepsItsParts(value, assets.FindOwnData(kind, name))) {
        error = "a component or an object is gone that this game may look for";
        isSound = false;
    }
    // The services that hear of faults may not be there yet; the console is.
    if (!isSound) LogError("newer content is broken: " + kind + " " + name, error);
    return isSound;
}

std::string AssetBundlesConfig::GetManifestVersionFileName(const std::string& uniqueID,
                                                           const std::string& environment) const {
    std::string name = _manifestVersionNameFormat, id = uniqueID;
    // A branch may have a slash in its name, which would lead into another folder.
    std::ranges::replace_if(
        id, [](unsigned char c) { return !std::isalnum(c); }, '_');
    for (const auto& [place, text] : {std::pair("{0}", id), std::pair("{1}", environment)}) {
        if (const size_t at = name.find(place); at != std::string::npos) name.replace(at, 3, text);
    }
    return name;
}

AssetBundlesService::AssetBundlesService(Assets& assets, ViewFiles& views, Scene& scene, const Device& device,
                                         std::string storage, bool takesOlder)
    : _assets(assets),
      _views(views),
      _scene(scene),
      _device(device),
      _storage(std::move(storage)),
      _format(SchemaHash(views.Classes())),
      _store(std::make_unique<ContentStore>(
          scene.Engine().preferences,
          ContentStore::Places{
              .isEmbedded = [&assets, folder = device.ContentFolder() / EmbeddedAssetsFolderName](
                                const std::string& bundle) { return assets.IsOpen(folder / bundle); },
              .CachedFolderPath = device.DataFolder().empty() ? "" : device.DataFolder() / "AssetBundles",
              .manifestPrefix = "BundleManifest_" + ClientVersionUtils::Version(device.ApplicationVersion()),
              .format = _format})) {
    const std::string *embedded = assets.FindOwnData("manifest", "Embedded"),
                      *version = assets.FindOwnData("manifest", "EmbeddedVersion");
    ResultOf<BundleManifest> manifest = BundleManifest::DeSerializeBundleManifest(embedded ? *embedded : "");
    if (manifest.Failed()) {
        _store->Note(manifest.ToString());
        return;
    }
    _hasManifest = true;
    Content own;
    if (version && !takesOlder) FromJson(*version, own.version);
    own.version.ManifestHash = manifest.Data.Model().hash();
    own.manifest = std::move(manifest.Data);
    _store->Begin(std::move(own));
    UseBrought();
}

const std::string& AssetBundlesService::BundleManifestHash() const {
    return _store->Current().version.ManifestHash;
}

int AssetBundlesService::BundleManifestBuildId() const { return _store->Current().version.BuildId; }

const std::string& AssetBundlesService::ManifestInitializerResult() const { return _store->Report(); }

void AssetBundlesService::UseBrought() {
    // Without `this`: the assets live longer than this service.
    const auto makesSense = [&assets = _assets](const auto& kind, const auto& name, const auto& text) {
        return MakesSense(assets, kind, name, text);
    };
    std::vector<std::filesystem::path> files = _independent;
    for (auto& file : _store->BroughtFiles()) files.push_back(std::move(file));
    const std::vector<std::string> changed = _assets.UseNewer(files, makesSense);
    if (changed.empty()) return;
    // Views that came with the game may ask for colours that newer content has no more.
    const std::string *own = _assets.FindOwnData("look", "colours"),
                      *newest = _assets.FindData("look", "colours");
    if (own) _views.UseColours({*own, *newest});
    // Views that were read before may have changed.
    for (const std::string& name : changed) {
        const std::string *text = _assets.FindData("views", name),
                          *before = _assets.FindOwnData("views", name);
        if (text) _views.ReplaceByNewer(name, *text, before ? *before : "null");
    }
}

void AssetBundlesService::InitializeManifest() {
    if (!IsInitialized()) return;
    _monoService = GetService<MonoService>();
    _updates = _monoService->OnUpdate.Add([this](float) { RunRequests(); });
    // Told in the next frame, like everything that is loaded.
    const auto getReady = [this](InitializationStates state) {
        _monoService->WaitForUpdateFrames(1, [this, state] { OnFinishedInitialization(state); });
    };
    if (!_hasManifest) {
        Debugger::LogError("OnManifestVersionReady - Asset bundle manifest is null", _store->Report());
        return getReady(InitializationStates::Failed);
    }
    MakeUpdater();
    if (!_updater || (_store->IsFirstTime() && Config().ForceEmbeddedForNewUsers))
        return getReady(InitializationStates::Success);

    constexpr float longestWait = 5;
    _timeout = GetService<TimerService>()->StartTimer(
        longestWait, [this] { OnFinishedInitialization(InitializationStates::Success); });
    _updater->TellOf(Config().Independent, [this](const std::string& bundle) {
        const auto file = _store->PlaceFor(bundle);
        if (!std::filesystem::exists(file)) return;  // it came with the game, which is older content again
        _independent.push_back(file);
        if (_state != InitializationStates::Pending) UseBrought();
    });
    _updater->Update([this](std::optional<Content> newer) {
        if (newer && _state == InitializationStates::Pending) {
            _independent.clear();
            _store->Use(std::move(*newer));
            UseBrought();
        }
        OnFinishedInitialization(InitializationStates::Success);
    });
}

void AssetBundlesService::StartConfirming() {
    constexpr float aWhile = 5;
    if (!_confirming)
        _confirming = GetService<TimerService>()->StartTimer(aWhile, [this] { _store->Confirm(); });
}

void AssetBundlesService::OnFinishedInitialization(InitializationStates state) {
    if (_state != InitializationStates::Pending) return;
    _state = state;
    TimerService::StopTimer(_timeout);
    if (!_independent.empty()) UseBrought();
    for (const std::string& bundle : _store->Damaged()) {
        for (const EventCategory category : {EventCategory::intent, EventCategory::failed})
            BundleEvent{EventName::load_bundle, category, true, "it is damaged"}.Track(*Services(), bundle);
    }
    for (const auto& file : _store->BroughtFiles()) {
        for (const EventCategory category : {EventCategory::intent, EventCategory::completed})
            BundleEvent{EventName::load_bundle, category, true, {}}.Track(*Services(), file.filename());
    }
    OnServiceInitialized.Raise();
}

/// The updater, none when there is nowhere to ask.
void AssetBundlesService::MakeUpdater() {
    if (!ConfiguredService::IsEnabled()) return;
    std::string storage = _storage.empty() ? Config().CloudStorageBaseUrl : _storage;
    auto* http = Services()->Find<HTTPService>();
    if (storage.empty() || !http || !_scene.Engine().preferences || _device.DataFolder().empty()) return;
    if (!NetworkUtils::IsSecure(storage)) {
        return Debugger::LogError("insecure URL refused", WithoutSecrets(storage));
    }
    storage += "/AssetBundles/Android/";
    const std::string bundles = storage + Config().AssetBundlesVersion + "/";
    // Without the flag a download that stands still has much more time; but everything ends.
    constexpr int longest = 600;
    const auto* flags = Services()->Find<ABTestingService>();
    const bool isTimed = flags && flags->FlagEnabled("asset_bundle_download_timeout", true);
    _downloads = std::make_shared<BundleDownloads>(
        *Services(), *_store,
        BundleDownloads::Options{
            .storage = bundles,
            .maxParallel = Config().MaxParallelBundleRequests,
            .timeoutMs = (isTimed ? Config().BundleRequestTimeoutSeconds : longest) * 1000});
    const std::string version = Config().GetManifestVersionFileName(
        Configs()->ClientConfig()._uniqueID + "-" + _format, EnvironmentName(Configs()->Environment()));
    _updater = std::make_shared<ContentUpdater>(
        *http, *_store, _downloads,
        ContentUpdater::Addresses{
            .version = storage + ClientVersionUtils::Version(_device.ApplicationVersion()) + "/" + version,
            .storage = bundles});
}

bool AssetBundlesService::AssetExists(const std::string& asset, const std::string& fallbackAsset) const {
    const auto exists = [this](const std::string& name) {
        return !name.empty() && (_store->Current().manifest.AssetExists(name) || _assets.Has(name));
    };
    return exists(asset) || exists(fallbackAsset);
}

std::string AssetBundlesService::GetBundleName(const std::string& asset) const {
    const ResultOf<std::string> bundle = _store->Current().manifest.GetContainingBundle(asset);
    if (bundle.Failed()) Debugger::LogError(asset + " does not exist in the bundle manifest");
    return bundle.Data;
}

bool AssetBundlesService::IsBundleCached(const std::string& bundle) {
    return _store->Current().manifest.Model().bundlesmap().contains(bundle) && _store->IsHere(bundle);
}

void AssetBundlesService::Bring(const std::vector<std::string>& bundles, Done onComplete) {
    const auto fail = [&](const std::string& why) {
        _monoService->WaitForUpdateFrames(1, [onComplete, why] { Report(onComplete, Result::Failure(why)); });
    };
    if (bundles.empty()) return _monoService->WaitForUpdateFrames(1, [onComplete] { Report(onComplete); });
    if (!_downloads) return fail("Bundle could not be loaded: " + bundles.front());
    _downloads->FetchAll(bundles, [this, onComplete](const Result& result) {
        UseBrought();
        Report(onComplete, result);
    });
}

std::vector<std::string> AssetBundlesService::BundlesToCome() const {
    std::vector<std::string> names;
    const BundleManifest& manifest = _store->Current().manifest;
    for (const auto& [name, bundle] : manifest.Model().bundlenamesmap()) {
        if (manifest.IsDeferred(bundle) && !_store->IsHere(bundle)) names.push_back(name);
    }
    std::ranges::sort(names);
    return names;
}

void AssetBundlesService::DownloadBundle(const std::string& cleanName, Done onComplete) {
    if (!_monoService || IsDisposed()) return;
    const std::string bundle = _store->Current().manifest.GetBundleName(cleanName);
    if (!bundle.empty())
        return Bring(_store->IsHere(bundle) ? std::vector<std::string>() : std::vector{bundle},
                     std::move(onComplete));
    _monoService->WaitForUpdateFrames(1, [cleanName, onComplete = std::move(onComplete)] {
        Report(onComplete, Result::Failure("The bundle " + cleanName + " does not exist in the manifest!"));
    });
}

void AssetBundlesService::DownloadAssetBundle(const std::string& asset, const std::string& fallbackAsset,
                                              Done onComplete) {
    // A request like that for any asset, but the asset is only downloaded, not read.
    Add({asset, fallbackAsset,
         [this, onComplete](const std::string& name) {
             if (AssetExists(name)) Bring(MissingBundles(name), onComplete);
             return AssetExists(name);
         },
         onComplete});
}

void AssetBundlesService::UnloadUnusedAssets() {
    if (Renderer* renderer = _scene.Engine().renderer) renderer->ForgetUnused();
    if (Mixer* audio = _scene.Engine().audio) audio->ForgetUnused();
}

void AssetBundlesService::SetDebugAssetBundleFailRate(float rate) {
    if (_downloads) _downloads->DebugAssetBundleFailRate = rate;
}

int AssetBundlesService::Add(AssetLoadRequest request) {
    _queuedAssetRequests.push_back(std::move(request));
    return ++_nextAssetLoadRequestID;
}

void AssetBundlesService::RunRequests() {
    if (_state == InitializationStates::Pending) return;
    // What the callbacks ask for comes in the next frame.
    for (size_t left = _queuedAssetRequests.size(); left > 0 && !_queuedAssetRequests.empty(); --left) {
        AssetLoadRequest request = std::move(_queuedAssetRequests.front());
        _queuedAssetRequests.pop_front();
        Run(std::move(request));
    }
}

void AssetBundlesService::Run(AssetLoadRequest request) {
    if (_state == InitializationStates::Failed)
        return Report(request.fail, Result::Failure("Failed to initialize asset bundle service"));
    std::vector<std::string> missing;
    for (const std::string& asset : {request.asset, request.fallbackAsset}) {
        // The variant for this screen may be missing although the manifest names it.
        const std::string form = TryGetAssetNameVariant(asset);
        for (const std::string& name : {form, form == asset ? std::string() : asset}) {
            if (name.empty()) continue;
            bool isDelivered = true;  // also when its taker throws
            Guard("asset " + name, [&] { isDelivered = request.deliver(name); });
            if (isDelivered) return;
            if (missing.empty()) missing = MissingBundles(name);
        }
        // The fallback is only for what nobody can bring.
        if (!missing.empty() && _downloads && !std::exchange(request.hasWaited, true))
            return Bring(missing,
                         [this, request](const Result&) { _queuedAssetRequests.push_back(request); });
    }
    Result result =
        Result::Failure("Failed to find asset variant\n" + request.asset + ", " + request.fallbackAsset);
    for (const std::string& bundle : missing) result.AddMessage("Bundle could not be loaded: " + bundle);
    Debugger::Log("[Service][ABS] " + result.Messages().front(), _store->Report());
    Report(request.fail, result);
}

/// The bundles that the asset needs, its own one included, and that are not here yet.
std::vector<std::string> AssetBundlesService::MissingBundles(const std::string& asset) {
    const BundleManifest& manifest = _store->Current().manifest;
    std::vector<std::string> missing = manifest.GetAllDependencies(manifest.GetContainingBundle(asset).Data);
    std::erase_if(missing, [this](const std::string& name) { return _store->IsHere(name); });
    return missing;
}

/// "card:front" is the asset front that lies in one bundle with card.
std::string AssetBundlesService::TryGetAssetNameVariant(const std::string& asset) const {
    const size_t separator = asset.find(':');
    if (separator == std::string::npos || asset.find(':', separator + 1) != std::string::npos)
        return VariantOf(asset);
    const BundleManifest& manifest = _store->Current().manifest;
    const std::string main = VariantOf(asset.substr(0, separator)), sub = asset.substr(separator + 1);
    const std::string bundle = manifest.GetContainingBundle(main).Data;
    return !bundle.empty() && manifest.GetContainingBundle(sub).Data == bundle ? sub : std::string();
}

/// Some content has a form of its own for wide windows.
std::string AssetBundlesService::VariantOf(const std::string& asset) const {
    const Camera* camera = _scene.Engine().camera;
    return camera && IsTablet(camera->Pixels(), GetDPI())
               ? _store->Current().manifest.GetVariant(asset, {"_widescreen", "_tablet"})
               : asset;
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
    const auto found = std::make_shared<const std::string*>();
    return LoadText(
        kind, asset, fallbackAsset,
        [found](const std::string& text, std::string*) {
            *found = &text;
            return true;
        },
        [found, onComplete](const Result& result) {
            onComplete(ResultOf<const std::string*>(result, *found));
        });
}

int AssetBundlesService::LoadText(const std::string& kind, const std::string& asset,
                                  const std::string& fallbackAsset, Read read, Done onComplete) {
    const auto deliver = [this, kind, read = std::move(read), onComplete](const std::string& name) {
        const std::string *text = _assets.FindData(kind, name), *own = _assets.FindOwnData(kind, name);
        while (text) {
            std::string error;
            if (read(*text, &error)) {
                Report(onComplete);
                return true;
            }
            Debugger::LogError("the asset " + name + " is broken", error);
            text = text == own ? nullptr : own;
        }
        if (!own || !read(*own, nullptr)) return false;
        Report(onComplete);
        return true;
    };
    return Add({asset, fallbackAsset, deliver, onComplete});
}

const std::string* AssetBundlesService::FindOwnText(const std::string& kind, const std::string& asset) const {
    return _assets.FindOwnData(kind, asset);
}

AssetBundlesService::~AssetBundlesService() {
    TimerService::StopTimer(_timeout);
    TimerService::StopTimer(_confirming);
}

void AssetBundlesService::Dispose() {
    if (_updater) _updater->Cancel();
    if (_downloads) _downloads->Cancel();
    TimerService::StopTimer(_timeout);
    TimerService::StopTimer(_confirming);
    _store->Confirm();
    _updates.End();
    _queuedAssetRequests.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
