#pragma once

#include <vector>

#include "game/ground/items/items.h"

namespace vantrel {

struct FTUEData {
    std::vector<ItemType> unlockedPowerUps;
    std::vector<int> specialTileTooltips, unlockMechanicsPopup;  ///< kinds of special tiles
    bool sceneUpdated = false, metaQuest = false, dailyChallenge = false, tapIntoItChallenge = false;
    bool zenBoostActivated = false, sceneCollection = false;
};
BOOST_DESCRIBE_STRUCT(FTUEData, (),
                      (unlockedPowerUps, specialTileTooltips, unlockMechanicsPopup, sceneUpdated, metaQuest,
                       dailyChallenge, tapIntoItChallenge, zenBoostActivated, sceneCollection))

/// The part of the player's record that says what has been explained.
struct FTUERecord {
    FTUEData ftueData;
};
BOOST_DESCRIBE_STRUCT(FTUERecord, (), (ftueData))

}  // namespace vantrel
