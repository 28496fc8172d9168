#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/records/entry_by_entry.h"
#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct WeeklyLeaderboardRankReward {
    int minRank = 0;  ///< the last place that gets it
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardRankReward, (), (minRank, reward))

struct PlayerScore {
    std::string userId;
    int score = 0;
};
BOOST_DESCRIBE_STRUCT(PlayerScore, (), (userId, score))

using PlayerScores = EntryByEntry<PlayerScore>;

/// A board as the server sends it, the best player first.
struct LeaderboardResponse {
    std::string status;   ///< "ongoing" or "ended"
    std::string channel;  ///< names the contest
    int64_t endsInMs = 0;
    /// None for an answer without a list, which is not an empty one.
    std::optional<PlayerScores> leaderboard;
    std::optional<std::vector<WeeklyLeaderboardRankReward>> rankRewards;

    bool StatusEnded() const { return status == "ended"; }
    bool IsOngoing() const { return status == "ongoing"; }
};
BOOST_DESCRIBE_STRUCT(LeaderboardResponse, (), (status, channel, endsInMs, leaderboard, rankRewards))

struct WeeklyLeaderboardContent : BaseGameContentFeature {
    int size = 0;
    std::vector<WeeklyLeaderboardRankReward> rankRewards;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardContent, (BaseGameContentFeature), (size, rankRewards))

/// The mark that the rules have been shown in the cycle that ends then.
struct WeeklyLeaderboardShowInfoPopupData {
    int64_t expiresAt = 0;
    bool shown = false;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardShowInfoPopupData, (), (expiresAt, shown))

/// The weekly contest's part of the player's record.
struct LeaderboardRecord {
    WeeklyLeaderboardShowInfoPopupData weeklyLeaderboardShowInfoPopupData;
    std::string claimedContest;  ///< those whose prizes are paid already, a line for each
};
BOOST_DESCRIBE_STRUCT(LeaderboardRecord, (), (weeklyLeaderboardShowInfoPopupData, claimedContest))

/// The weekly contest's part of the server's settings.
struct LeaderboardSettings {
    FeatureData<WeeklyLeaderboardContent> weeklyLeaderboard;
};
BOOST_DESCRIBE_STRUCT(LeaderboardSettings, (), (weeklyLeaderboard))

}  // namespace vantrel
