#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Curtains hide what lies behind them. Each match of an icon that one shows rolls it up by a tile.
class CurtainsController : public TileFamily {
public:
    explicit CurtainsController(const PlayedBoard& field);

private:
    void TryRemoveTileType(TileItemView& curtain, TileType matched);
};

}  // namespace vantrel
