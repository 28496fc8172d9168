#pragma once

#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "framework/content/bundle_manifest.h"

namespace vantrel {

class Preferences;

/// One publication: what there is, and which it is.
struct Content {
    BundlesManifestVersion version;
    BundleManifest manifest;
};

/// The content files on this device: bundles that came with the game, and what the server has brought since.
///
/// Whether a bundle is here and good is decided here alone.
class ContentStore {
public:
    struct Places {
        std::filesystem::path EmbeddedAssetsFolderPath, CachedFolderPath;
        std::string manifestPrefix;  ///< what a manifest's file is called, up to its hash
    };
    /// Without preferences or a place for it nothing is ever brought.
    ContentStore(Preferences* preferences, Places places);

    /// What counts from the start: the newest content that is whole and good, else what came with the game.
    const Content& Begin(Content own);
    const Content& Current() const { return _current; }
    /// Whether this device has begun for the first time.
    bool IsFirstTime() const { return _isFirstTime; }
    /// From now on it counts.
    void Use(Content content);
    /// Somebody has played with it, or the game has ended in order.
    void Settle();
    /// What neither the current content needs nor the newest one, which may be on its way for many starts.
    void DeleteOutdated(const Content& newest);
    /// Whether the game has broken down with it again and again.
    bool IsRefused(const BundlesManifestVersion& version) const;
    /// From the next start on it counts. False when it can't be written.
    bool CacheBundleManifest(const Content& content);

    bool IsHere(const std::string& bundle);
    /// Nobody fills the device of a player.
    bool HasRoomFor(size_t bytes) const;
    /// Bundles that had been brought, and were no longer what their names say.
    const std::vector<std::string>& Damaged() const { return _damaged; }
    /// It has just come, and is good.
    void Trust(const std::string& bundle) { _good.insert(bundle); }
    /// Whether all of it is here that may not come later.
    bool IsWhole(const BundleManifest& manifest);
    /// Of the current content.
    std::vector<std::filesystem::path> BroughtFiles();

    std::filesystem::path PlaceFor(const std::string& bundle) const {
        return _places.CachedFolderPath / bundle;
    }
    /// Whether a file that was brought is what its name says. It may be asked on any thread.
    static bool IsGood(const std::filesystem::path& file);

    std::string GetBundleManifestHashedFileName(const BundlesManifestVersion& version) const;

    /// Every decision about content is noted, for whoever must find out why something is missing.
    void Note(const std::string& line) { _report += line + "\n"; }
    const std::string& Report() const { return _report; }

private:
    std::optional<Content> LoadCachedBundleManifest();
    bool MayBegin(const BundlesManifestVersion& version);

    Preferences* const _preferences;
    const Places _places;
    Content _current;
    bool _isFirstTime = false;
    std::set<std::string> _good;  ///< of the bundles that were brought
    std::vector<std::string> _damaged;
    std::string _report;
};

}  // namespace vantrel
