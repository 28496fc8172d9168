#pragma once

#include "game/level/levels/tile_board.h"

namespace vantrel {

class Random;

/// The tiles that change places when the player shuffles the board. All others stay where they are.
std::vector<TilePtr> FindShuffled(const TileBoard& board);

/// Tiles change places, not icons: what lay on top may come to lie below. The board has yet to put them in
/// order, by their numbers, which stay with the places.
void ExchangePlaces(const std::vector<TilePtr>& tiles, Random& random);

}  // namespace vantrel
