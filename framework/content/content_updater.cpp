#include "framework/content/content_updater.h"

#include "engine/base/hash.h"
#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "framework/core/debugger.h"
#include "framework/net/http_service.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view VersionKey = "CachedManifestVersion";

struct BundlesManifestVersion {
    std::string ManifestHash;
    int BuildId = 0;
};
BOOST_DESCRIBE_STRUCT(BundlesManifestVersion, (), (ManifestHash, BuildId))

/// None for a text that names no manifest.
std::optional<BundlesManifestVersion> VersionIn(const std::string& text) {
    BundlesManifestVersion version;
    if (!FromJson(text, version) || !IsSafeName(version.ManifestHash)) return std::nullopt;
    return version;
}

}  // namespace

ContentUpdater::ContentUpdater(HTTPService& http, Preferences& preferences, Places places)
    : _http(http), _preferences(preferences), _places(std::move(places)) {}

bool ContentUpdater::IsFirstTime() {
    if (_preferences.Has(VersionKey)) return false;
    _preferences.SetText(VersionKey, "{}");
    return true;
}

bool ContentUpdater::IsHere(const std::string& bundle) const {
    std::error_code ignored;
    return fs::exists(_places.embedded / bundle, ignored) || fs::exists(_places.cached / bundle, ignored);
}

std::string ContentUpdater::FileOf(const std::string& manifestHash) const {
    return GetHashedName(_places.manifestPrefix, manifestHash) + ".bytes";
}

int ContentUpdater::BuildIdOf(const std::string& manifestHash, const Preferences& preferences) {
    const auto version = VersionIn(preferences.GetText(VersionKey));
    return version && version->ManifestHash == manifestHash ? version->BuildId : 0;
}

std::optional<BundleManifest> ContentUpdater::TakeCached() {
    const auto version = VersionIn(_preferences.GetText(VersionKey));
    const std::string file = version ? FileOf(version->ManifestHash) : "";
    const auto bytes = version ? ReadFile(_places.cached / file) : std::nullopt;
    ResultOf<BundleManifest> manifest = BundleManifest::Decode(bytes ? *bytes : "");
    if (manifest.Failed()) return std::nullopt;
    const auto& bundles = manifest.Data.Model().bundlesmap();
    for (const auto& [name, bundle] : bundles) {
        if (!IsHere(name)) return std::nullopt;
    }
    std::error_code ignored;
    std::vector<fs::path> outdated;
    for (const auto& entry : fs::directory_iterator(_places.cached, ignored)) {
        const std::string name = entry.path().filename();
        if (name != file && !bundles.contains(name)) outdated.push_back(entry.path());
    }
    for (const fs::path& old : outdated) fs::remove(old, ignored);
    return std::move(manifest.Data);
}

void ContentUpdater::Update(std::string knownHash, OnEnd onEnd) {
    _hash = std::move(knownHash);
    _onEnd = std::move(onEnd);
    HTTPRequestConfig config = _http.GetBasicConfig();
    config.RetryCount = 0;  // the game waits for this answer
    Fetch(_places.version, &ContentUpdater::GotVersion, std::move(config));
}

void ContentUpdater::Fetch(const std::string& address, Step next, std::optional<HTTPRequestConfig> config) {
    const auto ended = [self = shared_from_this(), next](const APIResponse<std::string>& reply) {
        reply.Success() ? (*self.*next)(reply.Data) : self->End();
    };
    _http.GetBytes(address, ended, {.config = std::move(config)});
}

void ContentUpdater::GotVersion(const std::string& body) {
    const auto version = VersionIn(body);
    if (!version || version->ManifestHash == _hash) return End();
    _hash = version->ManifestHash;
    _buildId = version->BuildId;
    Fetch(_places.storage + FileOf(_hash), &ContentUpdater::GotManifest);
}

void ContentUpdater::GotManifest(const std::string& body) {
    ResultOf<BundleManifest> manifest = BundleManifest::Decode(body);
    if (manifest.Failed() || manifest.Data.Model().hash() != _hash) {
        Debugger::LogError("[Service][ABS] the newer manifest can't be used", manifest.ToString());
        return End();
    }
    _manifest = std::move(manifest.Data);
    for (const auto& [name, bundle] : _manifest.Model().bundlesmap()) {
        if (!IsHere(name)) _missing.push_back(name);
    }
    FetchMissing();
}

void ContentUpdater::FetchMissing() {
    if (_missing.empty()) return Keep();
    Fetch(_places.storage + _missing.back(), &ContentUpdater::GotBundle);
}

void ContentUpdater::GotBundle(const std::string& body) {
    const std::string& name = _missing.back();
    if (GetHashedName(GetNameWithoutHash(name), ContentHash(body)) != name) {
        Debugger::LogError("[Service][ABS] a bundle came damaged", name);
        return End();
    }
    if (!WriteFile(_places.cached / name, body)) return End();
    _missing.pop_back();
    FetchMissing();
}

void ContentUpdater::Keep() {
    const std::string file = FileOf(_hash);
    if (!WriteFile(_places.cached / file, _manifest.Encode())) return End();
    _preferences.SetText(VersionKey, ToJson(BundlesManifestVersion{_hash, _buildId}));
    if (!_preferences.Save()) return End();
    End(std::move(_manifest));
}

void ContentUpdater::End(std::optional<BundleManifest> newer) {
    if (const OnEnd onEnd = std::exchange(_onEnd, {})) onEnd(std::move(newer));
}

}  // namespace vantrel
