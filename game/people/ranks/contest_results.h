#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/people/ranks/leaderboard_records.h"

namespace vantrel {

/// The prizes that come with a board, none where they make no sense or there are none. Without one of them
/// other places would get its prize, so all of them count or none does.
std::optional<std::vector<WeeklyLeaderboardRankReward>> ReadPrizes(const Value& sent);

/// The prize of a place, counted from 1: the first one counts that reaches so far.
Items RewardForPlace(const std::vector<WeeklyLeaderboardRankReward>& prizes, size_t place);

/// A contest that is over, as it waits for the player: it knows all that is shown of it and paid for it,
/// whatever board has come since.
struct ContestEnd {
    std::string name;
    PlayerScores leaderboard;
    size_t place = 0;  ///< the player's, counted from 0
    std::vector<WeeklyLeaderboardRankReward> prizes;

    Items Reward() const { return RewardForPlace(prizes, place + 1); }
    /// Whether the game knows all that it brings. Otherwise it waits for a newer one.
    bool IsRewardKnown() const;
};

struct ResultPlayerScore {
    size_t place = 0;  ///< counted from 0
    PlayerScore player;
    Items prize;  ///< of the first three
};

/// The players that the end of a contest shows: the first three, and the player, or the fourth place if the
/// player is among the first three. Empty places go to made-up guests. `guestScore` makes a guest's score
/// from the player before, if there is one.
std::vector<ResultPlayerScore> PrepareResultRecords(
    const ContestEnd& end, const std::function<int(const PlayerScore* before)>& guestScore);

/// Who has overtaken the player between two boards: the nearest of those who are before them only now. None
/// when nobody has, or when the player was not on the earlier board.
const PlayerScore* WhoOvertook(const std::string& userId, const PlayerScores& before,
                               const PlayerScores& now);

/// The score of a guest in a week's contest: one level less than the player before, but at least one.
int WeeklyGuestScore(const PlayerScore* before);

}  // namespace vantrel
