#pragma once

#include "game/ground/items/items.h"

namespace vantrel {

struct GameplayTileData;

/// The reward of three alike of a reward's tile: one of what they show. Nothing for other tiles.
Items RewardOf(const GameplayTileData& tile);

}  // namespace vantrel
