#pragma once

#include "game/level/play/left_board.h"

namespace vantrel {

/// The crown taps' part of the player's record.
struct TapIntoItChallengeRecord {
    TapIntoItChallengeLevelState tapIntoItChallengeLevelState;
};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeRecord, (), (tapIntoItChallengeLevelState))

}  // namespace vantrel
