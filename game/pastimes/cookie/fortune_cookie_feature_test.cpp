#include "game/pastimes/cookie/fortune_cookie_feature.h"

#include "framework/ads/ads_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/debug/debug_features.h"

namespace vantrel {
namespace {

struct Reports : IBIAnalyticsService {
    void Emit(BIAnalyticsEvent name, EventCategory, Value::Map properties) override {
        if (name == BIAnalyticsEvent::egs_fc) baskets.push_back(Value(std::move(properties)));
    }
    void AddCurrencyProperties(CurrencyFlowType, const Items&, Value::Map&) const override {}
    std::vector<Value> baskets;
};

class FortuneCookieTest : public PlayerTest {
protected:
    FortuneCookieTest() {
        Add<AdsFeature>();
        core.services.Inject<AdsService>(std::make_shared<AdsService>()).SetActive(false);
        features->Inject<DebugSkipAnimationFeature>(
            std::make_shared<DebugSkipAnimationFeature>(core.preferences));
        cookies = &Add<FortuneCookieFeature>();
        LoadPlayer();
        FortuneCookieGameContentV2 rules;
        rules.active = true;
        rules.playPrice = 150;
        rules.levels.resize(1);
        rules.listOfRewards = {
            {.from = 1,
             .to = 1,
             .items = {{.name = "coins", .chance = 1, .rarity = "", .item = CoinReward(10)}}}};
        content->GameContent(&FortuneCookieSettings::fortuneCookiesV2) = {rules, Now() + Day};
        content->GameContent(&FortuneCookieSettings::fortuneCookies).nextUpdateAt = Now() + Day;
        cookies->CheckEventSchedule();
    }
    int64_t CoinsAfterRestart() {
        user->LoadUserData({});
        core.Step(2);
        return Stored().currencyData.coins;
    }

    FortuneCookieFeature* cookies = nullptr;
};

TEST_F(FortuneCookieTest, FirstGameIsFreeAndTheNextOnesCost) {
    EXPECT_EQ(cookies->Sign().text, "Free");
    EXPECT_EQ(cookies->Sign().secondsLeft, 0) << "the clock would cover that";
    EXPECT_TRUE(cookies->TryPlay());
    EXPECT_EQ(Stored().currencyData.coins, 1000);
    EXPECT_EQ(cookies->Sign().text, "Free") << "until its first cookie is broken";
    cookies->KeepBasket({});
    EXPECT_EQ(cookies->Sign().text, "");
    EXPECT_GT(cookies->Sign().secondsLeft, 0);
    EXPECT_TRUE(cookies->TryPlay());
    EXPECT_EQ(Stored().currencyData.coins, 850);
    EXPECT_EQ(CoinsAfterRestart(), 1000) << "no cookie was broken";
}

TEST_F(FortuneCookieTest, AGameThatOutlastsItsDayLeavesTheNextFreeOneAlone) {
    EXPECT_TRUE(cookies->TryPlay());
    core.Step(Day / 1000);
    cookies->KeepBasket({});
    EXPECT_LE(cookies->GetNextFreeTimeLeft(), 0);
}

TEST_F(FortuneCookieTest, OpenWhileThereAreRoundsWithPrizesAndTime) {
    EXPECT_TRUE(cookies->Sign().isShown);
    auto& rules = content->GameContent(&FortuneCookieSettings::fortuneCookiesV2);
    const auto rounds = std::exchange(rules.data->levels, {});
    EXPECT_FALSE(cookies->Sign().isShown);
    rules.data->levels = {rounds[0], rounds[0]};
    EXPECT_FALSE(cookies->Sign().isShown) << "the second round has only cats";
    rules.data->levels = rounds;
    EXPECT_TRUE(cookies->Sign().isShown);
    rules.nextUpdateAt = Now() - 1000;
    EXPECT_FALSE(cookies->Sign().isShown);
}

TEST_F(FortuneCookieTest, AdsToGoOnCountForOneGame) {
    content->GameContent(&FortuneCookieSettings::fortuneCookiesV2).data->adSettings.maxContinuesPerRound = 1;
    content->GameContent(&AdsSettings::adPlacementFlags).data.emplace().active = true;
    content->GameContent(&AdsSettings::adPlacementFlags).data->fortuneCookiesV2.continueRound = true;
    cookies->TryPlay();
    cookies->ContinueOnWatchAd({}, [] {});
    EXPECT_FALSE(cookies->IsAdContinueAllowed());
    cookies->TryPlay();
    EXPECT_TRUE(cookies->IsAdContinueAllowed());
    content->GameContent(&FortuneCookieSettings::fortuneCookiesV2).data->adSettings.maxPlaysPerCycle = 1;
    content->GameContent(&AdsSettings::adPlacementFlags).data->fortuneCookiesV2.playAgain = true;
    EXPECT_TRUE(cookies->IsAdPlayAllowed());
    cookies->KeepBasket({});
    cookies->PlayOnWatchAd({});
    EXPECT_FALSE(cookies->IsAdPlayAllowed());
    EXPECT_EQ(CoinsAfterRestart(), 850);
    EXPECT_LE(cookies->GetNextFreeTimeLeft(), 0) << "no cookie was broken";
    cookies->TryPlay();
    cookies->KeepBasket({});
    EXPECT_GT(cookies->GetNextFreeTimeLeft(), 0);
    EXPECT_FALSE(cookies->IsAdPlayAllowed());
}

TEST_F(FortuneCookieTest, TheBasketSurvivesTheEndOfTheGame) {
    auto& reports = core.services.Inject<IBIAnalyticsService>(std::make_shared<Reports>());
    const auto& baskets = static_cast<const Reports&>(reports).baskets;
    EXPECT_TRUE(cookies->TryPlay());
    for (const int coins : {40, 70}) cookies->KeepBasket(FromGameContentItem(CoinReward(coins)));
    EXPECT_EQ(baskets.size(), 0u);
    EXPECT_EQ(CoinsAfterRestart(), 1070);
    EXPECT_EQ(CoinsAfterRestart(), 1070);
    ASSERT_EQ(baskets.size(), 1u);
    EXPECT_EQ(*baskets[0].Find("game_id"), Value(cookies->GameId()));
    EXPECT_EQ(*baskets[0].Find("cookies_opened"), Value(2));

    cookies->KeepBasket(FromGameContentItem(CoinReward(70)));
    cookies->KeepBasket({});
    EXPECT_EQ(CoinsAfterRestart(), 1070) << "the cat has it";
    EXPECT_TRUE(cookies->TryContinue(60, FromGameContentItem(CoinReward(70))));
    EXPECT_EQ(CoinsAfterRestart(), 1080);
    EXPECT_TRUE(cookies->TryContinue(60, {}));
    EXPECT_EQ(CoinsAfterRestart(), 1080) << "there was nothing to save";
}

TEST_F(FortuneCookieTest, OnlyTheFirstGamesCycleBringsANewFreeGame) {
    cookies->TryPlay();
    cookies->KeepBasket({});
    *content->GameContent(&FortuneCookieSettings::fortuneCookiesV2).nextUpdateAt += Day;
    cookies->CheckEventSchedule();
    EXPECT_GT(cookies->GetNextFreeTimeLeft(), 0);
    *content->GameContent(&FortuneCookieSettings::fortuneCookies).nextUpdateAt += Day;
    cookies->CheckEventSchedule();
    EXPECT_LE(cookies->GetNextFreeTimeLeft(), 0);
}

}  // namespace
}  // namespace vantrel
