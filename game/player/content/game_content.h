#pragma once

#include "engine/records/open_record.h"
#include "game/player/content/difficulty_content.h"
#include "game/player/content/event_content.h"
#include "game/player/content/pastime_content.h"
#include "game/player/content/progression_content.h"
#include "game/player/content/store_content.h"

namespace vantrel {

/// What the server decides about the game: what concerns all of it, and beside it the settings of each
/// feature. Names are those that it sends.
struct GameContentData : OpenRecord<GameContentData> {
    FeatureData<DailyChallengeGameContent> dailyChallenge;
    FeatureData<DynamicDifficultyConfig> dynamicDifficulty;
    FeatureData<InitialInventoryGameContent> initialInventory;
    FeatureData<BaseGameContentFeature> forceUpdate;
    FeatureData<BaseGameContentFeature> availableUpdate;
    FeatureData<RewardCalendarGameContent> rewardCalendar;
    FeatureData<LevelRewardsGameContent> levelRewards;
    FeatureData<SceneOverridesGameContent> sceneOverrides;
    FeatureData<TriggeredRewardedAdsGameContent> triggeredRewardedAds;
    FeatureData<WaterTileQuestGameContent> waterTileQuest;
    FeatureData<ZenZoneGameContent> zenZone;
    FeatureData<ShopGameContent> shop;
    FeatureData<PowerUpPrices> powerupPrices;
    FeatureData<PowerUpConfigurations> powerups;
    FeatureData<LevelVariants> levelVariants;
    FeatureData<SurpriseSurprisGameContent> surpriseSurprise;
    FeatureData<PuzzleEventGameContent> fragmentsOfClarity;
    FeatureData<YinYangEventGameContent> yinYangDash;
    FeatureData<SamuraiBlitzGameContent> samuraiBlitz;
    FeatureData<TheCollectorGameContent> theCollector;
    FeatureData<FeatureFlagsGameContent> featureFlags;
    FeatureData<FortuneCookieGameContent> fortuneCookies;
    FeatureData<FortuneCookieGameContentV2> fortuneCookiesV2;
    FeatureData<WinStreakContent> dragonStreak;
    FeatureData<WinStreakContent> winStreak;
    FeatureData<WeeklyLeaderboardContent> weeklyLeaderboard;
    FeatureData<UiTriggersContent> uiTriggers;
    FeatureData<AdPlacementsData> adPlacementFlags;
    FeatureData<GameplayPricingData> gameplayPricing;
    FeatureData<TilesOfFortuneGameContent> tilesOfFortune;
    FeatureData<InterstitialAdsData> interstitialAds;
    FeatureData<EndGameSummaryContent> endGameSummary;

    template <class Owner, class T>
    const FeatureData<T>& At(FeatureData<T> Owner::*place) const {
        if constexpr (std::is_same_v<Owner, GameContentData>) {
            return this->*place;
        } else {
            return Part<Owner>().*place;
        }
    }
};
BOOST_DESCRIBE_STRUCT(GameContentData, (),
                      (dailyChallenge, dynamicDifficulty, initialInventory, forceUpdate, availableUpdate,
                       rewardCalendar, levelRewards, sceneOverrides, triggeredRewardedAds, waterTileQuest,
                       zenZone, shop, powerupPrices, powerups, levelVariants, surpriseSurprise,
                       fragmentsOfClarity, yinYangDash, samuraiBlitz, theCollector, featureFlags,
                       fortuneCookies, fortuneCookiesV2, dragonStreak, winStreak, weeklyLeaderboard,
                       uiTriggers, adPlacementFlags, gameplayPricing, tilesOfFortune, interstitialAds,
                       endGameSummary))
extern template const RecordInfo& RecordOf<GameContentData>();

}  // namespace vantrel
