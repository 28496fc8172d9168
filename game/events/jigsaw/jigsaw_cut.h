#pragma once

#include <array>
#include <vector>

#include "engine/base/math.h"

namespace vantrel {

/// How a picture is cut into pieces, which are counted row by row from the upper left corner.
struct JigsawCut {
    enum Side { Bottom, Right, Top, Left };

    /// The line around a piece, anticlockwise, in cells: the corners of its cell are (0, 0) and (1, 1).
    struct Outline {
        std::vector<Vec2> points;
        std::array<size_t, 4> sides{};  ///< the point with which each begins
    };

    int columns = 1, rows = 1;

    /// A cut into so many pieces, as square as the number allows.
    static JigsawCut Into(int pieces);

    /// The piece beyond that side, -1 for none.
    int NeighbourOf(int piece, Side side) const;
    /// The outline of a piece. Tabs and holes of neighbours fit.
    Outline OutlineOf(int piece) const;
};

/// Fills an outline with triangles: three of its points for each.
std::vector<size_t> Triangulate(const std::vector<Vec2>& outline);

}  // namespace vantrel
