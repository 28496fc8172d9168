#pragma once

#include <array>
#include <cstdint>

#include "engine/base/math.h"

namespace vantrel {

class DrawList;
class Texture;

using SliceLines = std::array<float, 4>;

/// Where a picture that is cut twice each way goes (x, y), and where it is cut in its texture (u, v).
struct NineSlice {
    SliceLines x, y, u, v;
    bool isHollow = false;  ///< without the part in the middle
};

/// Adds the parts of the picture, unless all of them are off the screen.
void AddNineSlice(DrawList& list, const Texture& texture, const Affine& world, const NineSlice& slices,
                  uint32_t color);

}  // namespace vantrel
