#pragma once

#include "game/level/play/left_board.h"

namespace vantrel {

/// The crown taps' part of the player's record.
struct TapIntoItChallengeRecord {
    TapIntoItChallengeLevelState tapIntoItChallengeLevelState;
    int crownsSpentOnLevel = 0;  ///< for touches on the level that lies there
};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeRecord, (), (tapIntoItChallengeLevelState, crownsSpentOnLevel))

}  // namespace vantrel
