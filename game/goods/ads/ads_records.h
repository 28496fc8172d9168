#pragma once

#include <vector>

#include "game/player/content/feature_data.h"

namespace vantrel {

struct InterstitialUserData {
    int lastShowDate = 0, adsShownCount = 0;
};
BOOST_DESCRIBE_STRUCT(InterstitialUserData, (), (lastShowDate, adsShownCount))

struct InterstitialLimitations {
    int cooldownInMin = 0, maxPerDay = 0;
    bool allowDuringFtue = false, allowInterstitialAfterRewarded = false,
         allowConsecutiveInterstitials = false;
};
BOOST_DESCRIBE_STRUCT(InterstitialLimitations, (),
                      (cooldownInMin, maxPerDay, allowDuringFtue, allowInterstitialAfterRewarded,
                       allowConsecutiveInterstitials))

struct SpecificLevels {
    int from = 0;
    int to = 0;         ///< -1 for no end
    int frequency = 0;  ///< every so many levels, counted from the first

    static constexpr FieldNote fieldNotes[] = {{"to", AnyNumber}, {"frequency", AnyNumber}};

    bool CanPlayAd(int level) const;
};
BOOST_DESCRIBE_STRUCT(SpecificLevels, (), (from, to, frequency))

struct InterstitialLevelPlacements {
    bool regularLevel = false, hardLevel = false;
    std::vector<SpecificLevels> specificLevels;  ///< replace the two switches when there are any

    bool CanPlayAd(int level, bool isHardLevel) const;
};
BOOST_DESCRIBE_STRUCT(InterstitialLevelPlacements, (), (regularLevel, hardLevel, specificLevels))

struct InterstitialPreGames : InterstitialLevelPlacements {
    bool dailyChallengeFreePlay = false, fortuneCookiesFreePlay = false, samuraiBlitzFreePlay = false,
         tilesOfFortune = false;
};
BOOST_DESCRIBE_STRUCT(InterstitialPreGames, (InterstitialLevelPlacements),
                      (dailyChallengeFreePlay, fortuneCookiesFreePlay, samuraiBlitzFreePlay, tilesOfFortune))

struct InterstitialPostRewards {
    bool gardenCompletion = false, dailyChallenge = false, fortuneCookies = false, samuraiBlitz = false,
         tilesOfFortune = false, dragonStreak = false, winStreak = false, fragmentsOfClarity = false,
         rewardCalender = false, theCollector = false, waterTileQuest = false, weeklyLeaderboard = false,
         yinYangDash = false;
};
BOOST_DESCRIBE_STRUCT(InterstitialPostRewards, (),
                      (gardenCompletion, dailyChallenge, fortuneCookies, samuraiBlitz, tilesOfFortune,
                       dragonStreak, winStreak, fragmentsOfClarity, rewardCalender, theCollector,
                       waterTileQuest, weeklyLeaderboard, yinYangDash))

struct InterstitialPlacements {
    bool applicationStart = false;
    InterstitialPreGames preGames;
    InterstitialLevelPlacements postGames;
    InterstitialPostRewards postRewards;
};
BOOST_DESCRIBE_STRUCT(InterstitialPlacements, (), (applicationStart, preGames, postGames, postRewards))

/// When advertisements come by themselves.
struct InterstitialAdsData : BaseGameContentFeature {
    InterstitialLimitations limitations;
    InterstitialPlacements placements;

    static constexpr FieldNote fieldNotes[] = {{"limitations", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(InterstitialAdsData, (BaseGameContentFeature), (limitations, placements))

struct AdFlagsCommon {
    bool continueStreak = false, doubleRewards = false;
};
BOOST_DESCRIBE_STRUCT(AdFlagsCommon, (), (continueStreak, doubleRewards))

struct AdFlagsFortuneCookiesV2 {
    bool playAgain = false, continueRound = false;
};
BOOST_DESCRIBE_STRUCT(AdFlagsFortuneCookiesV2, (), (playAgain, continueRound))

struct AdFlagsGameplayPricing {
    bool continueLevel = false, refillLives = false;
};
BOOST_DESCRIBE_STRUCT(AdFlagsGameplayPricing, (), (continueLevel, refillLives))

struct AdFlagsSamuraiBlitz {
    bool play = false, playAgainFromLeaderboardScreen = false, playAgainFromGameLostScreen = false;
};
BOOST_DESCRIBE_STRUCT(AdFlagsSamuraiBlitz, (),
                      (play, playAgainFromLeaderboardScreen, playAgainFromGameLostScreen))

struct AdFlagsDailyChallenge {
    bool playFromCalenderScreen = false, playAgainFromGameLostScreen = false, doubleRewards = false;
};
BOOST_DESCRIBE_STRUCT(AdFlagsDailyChallenge, (),
                      (playFromCalenderScreen, playAgainFromGameLostScreen, doubleRewards))

/// The server's switches for what features may offer for watching an advertisement.
struct AdPlacementsData : BaseGameContentFeature {
    AdFlagsFortuneCookiesV2 fortuneCookiesV2;
    AdFlagsGameplayPricing gameplayPricing;
    AdFlagsCommon winStreak, dragonStreak;
    AdFlagsSamuraiBlitz samuraiBlitz;
    AdFlagsCommon fragmentsOfClarity, yinYangDash, theCollector, surpriseSurprise, waterTileQuest;
    AdFlagsDailyChallenge dailyChallenge;
};
BOOST_DESCRIBE_STRUCT(AdPlacementsData, (BaseGameContentFeature),
                      (fortuneCookiesV2, gameplayPricing, winStreak, dragonStreak, samuraiBlitz,
                       fragmentsOfClarity, yinYangDash, theCollector, surpriseSurprise, waterTileQuest,
                       dailyChallenge))

/// The advertisements' part of the player's record.
struct AdsRecord {
    InterstitialUserData interstitials;
    int64_t noAdsEndTime = 0;
    bool isRemovedAds = false;  ///< no banners, for good
};
BOOST_DESCRIBE_STRUCT(AdsRecord, (), (interstitials, noAdsEndTime, isRemovedAds))

/// The advertisements' part of the server's settings.
struct AdsSettings {
    FeatureData<InterstitialAdsData> interstitialAds;
    FeatureData<AdPlacementsData> adPlacementFlags;
};
BOOST_DESCRIBE_STRUCT(AdsSettings, (), (interstitialAds, adPlacementFlags))

}  // namespace vantrel
