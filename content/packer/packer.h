#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "content/packer/art.h"

namespace vantrel {

class BundleManifest;

/// Makes the game's bundles out of a folder of texts. What has been drawn once is kept in a cache, which
/// several packers may share. Everything throws with a sentence that names the broken file.
class Packer {
public:
    Packer(std::filesystem::path content, std::filesystem::path cache)
        : _content(std::move(content)), _cache(std::move(cache)) {}

    void Pack(const std::filesystem::path& output);
    /// Draws every sprite with its name, for people. Only the art has to be in order.
    void DrawSheet(const std::filesystem::path& picture);

private:
    /// Everything that becomes one bundle.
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

    void TakeFolder(const std::string& bundle, const std::string& folder);
    void Take(const std::string& bundle, const std::filesystem::path& file);
    void TakeConfig(const std::string& bundle, const std::filesystem::path& file);
    void TakeFonts(const std::string& bundle);
    void AddArt(const std::string& bundle, const std::filesystem::path& source, const std::string& name,
                const std::string& recipe, std::function<Art()> draw);
    void AddData(const std::string& bundle, const std::string& kind, const std::string& name,
                 std::string bytes);
    /// The bytes that `make` gives, from the cache when the recipe is known.
    std::string Cached(const std::string& recipe, const std::function<std::string()>& make) const;
    void RunJobs();
    static std::string Write(const Parts& parts);
    static void Describe(BundleManifest& manifest, const std::string& name, const std::string& hashedName,
                         const Parts& parts);

    const std::filesystem::path _content, _cache;
    std::map<std::string, Parts> _bundles;
    std::set<std::string> _names;
    std::vector<Job> _jobs;
    std::mutex _lock;
};

}  // namespace vantrel
