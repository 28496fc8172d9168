#include "game/pastimes/daily/daily_challenge_feature.h"

#include "framework/ads/ads_service.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/popups/popup_controller.h"
#include "framework/states/fsm.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/goods/premium/premium_feature.h"
#include "game/ground/debug/debug_features.h"
#include "game/level/play/gameplay_feature.h"
#include "game/pastimes/daily/daily_challenge_mode.h"
#include "game/people/profile/avatar_fixture.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {
namespace {

/// For whom a day's first try is free, and each further one costs 150 coins.
class DailyChallengeFeatureTest : public PlayerTest {
protected:
    DailyChallengeFeatureTest() {
        flags = &core.services.Inject<ABTestingService>(std::make_shared<ABTestingService>(core.preferences));
        core.services.Inject<ClientFSM>(std::make_shared<ClientFSM>());
        Add<AdsFeature>();
        core.services.Inject<AdsService>(std::make_shared<AdsService>()).SetActive(false);
        features->Inject<DebugSkipAnimationFeature>(
            std::make_shared<DebugSkipAnimationFeature>(core.preferences));
        premium = &Add<PremiumFeature>();
        Add<GameplayFeature>();
        features->Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(core.preferences));
        daily = &features->Inject<DailyChallengeFeature>(
            std::make_shared<DailyChallengeFeature>(core.preferences));
        mode = &Add<DailyChallengeMode>();
        core.assets.data["config/FeatureConfigs/DailyChallengeConfig"] =
            R"({"_isCalendarEnabled": true, "_calendarReward": {"_coins": [{"_amount": 250}]}})";
        LoadPlayer();
        DailyChallengeGameContent settings;
        settings.active = true;
        settings.unlockLevel = 12;
        settings.reattempts = {{.free = true, .ad = false, .item = CoinReward(150)}};
        content->GameContent(&DailyChallengeSettings::dailyChallenge) = {settings, {}};
        daily->CheckEventSchedule();
    }
    void Play(const DailyTry& offered) {
        ASSERT_TRUE(daily->PlayDailyChallenge(offered));
        mode->OnStarted();
        heldPrice->UseUp();  // with the first touch
    }

    ABTestingService* flags = nullptr;
    PremiumFeature* premium = nullptr;
    DailyChallengeFeature* daily = nullptr;
    DailyChallengeMode* mode = nullptr;
};

TEST_F(DailyChallengeFeatureTest, TakesWhatTheButtonSaid) {
    const DailyTry offered = daily->NextTry();
    ASSERT_TRUE(offered.IsFree());
    daily->SetChallengeDate(std::chrono::year(2025) / std::chrono::March /
                            5);  // as if it were yesterday by now
    ASSERT_EQ(daily->NextTry().Price(), 150);
    Play(offered);
    EXPECT_EQ(Stored().currencyData.coins, 1000);
    ASSERT_TRUE(daily->PlayDailyChallenge(daily->NextTry()));
    mode->OnStarted();
    EXPECT_EQ(Stored().currencyData.coins, 850);
    user->LoadUserData({});
    core.Step(1);
    EXPECT_EQ(Stored().currencyData.coins, 1000) << "the game has ended before anything was touched";
    EXPECT_EQ(core.preferences.GetInt("PlayDcCounter"), 2);
}

TEST_F(DailyChallengeFeatureTest, AnAdvertisementPaysForTheNextTryIfItsOwnNeverBegins) {
    Play(daily->NextTry());
    daily->PlayDailyChallengeAfterAd(daily->NextTry(), [] {});
    core.Step(1);
    mode->OnStarted();
    user->LoadUserData({});  // the game has ended before the first touch
    core.Step(1);
    for (const int coins : {1000, 850}) {
        Play(daily->NextTry());
        EXPECT_EQ(Stored().currencyData.coins, coins);
    }
}

TEST_F(DailyChallengeFeatureTest, TakesNothingForATryThatCannotCountAnyMore) {
    bool& isOpen = content->GameContent(&DailyChallengeSettings::dailyChallenge).data->active;
    const auto playWhileItCloses = [&] {
        mode->OnStarted();
        isOpen = false;
        heldPrice->UseUp();
        isOpen = true;
    };
    playWhileItCloses();
    EXPECT_TRUE(daily->NextTry().IsFree());
    Play(daily->NextTry());
    playWhileItCloses();
    EXPECT_EQ(Stored().currencyData.coins, 1000);
}

