#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/records/open_record.h"
#include "engine/records/serializable_dictionary.h"
#include "game/ground/items/items.h"

namespace vantrel {

// The parts of the saved record, each named after the feature that keeps it. Times are milliseconds since
// 1970 unless they say otherwise.

struct MetaQuestState {
    int questId = 0, collectedTiles = 0, availableWaterTiles = 0;
    int64_t startTime = 0;  ///< 100 ns since the year 1
    int64_t lastDoubleRewardTime = 0;
    int doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(MetaQuestState, (),
                      (questId, collectedTiles, availableWaterTiles, startTime, lastDoubleRewardTime,
                       doubleRewardsUsed))

struct YinYangEventState {
    int milestoneIndex = 0, collectedSymbols = 0, availableSymbols = 0, lastCollectedSymbols = 0;
    int64_t endTime = 0;
    Items availableReward;
    int doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(YinYangEventState, (),
                      (milestoneIndex, collectedSymbols, availableSymbols, lastCollectedSymbols, endTime,
                       availableReward, doubleRewardsUsed))

struct PuzzleEventStateNew {
    std::string _currentPuzzleName;
    std::vector<std::string> eventPuzzleNames, completedPuzzleNames;
    std::string lastCompletedCommonPuzzleName;
    int64_t endTime = 0;
    int doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(PuzzleEventStateNew, (),
                      (_currentPuzzleName, eventPuzzleNames, completedPuzzleNames,
                       lastCompletedCommonPuzzleName, endTime, doubleRewardsUsed))

struct WinStreakEventState {
    int lastClaimedMilestoneId = 0, wins = 0;
    bool isReset = false;
    int64_t endTime = 0;
    bool completed = false;
    int doubleRewardsUsed = 0;
    bool openAnimationShowed = false;
};
BOOST_DESCRIBE_STRUCT(WinStreakEventState, (),
                      (lastClaimedMilestoneId, wins, isReset, endTime, completed, doubleRewardsUsed,
                       openAnimationShowed))

struct UserScene {
    int sceneId = 0;
    std::vector<int> achievedItems;
};
BOOST_DESCRIBE_STRUCT(UserScene, (), (sceneId, achievedItems))

struct FTUEData {
    std::vector<ItemType> unlockedPowerUps;
    std::vector<int> specialTileTooltips, unlockMechanicsPopup;  ///< kinds of special tiles
    bool sceneUpdated = false, metaQuest = false, dailyChallenge = false, tapIntoItChallenge = false;
    bool zenBoostActivated = false, sceneCollection = false;
};
BOOST_DESCRIBE_STRUCT(FTUEData, (),
                      (unlockedPowerUps, specialTileTooltips, unlockMechanicsPopup, sceneUpdated, metaQuest,
                       dailyChallenge, tapIntoItChallenge, zenBoostActivated, sceneCollection))

struct DynamicDifficultyData {
    std::vector<float> levelScores;
    int64_t lastPurchaseTime = 0, lastLoginTime = 0;  ///< the login before the last one
};
BOOST_DESCRIBE_STRUCT(DynamicDifficultyData, (), (levelScores, lastPurchaseTime, lastLoginTime))

struct FreebiesData {
    int64_t claimTime = 0;
    std::vector<int> claimedPackIds;
};
BOOST_DESCRIBE_STRUCT(FreebiesData, (), (claimTime, claimedPackIds))

struct DailyChallengeLevelData {
    int freeTriesUsed = 0, watchAdUsed = 0;
    bool completed = false;
    int achievedSubLevel = -1;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeLevelData, (), (freeTriesUsed, watchAdUsed, completed, achievedSubLevel))

/// A bool that can stand in a list of the record.
struct Flag {
    bool isSet = false;
};
template <>
struct CustomType<Flag> {
    static const TypeInfo& Get() { return TypeOf<bool>(); }
};

struct DailyChallengeMilestoneData {
    std::vector<Flag> completeMilestones = std::vector<Flag>(4);
};
BOOST_DESCRIBE_STRUCT(DailyChallengeMilestoneData, (), (completeMilestones))

struct DailyChallengeData {
    bool isNewbieCompleted = false;
    int newbieLevelIndex = 0;
    SerializableDictionary<std::string, DailyChallengeLevelData> dailyChallengeLevelDictionary;
    SerializableDictionary<std::string, DailyChallengeMilestoneData> dailyChallengeMilestoneDatas;
    int64_t lastDoubleRewardTime = 0;  ///< 100 ns since 1601, as the next one
    int doubleRewardsUsed = 0;
    int64_t lastPlayWatchAdTime = 0;
    int playWatchAdUsed = 0;
};
BOOST_DESCRIBE_STRUCT(DailyChallengeData, (),
                      (isNewbieCompleted, newbieLevelIndex, dailyChallengeLevelDictionary,
                       dailyChallengeMilestoneDatas, lastDoubleRewardTime, doubleRewardsUsed,
                       lastPlayWatchAdTime, playWatchAdUsed))

struct WeeklyCalendarData {
    int64_t retentionLossTime = 0;
    int day = 0, monthDay = 0, currentWeekIndex = 0, currentMonthIndex = 0;
};
BOOST_DESCRIBE_STRUCT(WeeklyCalendarData, (),
                      (retentionLossTime, day, monthDay, currentWeekIndex, currentMonthIndex))

struct FortuneCookieData {
    int64_t nextFreeTime = 0, featureExpiresAt = 0;
    bool firstTimeInfoSeen = false;
    int roundAdsUsed = 0, cycleAdsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieData, (),
                      (nextFreeTime, featureExpiresAt, firstTimeInfoSeen, roundAdsUsed, cycleAdsUsed))

struct ZenZoneData {
    int64_t expiresAt = 0;
    int currentLevelIndex = 0;
    bool playedInCurrentEvent = false, completed = false, announced = false, shareShown = false,
         shared = false;
};
BOOST_DESCRIBE_STRUCT(ZenZoneData, (),
                      (expiresAt, currentLevelIndex, playedInCurrentEvent, completed, announced, shareShown,
                       shared))

struct SaleData {
    int64_t expiresAt = 0;
    bool activated = false;
    int purchaseCount = 0;
};
BOOST_DESCRIBE_STRUCT(SaleData, (), (expiresAt, activated, purchaseCount))

struct TheCollectorData {
    int64_t endsAt = 0, featureExpiresAt = 0;
    int tierIndex = -1;
    std::string tileSpriteName;
    bool announced = false;
    int collectedAmount = 0;
    bool firstTimeInfoShown = false;
    int lastCollectAmount = 0, doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(TheCollectorData, (),
                      (endsAt, featureExpiresAt, tierIndex, tileSpriteName, announced, collectedAmount,
                       firstTimeInfoShown, lastCollectAmount, doubleRewardsUsed))

struct TilesOfFortuneData {
    int64_t expiresAt = 0, cooldownAt = 0;
    bool invited = false, announced = false, infoShown = false, inviteAcceptedFreeGame = false;
};
BOOST_DESCRIBE_STRUCT(TilesOfFortuneData, (),
                      (expiresAt, cooldownAt, invited, announced, infoShown, inviteAcceptedFreeGame))

struct InterstitialUserData {
    int lastShowDate = 0, adsShownCount = 0;
};
BOOST_DESCRIBE_STRUCT(InterstitialUserData, (), (lastShowDate, adsShownCount))

struct LikeUsData {
    bool liked = false;
    int lastShowLevel = 0;
};
BOOST_DESCRIBE_STRUCT(LikeUsData, (), (liked, lastShowLevel))

struct TapIntoItChallengeLevelState {
    bool isIncompleted = false;
    std::string levelName;
    int subLevelNumber = 0;
    std::vector<int> boardTiles, inventoryTiles;
};
BOOST_DESCRIBE_STRUCT(TapIntoItChallengeLevelState, (),
                      (isIncompleted, levelName, subLevelNumber, boardTiles, inventoryTiles))

struct SamuraiBlitzData {
    int64_t expiresAt = 0;
    bool completed = false;
    int freeTriesUsed = 0;
    int playerTime = std::numeric_limits<int>::max();  ///< which means that there is none yet
    int playWatchAdUsed = 0, playAgainWatchAdUsed = 0;
};
BOOST_DESCRIBE_STRUCT(SamuraiBlitzData, (),
                      (expiresAt, completed, freeTriesUsed, playerTime, playWatchAdUsed,
                       playAgainWatchAdUsed))

struct SurpriseSurpriseData {
    int64_t lastDoubleRewardTime = 0;  ///< 100 ns since 1601
    int doubleRewardsUsed = 0;
};
BOOST_DESCRIBE_STRUCT(SurpriseSurpriseData, (), (lastDoubleRewardTime, doubleRewardsUsed))

struct WeeklyLeaderboardShowInfoPopupData {
    int64_t expiresAt = 0;
    bool shown = false;
};
BOOST_DESCRIBE_STRUCT(WeeklyLeaderboardShowInfoPopupData, (), (expiresAt, shown))

struct InboxArgs {
    std::vector<ItemGameContent> items;
    std::string productId;
    int level = 0;
};
BOOST_DESCRIBE_STRUCT(InboxArgs, (), (items, productId, level))

struct InboxMessageData {
    std::string id, type;
    std::optional<double> readAt;
    std::string title, description;
    InboxArgs args;
    Items ManualItems;
};
BOOST_DESCRIBE_STRUCT(InboxMessageData, (), (id, type, readAt, title, description, args, ManualItems))

/// A reward that was earned but not yet handed over. It waits here so that no crash can lose it or pay it
/// twice.
struct PendingGrant {
    std::string id;  ///< what earned it: "completed_level_reward"
    Items items;
};
BOOST_DESCRIBE_STRUCT(PendingGrant, (), (id, items))

/// Everything that the game knows of its player: what all features share, and beside it the part of each.
struct UserStateData : OpenRecord<UserStateData> {
    int currentLevel = 0;  ///< the next one to play, not the last one won
    std::string userName, avatarName, profileFrame, userEmail;
    MetaQuestState quest;
    YinYangEventState yinYangEvent;
    PuzzleEventStateNew puzzleEventData;
    WinStreakEventState winStreakEvent, dragonStreakEvent;
    std::vector<UserScene> scenes;  ///< the last one is the current scene
    UserCurrencyData currencyData;
    FTUEData ftueData;
    DynamicDifficultyData dynamicDifficultyData;
    bool premiumActivated = false;
    int64_t dailyPackClaimTime = 0;
    FreebiesData freebiesData;
    DailyChallengeData dailyChallengeData;
    int64_t infiniteLivesExpireTime = 0;
    WeeklyCalendarData weeklyCalendarData;
    FortuneCookieData fortuneCookieData;
    ZenZoneData zenZoneData;
    SaleData firstTimeSaleData;
    TheCollectorData theCollectorData;
    SaleData blossomData, lunarSaleData;
    TilesOfFortuneData tilesOfFortuneData;
    InterstitialUserData interstitials;
    int64_t infiniteLivesPopupRetentionLossTime = 0;
    std::vector<std::string> notFirstTimePurchasePackIds;
    int64_t lastLoginTime = 0;
    int nextRateUsShowAtLevel = 0, lastGiftClaimLevel = 0, nextRewardMultiplierIndex = 0;
    bool isRemovedAds = false;
    int64_t noAdsEndTime = 0;
    int64_t lastRefillLivesTime = 0;  ///< 100 ns since 1601
    int refillLivesUsed = 0;
    LikeUsData likeUsData;
    SerializableDictionary<std::string, DailyChallengeLevelData> dailyChallengeLevelDictionary;
    TapIntoItChallengeLevelState tapIntoItChallengeLevelState;
    SamuraiBlitzData samuraiBlitzData;
    SurpriseSurpriseData surpriseSurpriseData;
    WeeklyLeaderboardShowInfoPopupData weeklyLeaderboardShowInfoPopupData;
    std::vector<InboxMessageData> purchaseConfirmationMessages;
    std::string claimedContest;                ///< whose prize is paid already
    std::vector<std::string> claimedMessages;  ///< letters that are done but that the server may still send

