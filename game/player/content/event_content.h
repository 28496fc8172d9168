#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct WinStreakMilestone {
    int winsRequired = 0;  ///< from the one before
    ItemGameContent reward;
    int keepProgressPrice = 0;  ///< in coins, for a streak that was lost
};
BOOST_DESCRIBE_STRUCT(WinStreakMilestone, (), (winsRequired, reward, keepProgressPrice))

/// Of both streaks, the common one and the dragon's.
struct WinStreakContent : BaseGameContentFeature {
    CommonAdSettings adSettings;
    std::vector<WinStreakMilestone> milestones;
};
BOOST_DESCRIBE_STRUCT(WinStreakContent, (BaseGameContentFeature), (adSettings, milestones))

struct MilestoneGc {
    int symbolsRequired = 0;
    std::string rewardImageName;
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(MilestoneGc, (), (symbolsRequired, rewardImageName, reward))

struct YinYangTilesGc {
    int minNormalTiles = 0;  ///< the entry serves levels that have so many
    int yinYangPairs = 0;
};
BOOST_DESCRIBE_STRUCT(YinYangTilesGc, (), (minNormalTiles, yinYangPairs))

struct YinYangEventGameContent : BaseGameContentFeature {
    std::vector<MilestoneGc> milestones;
    std::vector<YinYangTilesGc> yinYangTilesAmount;
    CommonAdSettings adSettings;
};
BOOST_DESCRIBE_STRUCT(YinYangEventGameContent, (BaseGameContentFeature),
                      (milestones, yinYangTilesAmount, adSettings))

struct PuzzleGc {
    int pieceCount = 0;
    std::string puzzleName, rewardImageName;
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(PuzzleGc, (), (pieceCount, puzzleName, rewardImageName, reward))

struct PuzzleEventGameContent : BaseGameContentFeature {
    std::vector<PuzzleGc> puzzles;
    CommonAdSettings adSettings;
};
BOOST_DESCRIBE_STRUCT(PuzzleEventGameContent, (BaseGameContentFeature), (puzzles, adSettings))

struct TheCollectorTierData {
    int collectAmount = 0, durationInMin = 0;
    ItemGameContent reward;
};
BOOST_DESCRIBE_STRUCT(TheCollectorTierData, (), (collectAmount, durationInMin, reward))

struct TheCollectorGameContent : BaseGameContentFeature {
    std::vector<TheCollectorTierData> tiers;
    CommonAdSettings adSettings;
};
BOOST_DESCRIBE_STRUCT(TheCollectorGameContent, (BaseGameContentFeature), (tiers, adSettings))

struct SamuraiBlitzAdPlacements {
    int maxPlayAgainPerCycle = 0, maxContinuesPerRound = 0;
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzAdPlacements, (), (maxPlayAgainPerCycle, maxContinuesPerRound))

struct WeeklyLeaderboardRankReward {
    int minRank = 0;  ///< the last place that gets it
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardRankReward, (), (minRank, reward))

using SamuraiBlitzRewardPerRank = WeeklyLeaderboardRankReward;

struct SamuraiBlitzGameContent : BaseGameContentFeature {
    int coinCost = 0, size = 0;  ///< of a run, and of the board
    std::string cron;            ///< the server's schedule; nobody here reads it
    SamuraiBlitzAdPlacements adSettings;
    std::vector<SamuraiBlitzRewardPerRank> rankRewards;
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzGameContent, (BaseGameContentFeature),
                      (coinCost, size, cron, adSettings, rankRewards))

struct WeeklyLeaderboardContent : BaseGameContentFeature {
    int size = 0;
    std::vector<WeeklyLeaderboardRankReward> rankRewards;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardContent, (BaseGameContentFeature), (size, rankRewards))

struct WaterTileQuestTier {
    int requiredWaterTiles = 0;
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(WaterTileQuestTier, (), (requiredWaterTiles, reward))

struct WaterTileQuestAdSettings {
    int maxDoubleRewardsPerDay = 0;
};
BOOST_DESCRIBE_STRUCT(WaterTileQuestAdSettings, (), (maxDoubleRewardsPerDay))

struct WaterTileQuestGameContent : BaseGameContentFeature {
    std::vector<WaterTileQuestTier> tiers;
    WaterTileQuestAdSettings adSettings;
};
BOOST_DESCRIBE_STRUCT(WaterTileQuestGameContent, (BaseGameContentFeature), (tiers, adSettings))

}  // namespace vantrel
