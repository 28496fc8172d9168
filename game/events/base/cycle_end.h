#pragma once

#include <string>
#include <vector>

#include "engine/records/value.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// One of the rewards on the way through an event.
struct TrackStop {
    Items reward;
    std::string picture;  ///< its sprite; none for that of what is in it
};
BOOST_DESCRIBE_STRUCT(TrackStop, (), (reward, picture))

/// How a cycle ends, with all that the player will see of it: by then the next one may be on, which has other
/// settings and no progress. Written with each save of the event's progress.
struct CycleEnd {
    Items availableReward;         ///< earned, and not yet handed over
    bool isRewardKept = false;     ///< not yet in a record from before there was any
    bool isWorthTelling = false;   ///< even without a reward
    std::vector<TrackStop> track;  ///< all that there was to win, where the farewell shows it
    int reached = 0;               ///< so many of these
    Value details;                 ///< reported with the reward
};
BOOST_DESCRIBE_STRUCT(CycleEnd, (), (availableReward, isRewardKept, isWorthTelling, track, reached, details))

/// A cycle that is over, until the player has heard of it.
struct EndedCycle : CycleEnd {
    std::string event;
    int64_t endTime = 0;
};
BOOST_DESCRIBE_STRUCT(EndedCycle, (CycleEnd), (event, endTime))

/// All events' part of the player's record.
struct EndedCyclesRecord {
    std::vector<EndedCycle> endedCycles;
};
BOOST_DESCRIBE_STRUCT(EndedCyclesRecord, (), (endedCycles))

}  // namespace vantrel
