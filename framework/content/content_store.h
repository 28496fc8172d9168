#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "framework/content/bundle_manifest.h"

namespace vantrel {

class Preferences;

/// One publication of content: its manifest, and the version that names it.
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
        std::function<bool(const std::string& bundle)> isEmbedded;  ///< whether it came with the game
        std::filesystem::path CachedFolderPath;
        std::string manifestPrefix;  ///< what a manifest's file is called, up to its hash
        std::string format;          ///< of the content that this game can read
    };
    /// Without preferences or a place for them no bundle is ever brought.
    ContentStore(Preferences* preferences, Places places);

    /// Chooses what counts from the start: what the server has brought, if it is newer than what came with
    /// the game, whole and good.
    const Content& Begin(Content own);
    const Content& Current() const { return _current; }
    /// Whether this device has begun for the first time.
    bool IsFirstTime() const { return _isFirstTime; }
    /// Lets this content count from now on.
    void Use(Content content);
    /// Confirms that the content is good: somebody has played with it, or the game has ended in order.
    void Confirm();
    /// Deletes what neither the current content needs nor the newest one, which may be on its way for many
    /// starts.
    void DeleteOutdated(const Content& newest);
    /// Whether content is to be brought: not what is here already, what is older than the game, or what was
    /// rolled back after a crash loop.
    bool IsWanted(const BundlesManifestVersion& version) const;
    /// Lets this content count from the next start on. False when it can't be written.
    bool CacheBundleManifest(const Content& content);

    bool IsHere(const std::string& bundle);
    /// Whether so much can be written and still leave the player's device some room.
    bool HasRoomFor(size_t bytes) const;
    /// The bundles that had been brought, and were no longer what their names say.
    const std::vector<std::string>& Damaged() const { return _damaged; }
    /// Takes a bundle as good that has just come and been checked.
    void Trust(const std::string& bundle) { _good.insert(bundle); }
    /// Whether all bundles are here but the deferred ones.
    bool IsWhole(const BundleManifest& manifest);
    /// The files of the current content that the server has brought. Until a deferred bundle has come, the
    /// last one of its name stands in for it.
    std::vector<std::filesystem::path> BroughtFiles();

    std::filesystem::path PlaceFor(const std::string& bundle) const {
        return _places.CachedFolderPath / bundle;
    }
    /// Whether a file that was brought is what its name says. Any thread may ask.
    static bool IsGood(const std::filesystem::path& file);

    std::string GetBundleManifestHashedFileName(const BundlesManifestVersion& version) const;

    /// Adds a line to the log and to the report. Every decision about content is noted, for whoever must find
    /// out why something is missing.
    void Note(const std::string& line);
    const std::string& Report() const { return _report; }

private:
    std::optional<Content> LoadCachedBundleManifest();
    bool MayBegin(const BundlesManifestVersion& version);
    bool IsNewerThanOwn(const BundlesManifestVersion& version) const;
    std::vector<std::filesystem::path> CachedFiles() const;
    std::filesystem::path StandIn(const std::string& bundle);
    void DeleteAllBut(const std::set<std::filesystem::path>& needed);

    Preferences* const _preferences;
    const Places _places;
    BundlesManifestVersion _own;  ///< of the content that came with the game
    Content _current;
    bool _isFirstTime = false;
    std::set<std::string> _good;  ///< of the bundles that were brought
    std::vector<std::string> _damaged;
    std::string _report;
};

}  // namespace vantrel
