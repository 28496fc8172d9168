#include "game/goods/sales/sale_feature.h"

#include "game/goods/inventory/player_fixture.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/shop/shop_feature.h"

namespace vantrel {
namespace {

using namespace std::chrono;

/// The player is at level 30, and every day is a day for the starter sale.
class SaleTest : public PlayerTest {
protected:
    SaleTest() {
        const std::string folder = "config/FeatureConfigs/";
        core.assets.data[folder + "StarterSaleConfig"] =
            R"({"ProductId": "starter", "DurationInMinutes": 60, "ActiveTimeRanges": [{}]})";
        core.assets.data[folder + "LunarSaleConfig"] = R"({"ProductId": "lunar", "PurchaseLimit": 2,
            "ActiveLevelRange": {"x": 10, "y": 40},
            "ExactTimes": [{"StartDay": 5, "StartMonth": 1, "EndDay": 20, "EndMonth": 1}],
            "ActiveTimeRanges": [{"StartDay": {"DayOfWeek": 1}, "EndDay": {"DayOfWeek": 3}}]})";
        Add<MailboxFeature>();
        Add<PremiumFeature>();
        shop = &Add<ShopFeature>();
        starter = &Add<StarterSaleFeature>();
        lunar = &Add<LunarSaleFeature>();
        Add<BlossomSaleFeature>();
        LoadPlayer();
        shop->Open({Product("starter"), Product("lunar")});
    }
    static ShopProductData Product(const std::string& id) {
        ShopProductData product;
        product.id = id;
        product.priceType = "coins";
        product.price = 900;
        product.items = {CoinReward(2000)};
        return product;
    }

    /// Comes into the lobby then.
    void ComeAt(UtcTime time) {
        core.clock.SetUtc(time);
        DateTimeUtils::Init(core.hub, "127.0.0.1", 9, {});
        core.Step(3);
        for (BaseSaleFeature* sale : AllSales(*features)) sale->CheckEventSchedule();
    }
    void Claim(const std::string& productId) {
        user->SaveTogether([&] { shop->OnPurchaseClaimed.Raise(productId); });
    }

    const sys_days monday = 2026y / June / 1;
    ShopFeature* shop = nullptr;
    StarterSaleFeature* starter = nullptr;
    LunarSaleFeature* lunar = nullptr;
};

TEST_F(SaleTest, RunsInItsWindowsForTheLevelsThatItIsMeantFor) {
    const struct {
        UtcTime time;
        int level;
        bool isAvailable;
    } cases[] = {{monday + 12h, 30, true},
                 {monday + 12h, 9, false},
                 {monday + 12h, 10, true},
                 {monday + 12h, 40, true},
                 {monday + 12h, 41, false},
                 {monday + days(2) + 1h, 30, false},
                 {monday + days(7) + 1h, 30, true},
                 {sys_days(2027y / January / 8) + 1h, 30, true},  // a Friday
                 {sys_days(2027y / January / 22) + 1h, 30, false}};
    for (const auto& [time, level, isAvailable] : cases) {
        user->UserStateData()->currentLevel = level;
        ComeAt(time);
        EXPECT_EQ(lunar->IsAvailable(), isAvailable) << ToUnixMs(time) << " at level " << level;
    }
    ComeAt(sys_days(2027y / January / 11) + 1h);
    EXPECT_GT(lunar->GetExpiresAtTime(), 8 * 24 * 3600)
        << "the window of the year goes before that of the week";
}

TEST_F(SaleTest, ComesOnceWhenItHasADuration) {
    ComeAt(monday + 12h);
    EXPECT_TRUE(starter->IsAvailable());
    EXPECT_FALSE(lunar->GetExpiresAtTime() > 36 * 3600);
    EXPECT_EQ(starter->StoredTimes().at(0).longest, 1h) << "however wrong the date was when it began";
    ComeAt(monday + 12h + 50min);
    EXPECT_TRUE(starter->IsAvailable());
    int changes = 0;
    const Subscription updates = starter->OnStateUpdated.Add([&] { ++changes; });
    for (int i = 0; i < 11 * 60; ++i) core.Step(1);
    EXPECT_FALSE(starter->IsAvailable()) << "also for those who stay in the lobby";
    EXPECT_EQ(changes, 1);
    ComeAt(monday + days(7));
    EXPECT_FALSE(starter->IsAvailable());
    starter->Reset();
    EXPECT_TRUE(starter->IsAvailable());
}

TEST_F(SaleTest, CountsEachPurchaseWithItsGoodsUntilThereWereEnough) {
    ComeAt(monday + 12h);
    Claim("something else");
    EXPECT_EQ(lunar->PurchasesLeft(), 2);
    Claim("lunar");
    EXPECT_EQ(lunar->PurchasesLeft(), 1);
    EXPECT_EQ(Stored<SaleRecord>().lunarSaleData.purchaseCount, 1);
    ComeAt(monday + days(7) + 12h);
    EXPECT_EQ(lunar->PurchasesLeft(), 2) << "each window begins anew";
    Claim("lunar");
    Claim("lunar");
    EXPECT_FALSE(lunar->IsAvailable());
    ComeAt(monday + days(14) + 12h);
    EXPECT_FALSE(lunar->IsAvailable());
}

TEST_F(SaleTest, WaitsForWhatItSells) {
    shop->Open({Product("lunar")});
    ComeAt(monday + 12h);
    EXPECT_FALSE(starter->IsAvailable());
    shop->Open({Product("starter")});
    ComeAt(monday + 18h);
    EXPECT_TRUE(starter->IsAvailable()) << "its hour begins now";
    EXPECT_FALSE(lunar->IsAvailable());
}

}  // namespace
}  // namespace vantrel
