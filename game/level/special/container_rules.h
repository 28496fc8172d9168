#pragma once

#include <vector>

#include "game/level/levels/tile_board.h"

namespace vantrel {

class Random;

// The rules of tiles that hold others, without anybody who looks on: a bag throws all of them out at once, a
// box deals them one by one.

/// Whether a touch opens the bag.
bool CanOpenBag(const GameplayTileData& bag);

/// Opens a bag: it leaves, and what it has held lies around it, wherever chance finds a place.
/// `RecalculateExposed` has yet to follow.
std::vector<TilePtr> UnpackGoodyBag(TileBoard& board, const TilePtr& bag, Random& random);

/// Puts the box's next tile in front of it, which is below. None as long as the box is covered or held, or
/// something lies there. `RecalculateExposed` has yet to follow.
TilePtr ReleaseTile(TileBoard& board, GameplayTileData& box, Random& random);

}  // namespace vantrel
