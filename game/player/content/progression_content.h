#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct InitialInventoryGameContent {
    std::vector<ItemGameContent> items;
};
BOOST_DESCRIBE_STRUCT(InitialInventoryGameContent, (), (items))

struct LevelRange {
    int from = 0, to = 0;  ///< both included
};
BOOST_DESCRIBE_STRUCT(LevelRange, (), (from, to))

struct LevelReward {
    LevelRange range;
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(LevelReward, (), (range, reward))

struct LevelRewardsGameContent {
    std::vector<LevelReward> levels;
};
BOOST_DESCRIBE_STRUCT(LevelRewardsGameContent, (), (levels))

struct LevelVariants {
    std::string suffix;
};
BOOST_DESCRIBE_STRUCT(LevelVariants, (), (suffix))

struct SinglePowerUpConfiguration {
    int price = 0, unlockLevel = 0;
};
BOOST_DESCRIBE_STRUCT(SinglePowerUpConfiguration, (), (price, unlockLevel))

struct PowerUpConfigurations {
    SinglePowerUpConfiguration joker, shuffle, threeOut, undo;
};
BOOST_DESCRIBE_STRUCT(PowerUpConfigurations, (), (joker, shuffle, threeOut, undo))

/// Older than `PowerUpConfigurations`, and no longer used.
struct PowerUpPrices {
    int joker = 0, shuffle = 0, threeOut = 0, undo = 0;
};
BOOST_DESCRIBE_STRUCT(PowerUpPrices, (), (joker, shuffle, threeOut, undo))

struct GameplayPricingAdPlacements {
    int levelContinuesLimit = 0, maxLivesRefillPerDay = 0;
};
BOOST_DESCRIBE_STRUCT(GameplayPricingAdPlacements, (), (levelContinuesLimit, maxLivesRefillPerDay))

struct GameplayPricingData : BaseGameContentFeature {
    int gameContinuePrice = 0, livesRefillPrice = 0;
    GameplayPricingAdPlacements adSettings;
};
BOOST_DESCRIBE_STRUCT(GameplayPricingData, (BaseGameContentFeature),
                      (gameContinuePrice, livesRefillPrice, adSettings))

struct FeatureFlagData {
    std::string name;
    bool isActive = false;
};
BOOST_DESCRIBE_STRUCT(FeatureFlagData, (), (name, isActive))

struct FeatureFlagsGameContent {
    std::vector<FeatureFlagData> flags;
};
BOOST_DESCRIBE_STRUCT(FeatureFlagsGameContent, (), (flags))

struct SceneOverride {
    int sceneId = 0;
    double order = 0;
    std::optional<std::vector<ItemGameContent>> reward;
};
BOOST_DESCRIBE_STRUCT(SceneOverride, (), (sceneId, order, reward))

struct SceneOverridesGameContent {
    std::vector<SceneOverride> scenes;
};
BOOST_DESCRIBE_STRUCT(SceneOverridesGameContent, (), (scenes))

struct EndGameSummaryNextRewardData {
    bool active = false;
    int levelsWithNoProgressForTargetSwitch = 0, animationThresholdInPercent = 0;
    std::vector<std::string> targetPriority;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryNextRewardData, (),
                      (active, levelsWithNoProgressForTargetSwitch, animationThresholdInPercent,
                       targetPriority))

struct EndGameSummaryNextMechanicData {
    bool active = false;
    int unlockLevel = 0, animationThresholdInLevel = 0;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryNextMechanicData, (), (active, unlockLevel, animationThresholdInLevel))

struct EndGameSummaryNextSurpriseData {
    bool active = false;
    int displayThresholdInLevel = 0, animationThresholdInLevel = 0;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryNextSurpriseData, (),
                      (active, displayThresholdInLevel, animationThresholdInLevel))

struct EndGameSummaryWinStreakData {
    bool active = false;
    int animationThresholdInLevel = 0;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryWinStreakData, (), (active, animationThresholdInLevel))

struct EndGameSummaryContent : BaseGameContentFeature {
    bool enableTapToSkip = false;
    EndGameSummaryNextRewardData nextReward;
    EndGameSummaryNextMechanicData nextMechanic;
    EndGameSummaryNextSurpriseData nextSurpriseSurprise;
    EndGameSummaryWinStreakData winStreakIndicator;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryContent, (BaseGameContentFeature),
                      (enableTapToSkip, nextReward, nextMechanic, nextSurpriseSurprise, winStreakIndicator))

struct UiTriggerData {
    std::string trigger;
    int level = 0;
    std::string type;
    int levelInterval = 0;
};
BOOST_DESCRIBE_STRUCT(UiTriggerData, (), (trigger, level, type, levelInterval))

struct UiTriggersContent {
    std::vector<UiTriggerData> triggers;
};
BOOST_DESCRIBE_STRUCT(UiTriggersContent, (), (triggers))

}  // namespace vantrel
