/*
 * Plain data for what the server sends, one struct for a feature's settings and smaller ones for
 * their parts. GameContentData gathers them all, with each feature wrapped in FeatureData so that
 * it can be absent and renewed by itself. Features with a switch and an unlock level inherit both
 * from BaseGameContentFeature. The describe macro that goes with a struct lists its members by
 * name, which lets generic code fill them without knowing the type.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/items/items.h"

namespace vantrel {

// What the server decides about the game. Names are those that it sends; what a build does not know is
// skipped.

/// One feature's settings, and when the server will have new ones.
template <class T>
struct FeatureData {
    // Empty means that there are no settings at all, which is not the same as settings that hold
    // only default values.
    std::optional<T> data;
    // Empty when no time for new settings is given, so check it before use.
    std::optional<int64_t> nextUpdateAt;

    // Stands inside the struct because this is a template: BOOST_DESCRIBE_STRUCT, used for the
    // others, needs a complete type to name.
    BOOST_DESCRIBE_CLASS(FeatureData, (), (data, nextUpdateAt), (), ())
};

// Made by default, a feature is switched off and has no level to wait for, so code must look at
// active as well as at the level.
struct BaseGameContentFeature {
    bool active = false;
    int unlockLevel = 0;  ///< 0 or less for "from the start"
};
BOOST_DESCRIBE_STRUCT(BaseGameContentFeature, (), (active, unlockLevel))

struct InitialInventoryGameContent {
    std::vector<ItemGameContent> items;
};
BOOST_DESCRIBE_STRUCT(InitialInventoryGameContent, (), (items))

struct LevelRange {
    // From 3 to 5 covers the levels 3, 4 and 5; a single level has the same number twice. The
    // default, 0 to 0, still contains level 0.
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
    // The four power-ups are fixed members, so one with a new name needs a member here and an
    // entry in the list below.
    SinglePowerUpConfiguration joker, shuffle, threeOut, undo;
};
BOOST_DESCRIBE_STRUCT(PowerUpConfigurations, (), (joker, shuffle, threeOut, undo))

struct GameplayPricingAdPlacements {
    int levelContinuesLimit = 0, maxLivesRefillPerDay = 0;
};
BOOST_DESCRIBE_STRUCT(GameplayPricingAdPlacements, (), (levelContinuesLimit, maxLivesRefillPerDay))

struct GameplayPricingData : BaseGameContentFeature {
    int gameContinuePrice = 0, livesRefillPrice = 0;
    GameplayPricingAdPlacements adSettings;
};
// The second argument names the base. Without it, a walk over the described members would not
// reach active and unlockLevel.
BOOST_DESCRIBE_STRUCT(GameplayPricingData, (BaseGameContentFeature),
                      (gameContinuePrice, livesRefillPrice, adSettings))

struct FeatureFlagData {
    // Flags come as a list of names and not as members, so a new one needs no change to these
    // types. Nothing here keeps a name from occurring twice.
    std::string name;
    bool isActive = false;
};
BOOST_DESCRIBE_STRUCT(FeatureFlagData, (), (name, isActive))

struct FeatureFlagsGameContent {
    std::vector<FeatureFlagData> flags;
};
BOOST_DESCRIBE_STRUCT(FeatureFlagsGameContent, (), (flags))

struct FortuneCookieReward {
    std::string name;
    float chance = 0;
    std::string rarity;  ///< "special" for the best
    ItemGameContent item;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieReward, (), (name, chance, rarity, item))

struct FortuneCookieRewardsPool {
    // As both ends count, neighbouring pools must not share a number: 1 to 3 and 4 to 6 are apart,
    // while 1 to 3 and 3 to 6 would both hold round 3.
    int from = 0, to = 0;  ///< rounds, both included
    std::vector<FortuneCookieReward> items;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieRewardsPool, (), (from, to, items))

struct FortuneCookieRound {
    // A round carries no number of its own; its position in the list of levels tells which one it
    // is, so the order must be kept.
    bool isGoldenRound = false, forceBlackCat = false;
    float blackCatChance = 0;
    int continuePrice = 0;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieRound, (), (isGoldenRound, forceBlackCat, blackCatChance, continuePrice))

struct FortuneCookieGameContentV2 : BaseGameContentFeature {
    // The cooldown is a day unless other settings arrive; it is the only number in these structs
    // that does not start at 0.
    int playPrice = 0, freeCookieCooldownHours = 24;
    std::vector<FortuneCookieRound> levels;
    std::vector<FortuneCookieRewardsPool> listOfRewards;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieGameContentV2, (BaseGameContentFeature),
                      (playPrice, freeCookieCooldownHours, levels, listOfRewards))

/// The last place that gets it.
struct WeeklyLeaderboardRankReward {
    // Only the far end is stored: an entry with 10 takes in place 10 but not place 11. Where a
    // group begins follows from the other entries.
    int minRank = 0;
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardRankReward, (), (minRank, reward))

struct WeeklyLeaderboardContent : BaseGameContentFeature {
    std::vector<WeeklyLeaderboardRankReward> rankRewards;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardContent, (BaseGameContentFeature), (rankRewards))

struct SceneOverride {
    int sceneId = 0;
    // A fractional number leaves room between neighbours: 2.5 fits between 2 and 3 without
    // renumbering either.
    double order = 0;
    // No list and an empty list are different states here, so test for the value before looking at
    // its items.
    std::optional<std::vector<ItemGameContent>> reward;
};
BOOST_DESCRIBE_STRUCT(SceneOverride, (), (sceneId, order, reward))

struct SceneOverridesGameContent {
    std::vector<SceneOverride> scenes;
};
BOOST_DESCRIBE_STRUCT(SceneOverridesGameContent, (), (scenes))

struct EndGameSummaryNextRewardData {
    bool active = false;
    // This threshold is a percentage, while those of the three structs that follow are counted in
    // levels.
    int levelsWithNoProgressForTargetSwitch = 0, animationThresholdInPercent = 0;
    std::vector<std::string> targetPriority;
};
BOOST_DESCRIBE_STRUCT(EndGameSummaryNextRewardData, (),
                      (active, levelsWithNoProgressForTargetSwitch, animationThresholdInPercent,
                       targetPriority))

struct EndGameSummaryNextMechanicData {
    // Has a switch and an unlock level of its own instead of inheriting them, so it can't be
    // passed where a BaseGameContentFeature is expected.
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
    // The describe list below takes the name from the member, so renaming it would also change the
    // name looked for in the server's data.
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

struct RewardCalendarWeek {
    int week = 0;
    // The day alone does not identify an entry, since day 3 occurs in more than one week; use it
    // together with week.
    int day = 0;  ///< 1 to 7
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarWeek, (), (week, day, reward))

struct RewardCalendarMonth {
    int month = 0;
    // With 27 as the last day, the days from 28 on have no entry of their own in the monthly list.
    int day = 0;  ///< 1 to 27
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarMonth, (), (month, day, reward))

struct RewardCalendarGameContent : BaseGameContentFeature {
    std::vector<RewardCalendarWeek> weekly;
    std::vector<RewardCalendarMonth> monthly;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarGameContent, (BaseGameContentFeature), (weekly, monthly))

struct DailyChallengeSubLevel {
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeSubLevel, (), (reward))

struct DailyChallengeMilestones {
    // Has the same shape as DailyChallengeSubLevel but is a separate type, so the two can't be
    // mixed up. Neither carries a number: the place in the list is all that tells entries apart.
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeMilestones, (), (reward))

struct DailyChallengeReattempt {
    bool free = false;  ///< the first try of a day
    ItemGameContent item;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeReattempt, (), (free, item))

struct DailyChallengeGameContent : BaseGameContentFeature {
    std::vector<ItemGameContent> reward;
    int levelTimeSeconds = 0;
    std::vector<DailyChallengeSubLevel> subLevels;
    std::vector<DailyChallengeMilestones> milestones;
    std::vector<DailyChallengeReattempt> reattempts;  ///< only the first one counts
};
BOOST_DESCRIBE_STRUCT(DailyChallengeGameContent, (BaseGameContentFeature),
                      (reward, levelTimeSeconds, subLevels, milestones, reattempts))

struct GameContentData {
    FeatureData<InitialInventoryGameContent> initialInventory;
    // These two need no more than the switch and the level, so the base struct itself serves as
    // their settings.
    FeatureData<BaseGameContentFeature> forceUpdate, availableUpdate;
    FeatureData<LevelRewardsGameContent> levelRewards;
    FeatureData<SceneOverridesGameContent> sceneOverrides;
    FeatureData<PowerUpConfigurations> powerups;
    FeatureData<LevelVariants> levelVariants;
    FeatureData<FeatureFlagsGameContent> featureFlags;
    FeatureData<FortuneCookieGameContentV2> fortuneCookiesV2;
    FeatureData<WeeklyLeaderboardContent> weeklyLeaderboard;
    FeatureData<UiTriggersContent> uiTriggers;
    FeatureData<GameplayPricingData> gameplayPricing;
    FeatureData<EndGameSummaryContent> endGameSummary;
    FeatureData<RewardCalendarGameContent> rewardCalendar;
    FeatureData<DailyChallengeGameContent> dailyChallenge;
};
// A feature added above must be named here too; otherwise generic code passes over it and its data
// stays empty.
BOOST_DESCRIBE_STRUCT(GameContentData, (),
                      (initialInventory, forceUpdate, availableUpdate, levelRewards, sceneOverrides, powerups,
                       levelVariants, featureFlags, fortuneCookiesV2, weeklyLeaderboard, uiTriggers,
                       gameplayPricing, endGameSummary, rewardCalendar, dailyChallenge))

}  // namespace vantrel
