#pragma once

#include "game/ground/items/items.h"

namespace vantrel {

struct GameplayTileData;

/// What three alike of a reward's tile bring: one of what they show. Nothing for other tiles.
Items RewardOf(const GameplayTileData& tile);

}  // namespace vantrel
