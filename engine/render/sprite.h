#pragma once

#include <string>

#include "engine/base/math.h"

namespace vantrel {

class Texture;

/// One picture of an atlas. Sprites live as long as the game, so plain pointers to them are safe.
struct Sprite {
    std::string name;
    const Texture* texture = nullptr;
    Box uv;       ///< in the texture, 0 to 1 from its upper left corner
    Vec2 size;    ///< in canvas units, as it was drawn
    Box visible;  ///< the part of the picture that the texture holds, 0 to 1 from its lower left corner:
                  ///< empty borders are cut off
    /// Widths that a nine-sliced image does not stretch: left and bottom, right and top.
    Vec2 borderMin, borderMax;
};

}  // namespace vantrel
