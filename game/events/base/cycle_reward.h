#pragma once

#include "game/ground/items/items.h"

namespace vantrel {

/// What each event's record keeps of the reward that waits for the player, so that the end of a cycle pays
/// what the cycle has promised, and not what the next one would.
struct CycleReward {
    Items availableReward;
    bool isRewardKept = false;  ///< not yet in a record from before there was any
};
BOOST_DESCRIBE_STRUCT(CycleReward, (), (availableReward, isRewardKept))

}  // namespace vantrel
