#pragma once

#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct WeeklyLeaderboardRankReward {
    int minRank = 0;  ///< the last place that gets it
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardRankReward, (), (minRank, reward))

struct WeeklyLeaderboardContent : BaseGameContentFeature {
    int size = 0;
    std::vector<WeeklyLeaderboardRankReward> rankRewards;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardContent, (BaseGameContentFeature), (size, rankRewards))

/// The weekly contest's part of the player's record.
struct LeaderboardRecord {
    std::string claimedContest;  ///< whose prize is paid already
};
BOOST_DESCRIBE_STRUCT(LeaderboardRecord, (), (claimedContest))

/// The weekly contest's part of the server's settings.
struct LeaderboardSettings {
    FeatureData<WeeklyLeaderboardContent> weeklyLeaderboard;
};
BOOST_DESCRIBE_STRUCT(LeaderboardSettings, (), (weeklyLeaderboard))

}  // namespace vantrel
