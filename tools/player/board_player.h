#pragma once

#include <cstdint>

#include "game/level/deal/tiles_generator.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {

/// Deals a level as players get it: in every second deal symbols are collected, and in every second one
/// water, one with the other and one without.
void DealLevel(GameplayLevel& level, int number, uint64_t deal, const GameplayTileIconsConfig& icons,
               Random& random);

/// Plays a board as somebody does who knows the rules but not what lies below, and uses no power-up. True for
/// a win. Afterwards the board's tiles have been played.
bool PlayByEye(const GameplayBoard& board, Random& random);

/// The tile to take next. When the usual choice could lose the game, it plays on in mind from each open tile,
/// and knows what lies below. None when nothing can be taken.
TilePtr ChooseWithForesight(const TileBoard& board, const std::vector<TilePtr>& rack, int slots,
                            Random& random);

}  // namespace vantrel
