#pragma once

#include <string_view>

namespace vantrel {

class AssetSource;
struct Sprite;

/// A picture by a name that comes from outside, such as that of a prize. An unknown name is reported, and a
/// gift stands in for it; no name gives no picture.
const Sprite* GetSprite(AssetSource& assets, std::string_view spriteName);

}  // namespace vantrel
