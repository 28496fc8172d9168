#pragma once

#include <array>
#include <cstdint>

#include "engine/base/math.h"

namespace vantrel {

class DrawList;
class Texture;

using GridLines = std::array<float, 4>;

/// Where a picture that is cut twice each way goes (x, y), and where it is cut in its texture (u, v).
struct PictureGrid {
    GridLines x, y, u, v;
    bool isHollow = false;  ///< without the part in the middle
};

/// Adds the parts of the picture, unless all of them are off the screen.
void AddGrid(DrawList& list, const Texture& texture, const Affine& world, const PictureGrid& grid,
             uint32_t color);

}  // namespace vantrel
