#include "game/goods/ads/ads_feature.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/records/json.h"
#include "framework/ads/ads_service.h"
#include "framework/core/debugger.h"
#include "framework/overlays/components.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/ads/daily_limit.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/debug/debug_features.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

using namespace std::chrono;

/// Its advertisements are over at once.
struct QuickNetwork : IAdNetwork {
    void Start(const std::string&, bool, std::function<void()> onStarted) override { onStarted(); }
    void Load(AdType, Done onLoaded) override { Report(onLoaded); }
    void Show(AdType type, OnClosed onClosed) override {
        (type == AdType::Rewarded ? rewarded : interstitials)++;
        onClosed(AdEnd::Watched, "");
    }
    void ShowBanner(bool isShown) override { hasBanner = isShown; }
    int rewarded = 0, interstitials = 0;
    bool hasBanner = false;
};

struct PlayedLevel : BaseFeature, ILevelForAds {
    vantrel::LevelForAds LevelForAds() const override { return level; }
    vantrel::LevelForAds level{.IsPlain = true, .LastBeginnersLevel = 7};
};

struct AdsFeatureTest : testing::Test {
    AdsFeatureTest() {
        core.clock.SetUtc(sys_days(2024y / January / 1) + hours(12));
        DateTimeUtils::Init(core.hub, "127.0.0.1", 9, {});
        Wait(10);
        core.assets.data["config/FeatureConfigs/AdsFeatureConfig"] = R"({"AllowRemoveAds": true})";
        network = &core.services.Inject<IAdNetwork>(std::make_shared<QuickNetwork>());
        core.services.Inject<AdsService>(std::make_shared<AdsService>());
        core.services.Inject<MarketingAnalyticsService>(std::make_shared<MarketingAnalyticsService>());
        auto& features = core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        user = &features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        auto& content = features.Inject<GameContentFeature>(std::make_shared<GameContentFeature>());
        features.Inject<DebugSkipAnimationFeature>(
            std::make_shared<DebugSkipAnimationFeature>(core.preferences));
        played = &features.Inject<PlayedLevel>(std::make_shared<PlayedLevel>()).level;
        ads = &features.Inject<AdsFeature>(std::make_shared<AdsFeature>());
        features.InitFeatures();
        core.preferences.SetText("Vantrel_UserSate", ToJson(UserStateData{.currentLevel = 20}));
        user->LoadUserData({});
        rules = &content.GameContent(&AdsSettings::interstitialAds).data.emplace();
        rules->active = true;
        rules->unlockLevel = 15;
        rules->placements.postGames.regularLevel = true;
        core.services.Resolve<AdsService>()->InitializeSDK("7", false);
    }
    ~AdsFeatureTest() override { core.services.DisposeAllServices(); }

    void Wait(int seconds) {
        for (int i = 0; i < seconds; ++i) core.Step(1);
    }
    /// Whether an advertisement is shown. The callback comes in any case.
    bool Shows(InterstitialPlacement placement = InterstitialPlacement::PostGame) {
        const int before = network->interstitials;
        int goneOn = 0;
        ads->ShowInterstitial(placement, [&goneOn] { ++goneOn; });
        Wait(2);
        EXPECT_EQ(goneOn, 1);
        return network->interstitials > before;
    }

    ScreenServices core{{{"PopupUiBlocker", R"({"Canvas": {}, "CanvasGroup": {}, "Button": {},
                                                "UiBlockerView": {"_closeButton": ".", "_canvasGroup": "."}})"}},
                        {AddOverlayComponents}};
    QuickNetwork* network = nullptr;
    UserStateFeature* user = nullptr;
    AdsFeature* ads = nullptr;
    LevelForAds* played = nullptr;
    InterstitialAdsData* rules = nullptr;
};

TEST_F(AdsFeatureTest, ComesByItselfOnlyWhereAndWhenTheRulesAllow) {
    EXPECT_TRUE(Shows());
    EXPECT_EQ(user->Part<AdsRecord>().interstitials.lastShowDate, 1) << "the day of the month";
    EXPECT_FALSE(Shows(InterstitialPlacement::RewardCalendar));
    user->UserStateData()->currentLevel = 14;
    EXPECT_FALSE(Shows());
    rules->unlockLevel = 0;
    EXPECT_TRUE(Shows());
    user->UserStateData()->currentLevel = 7;
    EXPECT_FALSE(Shows()) << "beginners are left alone";
    rules->limitations.allowDuringFtue = true;
    EXPECT_TRUE(Shows());
    rules->active = false;
    EXPECT_FALSE(Shows());
}

TEST_F(AdsFeatureTest, FitsAroundPlainLevelsAsTheirHardnessAllows) {
    for (const auto placement : {InterstitialPlacement::PreGame, InterstitialPlacement::PostGame}) {
        rules->placements.preGames.regularLevel = true;
        *played = {.IsPlain = true};
        EXPECT_TRUE(Shows(placement));
        played->IsHard = true;
        EXPECT_FALSE(Shows(placement));
        *played = {.IsPlain = false};
        EXPECT_FALSE(Shows(placement));
    }
    *played = {.IsPlain = true, .LastBeginnersLevel = 20};
    EXPECT_FALSE(Shows()) << "where the server says that beginners end";
}

TEST_F(AdsFeatureTest, ComesOnceWithTheGameAndWaitsForTheFirstChance) {
    rules->placements.applicationStart = true;
    user->UserStateData()->currentLevel = 7;
    EXPECT_FALSE(Shows(InterstitialPlacement::AppOpen));
    user->UserStateData()->currentLevel = 20;
    EXPECT_TRUE(Shows(InterstitialPlacement::AppOpen));
    EXPECT_FALSE(Shows(InterstitialPlacement::AppOpen));
}

