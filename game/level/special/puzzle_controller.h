#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// The puzzle piece of a board, which lies below everything in its middle. It shows itself before play
/// begins, and flies off when nothing covers it any more. Whether the player keeps it is the event's
/// business.
class PuzzleController : public TileFamily {
public:
    explicit PuzzleController(const PlayedBoard& field);

    void Initialize() override;
    bool IsBusy() const override { return _turn.IsAsked(); }

private:
    void OnAppeared();
    void DisplayCollectAnim();

    Ref<TileItemView> _puzzleTile;  ///< as long as it lies there
};

}  // namespace vantrel