TEST_F(DailyChallengeFeatureTest, AdvertisementsDoubleALimitedNumberOfRewardsADay) {
    content->GameContent(&DailyChallengeSettings::dailyChallenge).data->adSettings.maxDoubleRewardsPerDay = 1;
    auto& offers = content->GameContent(&AdsSettings::adPlacementFlags).data.emplace();
    offers.active = offers.dailyChallenge.doubleRewards = true;
    EXPECT_TRUE(daily->IsDoubleRewardAvailable());
    daily->DoubleReward({}, [] {});
    EXPECT_FALSE(daily->IsDoubleRewardAvailable());
}

TEST_F(DailyChallengeFeatureTest, TheChestOfAFullWeekWaitsUntilItIsOpened) {
    DailyChallengeData& days = user->Part<DailyChallengeRecord>().dailyChallengeData;
    for (const DailyChallenge::Day day : DailyChallenge::WeekOf(daily->GetUtcToday()))
        days.dailyChallengeLevelDictionary[DailyChallenge::GetLevelNameForDate(day)].completed =
            day != daily->GetUtcToday();
    Play(daily->NextTry());
    static_cast<void>(mode->OnWon());
    EXPECT_EQ(Stored().currencyData.coins, 1000);
    user->LoadUserData({});  // the game has ended before the player came home
    EXPECT_EQ(TotalOf(daily->WaitingWeekReward()._coins), 250);
    content->GameContent(&DailyChallengeSettings::dailyChallenge).data->active = false;
    std::string shown;
    auto* popups = core.services.Find<PopupService>();
    const Subscription closed =
        popups->OnPopupClosed.Add([&](PopupControllerCore& popup) { shown += popup.AssetName(); });
    daily->CheckAndShowPopup();
    popups->CloseAllPopups(PopupCloseCommand::Close);
    EXPECT_EQ(shown, "CompleteDailyChallengePopup") << "also while there are no challenges";
    content->GameContent(&DailyChallengeSettings::dailyChallenge).data->active = true;
    for (int i = 0; i < 2; ++i) daily->DepositWeekReward();
    EXPECT_EQ(Stored().currencyData.coins, 1250);
    EXPECT_FALSE(daily->WaitingWeekReward().Any());
    Play(daily->NextTry());
    static_cast<void>(mode->OnWon());
    EXPECT_FALSE(daily->WaitingWeekReward().Any()) << "each week has one chest";
}

