#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "content/packer/art.h"
#include "framework/content/asset_bundle_rules.h"

namespace vantrel {

class BundleManifest;

/// Makes the game's bundles out of a folder of texts. What has been drawn once is kept in a cache, which
/// several packers may share. Everything throws with a sentence that names the broken file.
class Packer {
public:
    /// `buildId` numbers what is made, so that of two games or publications the newer one is known. Usually
    /// it is the time.
    Packer(std::filesystem::path content, std::filesystem::path cache, int buildId = SecondsOfNow())
        : _content(std::move(content)), _cache(std::move(cache)), _buildId(buildId) {}

    void Pack(const std::filesystem::path& output);

    struct Publication {
        std::string format;  ///< of the content that the games can read for which this is
        std::string environment = "production";
        std::string ref;  ///< what it was made from, for people
    };
    /// Writes what a server hands out, beside what it handed out before: players who are just fetching that
    /// still find it, and so do games that read another format. Gives the size of each bundle.
    std::map<std::string, AssetBundleSize> Publish(const std::filesystem::path& output,
                                                   const Publication& publication);
    /// What is never published, since the game needs it to start: files and folders of the content. Known
    /// once something was published.
    const std::vector<std::string>& StaysWithTheGame() const { return _recipe.at("resources"); }
    /// Draws every sprite with its name, for people. Only the art has to be in order.
    void DrawSheet(const std::filesystem::path& picture);

private:
    /// The contents of one bundle.
    struct Parts {
        struct Data {
            std::string kind, name, bytes;
        };
        std::map<std::string, Art> arts;
        std::vector<Data> data;
    };
    struct Job {
        std::filesystem::path source;
        std::function<void()> run;
    };

    /// The bundles' names, and the folders and files of each. A file goes where it is named most closely.
    using Recipe = std::map<std::string, std::vector<std::string>>;

    static int SecondsOfNow();
    void TakeAll();
    /// Writes all bundles but the built-in one, and gives the list of what is in them.
    BundleManifest WriteBundles(const std::filesystem::path& folder);
    /// Writes the videos beside the bundles. Games load each one from the server when it is played.
    void WriteVideos(const std::filesystem::path& folder) const;
    void AddDependencies(BundleManifest& manifest) const;
    template <class T>
    T ReadRecord(const std::string& file) const;
    void TakeFolder(const std::string& bundle, const std::string& folder);
    void Take(const std::string& bundle, const std::filesystem::path& file);
    void TakeConfig(const std::string& bundle, const std::filesystem::path& file);
    void TakeFonts(const std::string& bundle);
    void FindHolesInRoad();
    void TakeVideos();
    void AddArt(const std::string& bundle, const std::filesystem::path& source, const std::string& name,
                const std::string& recipe, std::function<Art()> draw);
    void AddData(const std::string& bundle, const std::string& kind, const std::string& name,
                 std::string bytes, const std::filesystem::path& source);
    /// The bytes that `make` gives; from the cache when the recipe is known.
    std::string Cached(const std::string& recipe, const std::function<std::string()>& make) const;
    /// Leaves work for `RunJobs`, which tells the source when it fails.
    void AddJob(std::filesystem::path source, std::function<void()> run) {
        _jobs.push_back({std::move(source), std::move(run)});
    }
    void RunJobs();
    static std::string Write(const Parts& parts);
    void AddBundle(BundleManifest& manifest, const std::string& name, const std::string& hashedName,
                   const Parts& parts) const;

    const std::filesystem::path _content, _cache;
    const int _buildId;
    Recipe _recipe;
    std::map<std::string, Parts> _bundles;
    std::map<std::string, std::string> _videos;
    std::set<std::string> _names;
    std::map<std::string, std::filesystem::path> _sources;  ///< of the assets
    std::vector<std::string> _unfinishedLevels;             ///< each with what is wrong
    std::vector<Job> _jobs;
    std::mutex _lock;
};

}  // namespace vantrel
