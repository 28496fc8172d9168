#pragma once

#include <cstdint>

#include "game/level/deal/tiles_generator.h"

namespace vantrel {

/// Deals a level as players get it: in every second deal symbols are collected, and in every second one
/// water, one with the other and one without.
void DealLevel(GameplayLevel& level, int number, uint64_t deal, const GameplayTileIconsConfig& icons,
               Random& random);

/// Plays a board as somebody does who knows the rules but not what lies below, and uses no power-up. True for
/// a win. Afterwards the board's tiles have been played.
bool PlayByEye(const GameplayBoard& board, Random& random);

}  // namespace vantrel