TEST_F(DailyChallengeFeatureTest, ATryOfSundayNightCompletesItsWeek) {
    const auto today = std::chrono::sys_days(daily->GetUtcToday());
    const std::chrono::sys_days sunday = DailyChallenge::WeekOf(today).back();
    core.Step(static_cast<float>((sunday - today).count()) * 86'400);
    daily->CheckEventSchedule();
    DailyChallengeData& days = user->Part<DailyChallengeRecord>().dailyChallengeData;
    for (int i = 1; i < DailyChallenge::WeekDays; ++i)
        days.dailyChallengeLevelDictionary[DailyChallenge::GetLevelNameForDate(sunday - std::chrono::days(i))]
            .completed = true;
    const DailyTry offered = daily->NextTry();
    core.Step(86'400);  // while a film runs
    Play(offered);
    static_cast<void>(mode->OnWon());
    EXPECT_EQ(TotalOf(daily->WaitingWeekReward()._coins), 250);
}

TEST_F(DailyChallengeFeatureTest, TheMonthsAvatarAsksForAllItsDays) {
    core.assets.data["config/FeatureConfigs/ProfileConfig"] =
        R"({"_lockedAvatarRules": [{"kind": "DailyCalendarRule"}]})";
    features->Resolve<EditProfileFeature>()->LoadProfileConfig({});
    const DailyChallenge::Day today = daily->GetUtcToday();
    for (int i = 1; i <= DailyChallenge::DaysInMonth(today); ++i) {
        EXPECT_EQ(StepsToAvatar(AvatarRuleKind::DailyCalendarRule, core.preferences), 0) << i;
        daily->SetChallengeDate(today.year() / today.month() / i);
        static_cast<void>(mode->OnWon());
    }
    EXPECT_EQ(StepsToAvatar(AvatarRuleKind::DailyCalendarRule, core.preferences), 1);
}

/// A whole week at once, in a month whose seventh day brings 1000 coins.
TEST_F(DailyChallengeFeatureTest, TheMonthsGiftIsNoPartOfTheDaysReward) {
    auto& settings = *content->GameContent(&DailyChallengeSettings::dailyChallenge).data;
    settings.reward = {CoinReward(100)};
    settings.milestones = {{{CoinReward(1000)}}};
    const DailyChallenge::Day today = daily->GetUtcToday();
    DailyChallengeData& days = user->Part<DailyChallengeRecord>().dailyChallengeData;
    for (int i = 20; i <= 25; ++i)
        days.dailyChallengeLevelDictionary[DailyChallenge::GetLevelNameForDate(today.year() / today.month() /
                                                                               i)]
            .completed = true;
    daily->SetChallengeDate(today.year() / today.month() / 26);
    static_cast<void>(mode->OnWon());
    EXPECT_EQ(Stored().currencyData.coins, 1000) << "it has yet to fly to its counter";
    for (int i = 0; i < 2; ++i) daily->DepositPlayReward();
    EXPECT_EQ(Stored().currencyData.coins, 1100);
    const auto gift = daily->WaitingMilestone();
    ASSERT_TRUE(gift);
    for (int i = 0; i < 2; ++i) daily->PayMilestone(*gift);
    EXPECT_EQ(Stored().currencyData.coins, 2100);
    EXPECT_TRUE(daily->IsMilestonePaid(0));
    EXPECT_FALSE(daily->WaitingMilestone());
}

TEST_F(DailyChallengeFeatureTest, BoardsOfABeginnersLevelArePaidOnceWhateverTheDay) {
    content->GameContent(&DailyChallengeSettings::dailyChallenge).data->subLevels = {{{CoinReward(20)}}};
    const auto today = std::chrono::sys_days(daily->GetUtcToday());
    for (const auto day : {today, today - std::chrono::days(1)}) {
        daily->SetChallengeDate(day);
        mode->OnStarted();
        mode->OnStopped(1, StoppedBy::FullRack);
        daily->DepositPlayReward();
        EXPECT_EQ(mode->PassedBoards(), 1u);
    }
    EXPECT_EQ(Stored().currencyData.coins, 1020 - 150);
}

TEST_F(DailyChallengeFeatureTest, OffersNoAdForWhatIsFree) {
    auto& ads = content->GameContent(&AdsSettings::adPlacementFlags);
    ads.data.emplace().active = true;
    ads.data->dailyChallenge.playFromCalenderScreen = true;
    Play(daily->NextTry());
    EXPECT_TRUE(daily->IsPlayLevelAdAvailable());
    content->GameContent(&DailyChallengeSettings::dailyChallenge).data->reattempts.clear();
    EXPECT_FALSE(daily->IsPlayLevelAdAvailable());
}

TEST_F(DailyChallengeFeatureTest, PremiumPassBringsTheFreeTriesBack) {
    Play(daily->NextTry());
    EXPECT_FALSE(daily->NextTry().IsFree());
    EXPECT_EQ(daily->Sign().text, "");
    premium->OnPremiumPurchaseComplete();
    EXPECT_EQ(daily->NextTry().freeLeft, 2);
    EXPECT_EQ(daily->Sign().text, "Free");
}

TEST_F(DailyChallengeFeatureTest, CanBeSwitchedOffByAFlag) {
    EXPECT_TRUE(daily->IsUnlocked());
    const auto willComeAt = [&](int level) {
        user->UserStateData()->currentLevel = level;
        int levelsLeft = 0, threshold = 0;
        return daily->WillBeUnlocked(levelsLeft, threshold);
    };
    EXPECT_TRUE(willComeAt(11));
    flags->InitFlags({{"daily_challenge_disabled", true}});
    EXPECT_FALSE(willComeAt(11));
    EXPECT_FALSE(willComeAt(12) || daily->IsUnlocked());
}

TEST_F(DailyChallengeFeatureTest, TestersCanClearAndUnlockDays) {
    const auto tomorrow =
        DailyChallenge::Day(std::chrono::sys_days(daily->GetUtcToday()) + std::chrono::days(1));
    EXPECT_EQ(daily->GetDayState(tomorrow), DayViewButtonState::Inactive);
    daily->SetDebugUnlockAll();
    EXPECT_EQ(daily->GetDayState(tomorrow), DayViewButtonState::Available);
    static_cast<void>(mode->OnWon());
    EXPECT_EQ(daily->GetDayState(daily->GetUtcToday()), DayViewButtonState::Completed);
    daily->ClearProgress();
    EXPECT_EQ(daily->GetDayState(daily->GetUtcToday()), DayViewButtonState::Available);
    const auto choose = [this](const std::string& day) {
        daily->Commands().front().run(day);
        return daily->LevelName();
    };
    EXPECT_EQ(choose("5"), "DailyChallengeLevel_5");
    EXPECT_EQ(choose("FRIDAY"), "DailyChallengeLevel_Friday");
    EXPECT_EQ(choose("05/03/2024"), "DailyChallengeLevel_5_3_2024");
    for (const char* day : {"8", "32/12/2024", "31/02/2024", "05/03/2024x", "5/3/2024"})
        EXPECT_THROW(choose(day), std::domain_error) << day;
    daily->ResetDay();
    EXPECT_EQ(daily->LevelName(), DailyChallenge::GetLevelNameForDate(daily->GetUtcToday()));
}

}  // namespace
}  // namespace vantrel