    std::vector<PendingGrant> pendingGrants;
    bool isInitialInventoryPending = false;  ///< the server's starting balances have not been taken over yet
};
BOOST_DESCRIBE_STRUCT(UserStateData, (),
                      (currentLevel, userName, avatarName, profileFrame, userEmail, quest, yinYangEvent,
                       puzzleEventData, winStreakEvent, dragonStreakEvent, scenes, currencyData, ftueData,
                       dynamicDifficultyData, premiumActivated, dailyPackClaimTime, freebiesData,
                       dailyChallengeData, infiniteLivesExpireTime, weeklyCalendarData, fortuneCookieData,
                       zenZoneData, firstTimeSaleData, theCollectorData, blossomData, lunarSaleData,
                       tilesOfFortuneData, interstitials, infiniteLivesPopupRetentionLossTime,
                       notFirstTimePurchasePackIds, lastLoginTime, nextRateUsShowAtLevel, lastGiftClaimLevel,
                       nextRewardMultiplierIndex, isRemovedAds, noAdsEndTime, lastRefillLivesTime,
                       refillLivesUsed, likeUsData, dailyChallengeLevelDictionary,
                       tapIntoItChallengeLevelState, samuraiBlitzData, surpriseSurpriseData,
                       weeklyLeaderboardShowInfoPopupData, purchaseConfirmationMessages, claimedContest,
                       claimedMessages, pendingGrants, isInitialInventoryPending))
extern template const RecordInfo& RecordOf<UserStateData>();

}  // namespace vantrel
