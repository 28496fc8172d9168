#pragma once

#include "game/level/levels/tile_board.h"

namespace vantrel {

class Random;

/// The tiles that change places when the player shuffles the board. All others stay where they are.
std::vector<TilePtr> FindShuffled(const TileBoard& board);

/// Moves all that makes a tile what it is on to another one. Places and numbers stay, and with them whatever
/// names a tile by its number. Gives, in their order, whose face each tile has now.
std::vector<TilePtr> ExchangeFaces(const std::vector<TilePtr>& tiles, Random& random);

}  // namespace vantrel
