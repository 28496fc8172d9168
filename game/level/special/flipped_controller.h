#pragma once

#include <map>

#include "game/level/special/flipped_tile_view.h"
#include "game/level/special/tile_family.h"

namespace vantrel {

/// Tiles that lie face down turn over as soon as nothing lies on them, one shortly after another, or, where
/// the flag "reveal_on_tap" says so, when they are touched. Those on a pile always wait for that, and jump
/// off.
class FlippedController : public TileFamily {
public:
    explicit FlippedController(const PlayedBoard& field);

    void Initialize() override;
    bool OnTap(TileItemView& tile) override;

private:
    void TurnOverSoon(TileItemView& tile);
    void TryFlipTile(TileItemView& tile);
    void FlipStackedTile(TileItemView& tile);
    /// Turns a tile over in the air, on its way to its place on the board.
    void FlipTile(TileItemView& tile, FlippedTileView::Turn turn);

    double _nextFlip = 0;
    std::map<const TileItemView*, Vec2i> _left;  ///< where those that are in the air have jumped off
};

}  // namespace vantrel
