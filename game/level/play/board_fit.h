#pragma once

#include "engine/base/math.h"

namespace vantrel {

/// How a board is shown: so much larger, and with its origin at that height.
struct BoardFit {
    float Scale = 1, Height = 0;

    bool operator==(const BoardFit&) const = default;
};

/// Fits a board between two heights. What room is left lies mostly above it, since the thumb is below.
/// `scale` is the usual one. A window that is wider than a phone shows boards up to a quarter larger, as far
/// as they are not too high for that.
BoardFit FitBoard(Box board, Vec2 heights, float windowWidth, float scale);

}  // namespace vantrel
