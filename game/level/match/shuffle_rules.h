#pragma once

#include "game/level/levels/tile_board.h"

namespace vantrel {

class Random;

/// Whether a tile changes places with others when the player shuffles the board.
bool CanBeShuffled(const TileBoard& board, const GameplayTileData& tile);

/// Moves all that makes a tile what it is on to another one. Places and numbers stay, and with them whatever
/// names a tile by its number. Gives, in their order, whose face each tile has now.
std::vector<TilePtr> ExchangeFaces(const std::vector<TilePtr>& tiles, Random& random);

}  // namespace vantrel
