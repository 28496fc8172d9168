#pragma once

#include <limits>
#include <string>
#include <vector>

#include "game/people/ranks/leaderboard_records.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct SamuraiBlitzData {
    int64_t expiresAt = 0;
    bool completed = false;
    int freeTriesUsed = 0;
    int playerTime = std::numeric_limits<int>::max();  ///< which means that there is none yet
    int playWatchAdUsed = 0, playAgainWatchAdUsed = 0;

    static constexpr FieldNote fieldNotes[] = {
        {.field = "playerTime", .most = std::numeric_limits<int>::max()}};
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzData, (),
                      (expiresAt, completed, freeTriesUsed, playerTime, playWatchAdUsed,
                       playAgainWatchAdUsed))

struct SamuraiBlitzAdPlacements {
    int maxPlayAgainPerCycle = 0, maxContinuesPerRound = 0;
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzAdPlacements, (), (maxPlayAgainPerCycle, maxContinuesPerRound))

struct SamuraiBlitzGameContent : BaseGameContentFeature {
    int coinCost = 0, size = 0;  ///< of a run, and of the board
    std::string cron;            ///< the server's schedule; nobody here reads it
    SamuraiBlitzAdPlacements adSettings;
    std::vector<WeeklyLeaderboardRankReward> rankRewards;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzGameContent, (BaseGameContentFeature),
                      (coinCost, size, cron, adSettings, rankRewards))

/// The dragonfly race's part of the player's record.
struct SamuraiBlitzRecord {
    SamuraiBlitzData samuraiBlitzData;
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzRecord, (), (samuraiBlitzData))

/// The dragonfly race's part of the server's settings.
struct SamuraiBlitzSettings {
    FeatureData<SamuraiBlitzGameContent> samuraiBlitz;
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzSettings, (), (samuraiBlitz))

}  // namespace vantrel
