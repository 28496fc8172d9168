#include "framework/content/content_store.h"

#include <algorithm>

#include "engine/base/hash.h"
#include "engine/base/log.h"
#include "engine/bundles/bundle.h"
#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace fs = std::filesystem;

static constexpr std::string_view CachedManifestVersionKey = "CachedManifestVersion";
/// How many starts in a row have crashed soon with downloaded content, and the content that was rolled back
/// for that.
static constexpr std::string_view BegunKey = "ContentBegun", RefusedKey = "ContentRefused";

ContentStore::ContentStore(Preferences* preferences, Places places)
    : _preferences(places.CachedFolderPath.empty() ? nullptr : preferences), _places(std::move(places)) {}

const Content& ContentStore::Begin(Content own) {
    _own = own.version;
    std::optional<Content> kept = LoadCachedBundleManifest();
    if (kept && !MayBegin(kept->version)) kept.reset();
    Note(kept ? "_cachedManifestVersion loaded BuildId: " + std::to_string(kept->version.BuildId)
              : "copy embedded version to cached version BuildId: " + std::to_string(own.version.BuildId));
    if (!kept && _preferences) _preferences->SetText(CachedManifestVersionKey, ToJson(own.version));
    _current = kept ? std::move(*kept) : std::move(own);
    return _current;
}

std::optional<Content> ContentStore::LoadCachedBundleManifest() {
    if (!_preferences) return std::nullopt;
    _isFirstTime = !_preferences->Has(CachedManifestVersionKey);
    Content kept;
    if (!FromJson(_preferences->GetText(CachedManifestVersionKey), kept.version) ||
        !IsSafeName(kept.version.ManifestHash) || kept.version.ManifestHash == _own.ManifestHash)
        return std::nullopt;
    if (!IsNewerThanOwn(kept.version)) {
        Note("the game is newer than build " + std::to_string(kept.version.BuildId));
        DeleteAllBut({});
        return std::nullopt;
    }
    const auto bytes = ReadFile(_places.CachedFolderPath / GetBundleManifestHashedFileName(kept.version));
    if (!bytes) return std::nullopt;
    ResultOf<BundleManifest> manifest = BundleManifest::DeSerializeBundleManifest(*bytes);
    if (manifest.Failed() || !IsWhole(manifest.Data)) {
        LogError("[Service][ABS] newer content is damaged or incomplete", manifest.ToString() + Report());
        return std::nullopt;
    }
    kept.manifest = std::move(manifest.Data);
    return kept;
}

/// Even undamaged content can crash the game at its start. A rollback after several such starts lets nobody
/// be caught in a crash loop.
bool ContentStore::MayBegin(const BundlesManifestVersion& version) {
    constexpr int mostStarts = 3;
    const int begun = _preferences->GetInt(BegunKey);
    const bool mayBegin = begun < mostStarts;
    if (!mayBegin) {
        LogError("[Service][ABS] crash loop? newer content rolled back after " + std::to_string(mostStarts) +
                     " failed starts",
                 version.ManifestHash);
        _preferences->SetText(RefusedKey, version.ManifestHash);
        DeleteAllBut({});
    }
    _preferences->SetInt(BegunKey, mayBegin ? begun + 1 : 0);
    _preferences->SaveNow();
    return mayBegin;
}

void ContentStore::Confirm() {
    if (!_preferences || _preferences->GetInt(BegunKey) == 0) return;
    _preferences->SetInt(BegunKey, 0);
    _preferences->SaveNow();
}

/// Whether content was made for this game, and later than what came with it.
bool ContentStore::IsNewerThanOwn(const BundlesManifestVersion& version) const {
    return version.ManifestHash.starts_with(_places.format) && version.BuildId >= _own.BuildId;
}

bool ContentStore::IsWanted(const BundlesManifestVersion& version) const {
    const std::string& current = _current.version.ManifestHash;
    // A server may have nothing but what came with the game.
    if (version.ManifestHash == _own.ManifestHash) return current != _own.ManifestHash;
    const bool isRefused = _preferences && _preferences->GetText(RefusedKey) == version.ManifestHash;
    return IsNewerThanOwn(version) && version != _current.version && !isRefused;
}

std::vector<fs::path> ContentStore::CachedFiles() const {
    std::vector<fs::path> files;
    std::error_code ignored;
    for (const auto& entry : fs::directory_iterator(_places.CachedFolderPath, ignored))
        files.push_back(entry.path());
    return files;
}

void ContentStore::DeleteAllBut(const std::set<fs::path>& needed) {
    std::error_code ignored;
    for (const fs::path& file : CachedFiles()) {
        if (needed.contains(file)) continue;
        _good.erase(file.filename());
        fs::remove(file, ignored);
    }
}

