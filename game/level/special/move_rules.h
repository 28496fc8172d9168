#pragma once

#include <vector>

#include "game/level/levels/tile_board.h"

namespace vantrel {

// Some tiles answer every move of the player. These are the rules for it, without anybody who looks on: they
// change the tiles' data, and whoever shows the board lets each tile go where its data say.
//
// `open` are the tiles that lay open when the move was made, without the taken one. What the move has
// uncovered does not count it.

/// Jumping tiles turn to their other face, and only one of the faces can be taken. They stay as they are when
/// nothing could be taken afterwards. Gives those that have turned. A tile that comes to lie open some other
/// way turns by the same rule, alone.
std::vector<TilePtr> ProcessJumpingTiles(const TileBoard& board, const std::vector<TilePtr>& open);

/// Each bomb has a move less; at 0 it goes off. Gives those that have counted.
std::vector<TilePtr> ProcessTickingTiles(const std::vector<TilePtr>& open);

/// Water dries, and is gone after four moves. Gives the tiles on which it has.
std::vector<TilePtr> ProcessWaterTiles(const std::vector<TilePtr>& open);

/// The uppermost tile of each escalator goes below the others, unless the taken one has just left it.
void ProcessEscalators(TileBoard& board, const GameplayTileData& taken);

/// Icons wander from each switching tile to the next one, and from the last to the first. Gives the tiles in
/// this order; when there is nothing left to exchange, they have become tiles like others.
std::vector<TilePtr> ProcessSwitchingTiles(const TileBoard& board);

}  // namespace vantrel
