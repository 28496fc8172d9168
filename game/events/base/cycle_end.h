#pragma once

#include <string>
#include <vector>

#include "engine/records/value.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// One of the rewards on the way through an event.
struct MilestoneReward {
    std::vector<ItemGameContent> reward;
    std::string picture;  ///< its sprite; if empty, that of the reward
};
BOOST_DESCRIBE_STRUCT(MilestoneReward, (), (reward, picture))

/// How a cycle of an event ends, with all that the player will hear of it. Written with each save of the
/// event's progress: when the time comes, the next cycle may be on, which has other settings and no progress.
struct CycleEnd {
    std::string event;
    int64_t endTime = 0;
    Items availableReward;               ///< earned, and not yet handed over
    bool hasLastReward = false;          ///< whether the event's last reward is among them
    bool isWorthTelling = false;         ///< even without a reward
    std::vector<MilestoneReward> track;  ///< all that there was to win, where the farewell shows it
    int reached = 0;                     ///< so many of these
    Value details;                       ///< reported with the reward
};
BOOST_DESCRIBE_STRUCT(CycleEnd, (),
                      (event, endTime, availableReward, hasLastReward, isWorthTelling, track, reached,
                       details))

/// All events' part of the player's record: the cycles that are on, and those that the player has not heard
/// the end of.
struct CycleEndsRecord {
    std::vector<CycleEnd> cycleEnds;
};
BOOST_DESCRIBE_STRUCT(CycleEndsRecord, (), (cycleEnds))

}  // namespace vantrel
