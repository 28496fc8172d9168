#include "game/goods/freebies/daily_freebies_feature.h"

#include "game/goods/inventory/player_fixture.h"

namespace vantrel {
namespace {

class FreebiesTest : public PlayerTest {
protected:
    FreebiesTest() {
        core.assets.data["config/FeatureConfigs/DailyFreebiesConfig"] = "{}";
        freebies = &Add<DailyFreebiesFeature>();
        LoadPlayer();
        core.Step(24 * 3600);  // long after 1970, when nothing was claimed
    }
    static Items Coins(int amount) { return FromGameContentItems({CoinReward(amount)}); }
    void Wait(int minutes) {
        for (int i = 0; i < minutes; ++i) core.Step(60);
    }

    DailyFreebiesFeature* freebies = nullptr;
};

TEST_F(FreebiesTest, PaysEachPackOnceInSixHours) {
    EXPECT_LE(freebies->GetTimeLeftSeconds(), 0);
    freebies->ClaimFreebie(3, Coins(50));
    freebies->ClaimFreebie(3, Coins(50));
    EXPECT_EQ(Stored().currencyData.coins, 1050);
    EXPECT_EQ(Stored<FreebiesRecord>().freebiesData.claimedPackIds, std::vector{3});
    Wait(5 * 60);
    freebies->ClaimFreebie(4, Coins(10));
    Wait(59);
    EXPECT_TRUE(freebies->HasClaimedFreebie(3));
    Wait(2);
    EXPECT_EQ(freebies->ClaimedFreebiesCount(), 0) << "the first pack began the period, not the last";
    freebies->ClaimFreebie(3, Coins(50));
    EXPECT_EQ(Stored().currencyData.coins, 1110);
    EXPECT_GT(freebies->GetTimeLeftSeconds(), 5 * 3600);
    freebies->ResetTimer();
    EXPECT_FALSE(freebies->HasClaimedFreebie(3));
    EXPECT_LE(freebies->GetTimeLeftSeconds(), 0);
}

TEST_F(FreebiesTest, GoesOnWhereThePlayerHasLeft) {
    freebies->ClaimFreebie(3, Coins(50));
    user->LoadUserData({});
    EXPECT_TRUE(freebies->HasClaimedFreebie(3));
    user->Part<FreebiesRecord>().freebiesData.claimTime -= 6 * 3'600'000;
    user->SaveUserData();
    user->LoadUserData({});
    EXPECT_FALSE(freebies->HasClaimedFreebie(3));
}

TEST_F(FreebiesTest, ShowsItselfOnlyWhenItIsSwitchedOn) {
    EXPECT_TRUE(freebies->Sign().isShown);
    user->UserStateData()->currentLevel = 9;
    EXPECT_FALSE(freebies->Sign().isShown);
}

}  // namespace
}  // namespace vantrel
