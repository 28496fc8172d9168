#pragma once

#include <vector>

#include "game/level/levels/tile_board.h"

namespace vantrel {

// Some tiles answer every move of the player. These are the rules for it, without anybody who looks on: they
// change the tiles' data, and whoever shows the board lets each tile go where its data say.
//
// `open` are those of the `Move`.

/// Turns jumping tiles to their other face; only one of the faces can be taken. They stay as they are when
/// nothing could be taken afterwards. Gives those that have turned. A tile that comes to lie open some other
/// way turns by the same rule, alone.
std::vector<TilePtr> ProcessJumpingTiles(const TileBoard& board, const std::vector<TilePtr>& open);

/// Wakes the jumping tiles that sleep when nothing leads on, and gives them.
std::vector<TilePtr> WakeLastJumpingTiles(const TileBoard& board);

/// Counts each bomb down by a move; at 0 it goes off. Gives those that have counted.
std::vector<TilePtr> ProcessTickingTiles(const std::vector<TilePtr>& open);

/// Lets water dry, which is gone after four moves. Gives the tiles on which it has.
std::vector<TilePtr> TryUpdateWaterTiles(const std::vector<TilePtr>& open);

/// Puts the uppermost tile of each escalator below the others. Where one has just been taken, those that are
/// left still move up, and it sits this move out.
void ProcessEscalators(TileBoard& board, const std::vector<Vec2i>& settling);

/// Moves the icons from each switching tile to the next one, and from the last to the first. Gives the tiles
/// in this order; when there is nothing left to exchange, they have become tiles like others.
std::vector<TilePtr> ProcessSwitching(const TileBoard& board);

/// Makes switching tiles like others if there is nothing left to exchange, and gives them.
std::vector<TilePtr> EndSwitching(const TileBoard& board);

}  // namespace vantrel
