#pragma once

#include "game/level/play/left_board.h"

namespace vantrel {

/// In the player's record.
struct TapIntoItChallengeRecord {
    TapIntoItChallengeLevelState tapIntoItChallengeLevelState;
};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeRecord, (), (tapIntoItChallengeLevelState))

}  // namespace vantrel
