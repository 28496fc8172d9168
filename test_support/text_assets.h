/*
 * An asset source that serves data from a map in memory and has neither sprites nor sounds.
 */
#pragma once

#include <map>
#include <string>

#include "engine/bundles/asset_source.h"

namespace vantrel {

/// Content that a test writes down itself: `data["config/Common/SoundConfig"] = "{…}"`.
class TextAssets : public AssetSource {
public:
    const Sprite* FindSprite(std::string_view) override { return nullptr; }
    const AudioClip* FindSound(std::string_view) override { return nullptr; }
    // The pointer leads into the map, so it stays valid while other entries are added.
    const std::string* FindData(std::string_view kind, std::string_view name) override {
        const auto found = data.find(std::string(kind) + "/" + std::string(name));
        return found == data.end() ? nullptr : &found->second;
    }
    std::vector<std::string> Names(std::string_view kind) const override {
        std::vector<std::string> names;
        for (const auto& [path, text] : data) {
            // The slash belongs to the prefix: for `config`, `config/Common/A` gives `Common/A`,
            // and `configs/B` is passed over.
            if (path.starts_with(std::string(kind) + "/")) names.push_back(path.substr(kind.size() + 1));
        }
        return names;
    }

    std::map<std::string, std::string> data;
};

}  // namespace vantrel