void ContentStore::DeleteOutdated(const Content& newest) {
    std::set<fs::path> needed;
    for (const Content* content : {&std::as_const(_current), &newest}) {
        needed.insert(PlaceFor(GetBundleManifestHashedFileName(content->version)));
        for (const auto& [name, bundle] : content->manifest.Model().bundlesmap()) {
            needed.insert(PlaceFor(name));
            if (!IsHere(name)) needed.insert(StandIn(name));
        }
    }
    DeleteAllBut(needed);
}

/// The last one of this name that was brought, empty when there is none.
fs::path ContentStore::StandIn(const std::string& bundle) {
    std::vector<std::pair<fs::file_time_type, fs::path>> former;
    std::error_code ignored;
    for (const fs::path& file : CachedFiles()) {
        if (GetNameWithoutHash(file.filename()) == GetNameWithoutHash(bundle))
            former.emplace_back(fs::last_write_time(file, ignored), file);
    }
    std::ranges::sort(former, std::greater());
    const auto last =
        std::ranges::find_if(former, [this](const auto& file) { return IsHere(file.second.filename()); });
    return last == former.end() ? fs::path() : last->second;
}

void ContentStore::Use(Content content) {
    _current = std::move(content);
    Note("goes on with build " + std::to_string(_current.version.BuildId));
    if (!_preferences) return;
    _preferences->SetInt(BegunKey, 1);
    _preferences->SaveNow();
}

bool ContentStore::CacheBundleManifest(const Content& content) {
    if (!_preferences ||
        !WriteFile(_places.CachedFolderPath / GetBundleManifestHashedFileName(content.version),
                   content.manifest.Encode()))
        return false;
    _preferences->SetText(CachedManifestVersionKey, ToJson(content.version));
    return _preferences->SaveNow();
}

bool ContentStore::IsHere(const std::string& bundle) {
    std::error_code ignored;
    if (!IsSafeName(bundle)) return false;
    if (_places.isEmbedded(bundle) || _good.contains(bundle)) return true;
    const fs::path file = PlaceFor(bundle);
    if (!_preferences || !fs::exists(file, ignored)) return false;
    if (IsGood(file)) return _good.insert(bundle).second;
    Note("Failed loading bundle from file. Attempting to download\nBundle: " + bundle);
    _damaged.push_back(bundle);
    fs::remove(file, ignored);  // so that it is brought once more
    return false;
}

bool ContentStore::HasRoomFor(size_t bytes) const {
    constexpr uintmax_t mostBytes = 256u << 20, restForOthers = 32u << 20;  // a saved game must still fit
    std::error_code ignored;
    // The folder itself comes with the first bundle.
    const fs::space_info disk = fs::space(_places.CachedFolderPath.parent_path(), ignored);
    if (!ignored && disk.available < bytes + restForOthers) return false;
    uintmax_t sum = bytes;
    for (const auto& entry : fs::directory_iterator(_places.CachedFolderPath, ignored)) {
        const uintmax_t size = entry.file_size(ignored);
        if (!ignored) sum += size;
    }
    return sum <= mostBytes;
}

bool ContentStore::IsGood(const fs::path& file) {
    const std::string name = file.filename();
    const auto bytes = ReadFile(file);
    return bytes && GetHashedName(GetNameWithoutHash(name), ContentHash(*bytes)) == name &&
           Bundle::Open(file);
}

bool ContentStore::IsWhole(const BundleManifest& manifest) {
    for (const auto& [name, bundle] : manifest.Model().bundlesmap()) {
        if (!manifest.IsDeferred(name) && !IsHere(name)) return false;
    }
    return true;
}

std::vector<fs::path> ContentStore::BroughtFiles() {
    std::vector<fs::path> files, standIns;
    for (const auto& [name, bundle] : _current.manifest.Model().bundlesmap()) {
        if (!IsHere(name))
            standIns.push_back(StandIn(name));
        else if (!_places.isEmbedded(name))
            files.push_back(PlaceFor(name));
    }
    std::ranges::sort(files);
    // At the end, since something in them may have moved into another bundle.
    std::ranges::copy_if(standIns, std::back_inserter(files), [](const auto& file) { return !file.empty(); });
    return files;
}

void ContentStore::Note(const std::string& line) {
    Debugger::Log("[Service][ABS] " + line);
    _report += line + "\n";
}

std::string ContentStore::GetBundleManifestHashedFileName(const BundlesManifestVersion& version) const {
    return GetHashedName(_places.manifestPrefix, version.ManifestHash) + ".bytes";
}

}  // namespace vantrel
