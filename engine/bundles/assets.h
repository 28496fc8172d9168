#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/bundles/asset_source.h"
#include "engine/bundles/bundle.h"

namespace vantrel {

class Texture;

/// All content of the bundles that have been opened, by name. A name that two bundles have belongs to the
/// first.
class Assets : public AssetSource {
public:
    Assets();
    ~Assets() override;

    /// False, with a line in the log, when the file can't be used; everything else goes on.
    bool Open(const std::filesystem::path& file);

    const Sprite* FindSprite(std::string_view name) override;
    const AudioClip* FindSound(std::string_view name) override;
    const std::string* FindData(std::string_view kind, std::string_view name) override;
    std::vector<std::string> Names(std::string_view kind) const override;

private:
    struct Data {
        std::shared_ptr<const Bundle> bundle;
        const BundleData* place;
        std::unique_ptr<const std::string> bytes;  ///< once it was asked for
    };

    std::vector<std::unique_ptr<Texture>> _textures;
    std::map<std::string, std::unique_ptr<const Sprite>, std::less<>> _sprites;
    std::map<std::string, std::unique_ptr<const AudioClip>, std::less<>> _sounds;
    std::map<std::string, std::map<std::string, Data, std::less<>>, std::less<>>
        _data;  ///< by kind, then by name
};

}  // namespace vantrel
