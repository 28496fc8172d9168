#pragma once

#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct MetaQuestState {
    int questId = 0, collectedTiles = 0, availableWaterTiles = 0;
    int64_t startTime = 0;  ///< 100 ns since the year 1
    int64_t lastDoubleRewardTime = 0;
    int doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(MetaQuestState, (),
                      (questId, collectedTiles, availableWaterTiles, startTime, lastDoubleRewardTime,
                       doubleRewardsUsed))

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

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(WaterTileQuestGameContent, (BaseGameContentFeature), (tiers, adSettings))

/// The quest's part of the player's record.
struct MetaQuestRecord {
    MetaQuestState quest;
};
BOOST_DESCRIBE_STRUCT(MetaQuestRecord, (), (quest))

/// The quest's part of the server's settings.
struct MetaQuestSettings {
    FeatureData<WaterTileQuestGameContent> waterTileQuest;
};
BOOST_DESCRIBE_STRUCT(MetaQuestSettings, (), (waterTileQuest))

}  // namespace vantrel
