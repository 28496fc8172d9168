#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct DailyChallengeSubLevel {
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeSubLevel, (), (reward))

struct DailyChallengeMilestones {
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeMilestones, (), (reward))

struct DailyChallengeReattempt {
    bool free = false, ad = false;  ///< the first try of a day; one paid by an advertisement
    ItemGameContent item;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeReattempt, (), (free, ad, item))

struct DailyChallengeAdSettings {
    int maxPlaysPerDay = 0, maxPlayAgainPerRound = 0, maxDoubleRewardsPerDay = 0;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeAdSettings, (),
                      (maxPlaysPerDay, maxPlayAgainPerRound, maxDoubleRewardsPerDay))

struct DailyChallengeGameContent : BaseGameContentFeature {
    std::vector<ItemGameContent> reward;
    int levelTimeSeconds = 0;
    std::vector<DailyChallengeSubLevel> subLevels;
    std::vector<DailyChallengeMilestones> milestones;
    std::vector<DailyChallengeReattempt> reattempts;  ///< only the first one counts
    DailyChallengeAdSettings adSettings;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeGameContent, (BaseGameContentFeature),
                      (reward, levelTimeSeconds, subLevels, milestones, reattempts, adSettings))

struct RewardCalendarWeek {
    int week = 0;
    int day = 0;  ///< 1 to 7
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarWeek, (), (week, day, reward))

struct RewardCalendarMonth {
    int month = 0;
    int day = 0;  ///< 1 to 27
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarMonth, (), (month, day, reward))

struct RewardCalendarGameContent : BaseGameContentFeature {
    std::vector<RewardCalendarWeek> weekly;
    std::vector<RewardCalendarMonth> monthly;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarGameContent, (BaseGameContentFeature), (weekly, monthly))

struct FortuneCookieReward {
    std::string name;
    float chance = 0;
    std::string rarity;  ///< "special" for the best
    ItemGameContent item;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieReward, (), (name, chance, rarity, item))

struct FortuneCookieTierRange {
    float from = 0, to = 0;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieTierRange, (), (from, to))

struct FortuneCookieTier {
    FortuneCookieTierRange range;
    int continuePrice = 0;
    float secondBadLuckChance = 0;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieTier, (), (range, continuePrice, secondBadLuckChance))

/// The first rules of the cookies. Of them only the time of the next update still counts.
struct FortuneCookieGameContent : BaseGameContentFeature {
    int playPrice = 0, freeCookieCooldownHours = 0, rounds = 0;
    std::vector<int> goldenRounds;
    std::vector<FortuneCookieReward> rewards;
    std::vector<FortuneCookieTier> tiers;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieGameContent, (BaseGameContentFeature),
                      (playPrice, freeCookieCooldownHours, rounds, goldenRounds, rewards, tiers))

struct FortuneCookieAdPlacements {
    int maxPlaysPerCycle = 0, maxContinuesPerRound = 0;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieAdPlacements, (), (maxPlaysPerCycle, maxContinuesPerRound))

struct FortuneCookieRound {
    bool isGoldenRound = false, forceBlackCat = false;
    float blackCatChance = 0;
    int continuePrice = 0;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieRound, (), (isGoldenRound, forceBlackCat, blackCatChance, continuePrice))

struct FortuneCookieRewardsPool {
    int from = 0, to = 0;  ///< rounds, both included
    std::vector<FortuneCookieReward> items;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieRewardsPool, (), (from, to, items))

struct FortuneCookieGameContentV2 : BaseGameContentFeature {
    int playPrice = 0, freeCookieCooldownHours = 24;
    FortuneCookieAdPlacements adSettings;
    std::vector<FortuneCookieRound> levels;
    std::vector<FortuneCookieRewardsPool> listOfRewards;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieGameContentV2, (BaseGameContentFeature),
                      (playPrice, freeCookieCooldownHours, adSettings, levels, listOfRewards))

struct TilesOfFortuneGameContent : BaseGameContentFeature {
    int cooldownInMin = 0;
    ItemGameContent smallPrize, mediumPrize, bigPrize;
};
BOOST_DESCRIBE_STRUCT(TilesOfFortuneGameContent, (BaseGameContentFeature),
                      (cooldownInMin, smallPrize, mediumPrize, bigPrize))

struct ZenZoneGameContent : BaseGameContentFeature {
    std::vector<ItemGameContent> reward, shareReward, announceReward;
};
BOOST_DESCRIBE_STRUCT(ZenZoneGameContent, (BaseGameContentFeature), (reward, shareReward, announceReward))

struct SurpriseSurpriseReward {
    float weight = 0;
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(SurpriseSurpriseReward, (), (weight, reward))

struct SurpriseSurpriseTierData {
    int minLevel = 0;
    std::vector<SurpriseSurpriseReward> rewardPool;
};
BOOST_DESCRIBE_STRUCT(SurpriseSurpriseTierData, (), (minLevel, rewardPool))

struct SurpriseAdSettings {
    int maxDoubleRewardsPerCycle = 0;
};
BOOST_DESCRIBE_STRUCT(SurpriseAdSettings, (), (maxDoubleRewardsPerCycle))

/// What gift tiles hold.
struct SurpriseSurprisGameContent {
    std::vector<SurpriseSurpriseTierData> tiers;
    SurpriseAdSettings adSettings;
};
BOOST_DESCRIBE_STRUCT(SurpriseSurprisGameContent, (), (tiers, adSettings))

}  // namespace vantrel
