#pragma once

#include "engine/scene/component.h"

namespace vantrel {

/// A puzzle piece on the board, and how it flies to its puzzle.
class PuzzleTileView : public Component {
public:
    float _puzzleMoveTime = 0.5f;
    float _puzzleJumpPower = 1.5f;  ///< how high it leaps on its way

    BOOST_DESCRIBE_CLASS(PuzzleTileView, (Component), (_puzzleMoveTime, _puzzleJumpPower), (), ())
};

}  // namespace vantrel
