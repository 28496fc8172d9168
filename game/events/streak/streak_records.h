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

    static constexpr FieldNote fieldNotes[] = {{.field = "lastClaimedMilestoneId", .least = -1}};
};
BOOST_DESCRIBE_STRUCT(WinStreakEventState, (),
                      (lastClaimedMilestoneId, wins, isReset, endTime, completed, doubleRewardsUsed,
                       openAnimationShowed))

struct WinStreakMilestone {
    int winsRequired = 0;  ///< from the one before
    ItemGameContent reward;
    int keepProgressPrice = 0;  ///< in coins, for a streak that was lost

    static constexpr FieldNote fieldNotes[] = {{.field = "winsRequired", .least = 1}};
};
BOOST_DESCRIBE_STRUCT(WinStreakMilestone, (), (winsRequired, reward, keepProgressPrice))

/// The server's settings of a streak event, the common one or the dragon's.
struct WinStreakContent : BaseGameContentFeature {
    CommonAdSettings adSettings;
    std::vector<WinStreakMilestone> milestones;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};

    /// The tower has a step for each win.
    std::string Fault() const {
        int64_t steps = 0;
        for (const WinStreakMilestone& milestone : milestones) steps += milestone.winsRequired;
        return steps > 1000 ? "nobody builds such a high tower" : "";
    }
};
BOOST_DESCRIBE_STRUCT(WinStreakContent, (BaseGameContentFeature), (adSettings, milestones))

/// The two streak events' part of the player's record.
struct StreakRecord {
    WinStreakEventState winStreakEvent, dragonStreakEvent;
};
BOOST_DESCRIBE_STRUCT(StreakRecord, (), (winStreakEvent, dragonStreakEvent))

/// The two streak events' part of the server's settings.
struct StreakSettings {
    FeatureData<WinStreakContent> winStreak, dragonStreak;
};
BOOST_DESCRIBE_STRUCT(StreakSettings, (), (winStreak, dragonStreak))

}  // namespace vantrel
