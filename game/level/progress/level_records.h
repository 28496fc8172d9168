#pragma once

#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct LevelRange {
    int from = 0, to = 0;  ///< both included

    static constexpr FieldNote fieldNotes[] = {{"to", AnyNumber}};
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

struct GameplayPricingAdPlacements {
    int levelContinuesLimit = 0, maxLivesRefillPerDay = 0;
};
BOOST_DESCRIBE_STRUCT(GameplayPricingAdPlacements, (), (levelContinuesLimit, maxLivesRefillPerDay))

struct GameplayPricingData : BaseGameContentFeature {
    std::optional<int> gameContinuePrice, livesRefillPrice;
    GameplayPricingAdPlacements adSettings;

    static constexpr FieldNote fieldNotes[] = {{"adSettings", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(GameplayPricingData, (BaseGameContentFeature),
                      (gameContinuePrice, livesRefillPrice, adSettings))

/// The part of the server's settings that concerns numbered levels.
struct LevelSettings {
    FeatureData<LevelVariants> levelVariants;
    FeatureData<LevelRewardsGameContent> levelRewards;
    FeatureData<GameplayPricingData> gameplayPricing;
};
BOOST_DESCRIBE_STRUCT(LevelSettings, (), (levelVariants, levelRewards, gameplayPricing))

}  // namespace vantrel
