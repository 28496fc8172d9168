#pragma once

#include <functional>

#include "game/people/ranks/leaderboard_records.h"

namespace vantrel {

struct ContestResult {
    size_t place = 0;  ///< counted from 0
    PlayerScore player;
};

/// What the end of a board shows: the first three, and the player or whoever came fourth. Places that nobody
/// has taken go to guests; `guestScore` gets who is before them, or none.
std::vector<ContestResult> ResultsOf(const PlayerScores& board, size_t playersPlace,
                                     const std::function<int(const PlayerScore* before)>& guestScore);

/// That of a week's contest: a guest has won a level less than whoever is before them, but at least one.
int WeeklyGuestScore(const PlayerScore* before);

}  // namespace vantrel
