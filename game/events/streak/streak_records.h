#pragma once

#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct WinStreakEventState {
    int lastClaimedMilestoneId = 0, wins = 0;
    bool isReset = false;
    int64_t endTime = 0;
    bool completed = false;
    int doubleRewardsUsed = 0;
    bool openAnimationShowed = false;
};
BOOST_DESCRIBE_STRUCT(WinStreakEventState, (),
                      (lastClaimedMilestoneId, wins, isReset, endTime, completed, doubleRewardsUsed,
                       openAnimationShowed))

struct WinStreakMilestone {
    int winsRequired = 0;  ///< from the one before
    ItemGameContent reward;
    int keepProgressPrice = 0;  ///< in coins, for a streak that was lost
};
BOOST_DESCRIBE_STRUCT(WinStreakMilestone, (), (winsRequired, reward, keepProgressPrice))

/// Of both streaks, the common one and the dragon's.
struct WinStreakContent : BaseGameContentFeature {
    CommonAdSettings adSettings;
    std::vector<WinStreakMilestone> milestones;
};
BOOST_DESCRIBE_STRUCT(WinStreakContent, (BaseGameContentFeature), (adSettings, milestones))

/// In the player's record.
struct StreakRecord {
    WinStreakEventState winStreakEvent, dragonStreakEvent;
};
BOOST_DESCRIBE_STRUCT(StreakRecord, (), (winStreakEvent, dragonStreakEvent))

/// From the server.
struct StreakSettings {
    FeatureData<WinStreakContent> winStreak, dragonStreak;
};
BOOST_DESCRIBE_STRUCT(StreakSettings, (), (winStreak, dragonStreak))

}  // namespace vantrel