TEST_F(AdsFeatureTest, WhoeverWaitsForOneIsLedNowhereElseMeanwhile) {
    rules->placements.preGames.dailyChallengeFreePlay = true;
    const struct {
        InterstitialPlacement placement;
        std::function<void()> goOn;
        bool isCovered;
    } cases[] = {{InterstitialPlacement::DailyChallenge, [] {}, true},
                 {InterstitialPlacement::DailyChallenge, {}, false},
                 {InterstitialPlacement::PostGame, [] {}, false}};  // its "Continue" takes a tap at once
    for (const auto& [placement, goOn, isCovered] : cases) {
        ads->ShowInterstitial(placement, goOn);
        EXPECT_EQ(core.scene.Find("Interstitial Blocker") != nullptr, isCovered);
        Wait(2);
        EXPECT_FALSE(core.scene.Find("Interstitial Blocker"));
    }
    EXPECT_EQ(network->interstitials, 3);
}

TEST_F(AdsFeatureTest, ShowsBannersToWhoeverIsNoBeginner) {
    user->UserStateData()->currentLevel = 19;
    ads->ShowBanner();
    EXPECT_FALSE(network->hasBanner);
    user->UserStateData()->currentLevel = 20;
    ads->AddNoAdsTimeMinutes(60);
    ads->ShowBanner();
    EXPECT_TRUE(network->hasBanner);
    ads->HideBanner();
    EXPECT_FALSE(network->hasBanner);
    user->Part<AdsRecord>().isRemovedAds = true;
    ads->ShowBanner();
    EXPECT_FALSE(network->hasBanner);
}

TEST_F(AdsFeatureTest, LeavesTimeBetweenTwoAndCountsThemByDay) {
    rules->limitations = {.cooldownInMin = 3, .maxPerDay = 2};
    for (const bool isShown : {true, true, true, false}) {
        EXPECT_EQ(Shows(), isShown);
        EXPECT_FALSE(Shows());
        Wait(180);
    }
    Wait(24 * 3600);
    EXPECT_TRUE(Shows());

    Wait(180);
    ads->ShowAd("here", {});
    EXPECT_EQ(network->rewarded, 1);
    Wait(185);
    EXPECT_FALSE(Shows()) << "too soon after one that was asked for";
    Wait(10);
    EXPECT_TRUE(Shows());

    rules->limitations = {.cooldownInMin = std::numeric_limits<int>::max()};
    EXPECT_FALSE(Shows()) << "one is enough";
}

TEST_F(AdsFeatureTest, TheLogTellsWhyNoneHasCome) {
    rules->limitations.cooldownInMin = 3;
    std::string log;
    const Subscription lines =
        Debugger::OnLogReceived.Add([&](std::string_view line, std::string_view) { (log += line) += "\n"; });
    Shows(InterstitialPlacement::RewardCalendar);
    Shows();
    Wait(58);
    Shows();
    rules->active = false;
    Shows();
    EXPECT_EQ(log,
              "Interstitial Check for placement: RewardCalendar   canShowAd: False\n"
              "Interstitial Check for placement: PostGame   canShowAd: True\n"
              "Interstitial is on cooldown. Time left: 120 seconds\n");
}

TEST_F(AdsFeatureTest, TimesWithoutAdvertisementsAddUp) {
    int updates = 0;
    const Subscription updated = ads->OnNoAdsTimeUpdated.Add([&updates] { ++updates; });
    ads->AddNoAdsTimeMinutes(30);
    ads->AddNoAdsTimeMinutes(60);
    EXPECT_EQ(ads->RemoveAdsEndTime(), 90 * 60);
    EXPECT_FALSE(Shows());
    Wait(2 * 3600);
    EXPECT_TRUE(Shows());
    ads->AddNoAdsTimeMinutes(60);
    EXPECT_EQ(ads->RemoveAdsEndTime(), 60 * 60);
    ads->ResetRemoveAds();
    EXPECT_LE(ads->RemoveAdsEndTime(), 0);
    EXPECT_EQ(updates, 4);
}

TEST_F(AdsFeatureTest, SellsTimeWithoutAdvertisementsOnlyIfThereAreAny) {
    EXPECT_TRUE(ads->SellsPeace());
    rules->active = false;
    EXPECT_FALSE(ads->SellsPeace());
}

TEST_F(AdsFeatureTest, DailyLimitsBeginAnewWithTheDay) {
    int64_t countedDay = 0;
    int used = 5;
    EXPECT_TRUE(IsLeftToday(countedDay, used, 2));
    used += 2;
    EXPECT_FALSE(IsLeftToday(countedDay, used, 2));
    EXPECT_TRUE(IsLeftToday(countedDay, used, 0));
    Wait(11 * 3600);
    EXPECT_FALSE(IsLeftToday(countedDay, used, 2));
    Wait(3600);
    EXPECT_TRUE(IsLeftToday(countedDay, used, 2));
    EXPECT_EQ(used, 0);
}

TEST(AdPlacementTest, ChosenLevelsReplaceTheSwitches) {
    InterstitialLevelPlacements placements;
    placements.regularLevel = true;
    EXPECT_TRUE(placements.CanPlayAd(11, false));
    EXPECT_FALSE(placements.CanPlayAd(11, true));

    placements.specificLevels = {{10, -1, 3}, {5, 5, 0}, {200, 210, -1}};
    for (const int level : {5, 10, 13, 1000, 200, 201, 209})
        EXPECT_TRUE(placements.CanPlayAd(level, false)) << level;
    for (const int level : {4, 6, 9, 11, 212}) EXPECT_FALSE(placements.CanPlayAd(level, false)) << level;
}

}  // namespace
}  // namespace vantrel
