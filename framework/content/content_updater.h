#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/content/bundle_manifest.h"
#include "framework/net/http_service.h"

namespace vantrel {

class Preferences;

/// Brings newer content from the server, so that new levels reach players without a new game.
///
/// It counts once all of it lies on the device: nobody ever plays with half of it.
class ContentUpdater : public std::enable_shared_from_this<ContentUpdater> {
public:
    struct Places {
        std::string version;                     ///< address of the file that names the newest manifest
        std::string storage;                     ///< address of the folder with manifests and bundles
        std::string manifestPrefix;              ///< what a manifest's file is called, up to its hash
        std::filesystem::path embedded, cached;  ///< bundles that came with the game, and later ones
    };

    ContentUpdater(HTTPService& http, Preferences& preferences, Places places);

    /// Never asked before on this device. From now on it has been.
    bool IsFirstTime();
    /// The number of the content with this manifest; 0 for what came with the game.
    static int BuildIdOf(const std::string& manifestHash, const Preferences& preferences);
    /// What an earlier run has brought, as long as nothing of it is missing. What came before that goes.
    std::optional<BundleManifest> TakeCached();

    /// Calls back once: with newer content than the known one when it is here, with none when there is none
    /// to be had.
    using OnEnd = std::function<void(std::optional<BundleManifest>)>;
    void Update(std::string knownHash, OnEnd onEnd);
    /// Nobody is called any more.
    void Cancel() { _onEnd = {}; }

private:
    using Step = void (ContentUpdater::*)(const std::string& body);

    void Fetch(const std::string& address, Step next, std::optional<HTTPRequestConfig> config = {});
    void GotVersion(const std::string& body);
    void GotManifest(const std::string& body);
    void GotBundle(const std::string& body);
    void FetchMissing();
    void Keep();
    void End(std::optional<BundleManifest> newer = {});

    bool IsHere(const std::string& bundle) const;
    std::string FileOf(const std::string& manifestHash) const;

    HTTPService& _http;
    Preferences& _preferences;
    const Places _places;
    std::string _hash;  ///< of the known content, then of the newer one
    int _buildId = 0;   ///< of the newer one
    BundleManifest _manifest;
    std::vector<std::string> _missing;  ///< bundles
    OnEnd _onEnd;
};

}  // namespace vantrel
