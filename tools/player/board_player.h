#pragma once

#include <cstdint>

#include "game/level/deal/tiles_generator.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {

/// Deals a level as players get it: in every second deal symbols are collected, and in every second one
/// water, one with the other and one without.
void DealLevel(GameplayLevel& level, int number, uint64_t deal, const GameplayTileIconsConfig& icons,
               Random& random);

/// Plays a board like somebody who knows the rules but not what lies below, and uses no power-up. True for a
/// win. Afterwards the board's tiles have been played; `left` are those that were still there.
bool PlayByEye(const GameplayBoard& board, Random& random, std::vector<TilePtr>* left = nullptr);

/// The numbers of tiles to take, one after the other, with which a board can be won from here on; none when
/// no such way is found. It knows what lies below, but not what chance will do: call it again after each
/// tile, with the rest of the way in `known`.
std::vector<int> FindWay(const TileBoard& board, const std::vector<TilePtr>& rack, int slots, Random& random,
                         const std::vector<int>& known);

}  // namespace vantrel
