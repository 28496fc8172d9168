#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace vantrel {

class AudioClip;
struct Sprite;

/// Content by name, out of the bundles that are open. What a name gives stays where it is until the game
/// ends.
class AssetSource {
public:
    virtual ~AssetSource() = default;

    virtual const Sprite* FindSprite(std::string_view name) = 0;
    virtual const AudioClip* FindSound(std::string_view name) = 0;
    /// Text and data by kind and name: "views", "PopupFrame". None without such an asset; empty data is not
    /// none.
    virtual const std::string* FindData(std::string_view kind, std::string_view name) = 0;
    /// The names of one kind, in alphabetical order.
    virtual std::vector<std::string> Names(std::string_view kind) const = 0;
};

}  // namespace vantrel
