#include "game/goods/shop/shop_feature.h"

#include <fstream>

#include "framework/core/debugger.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/store/iap_service.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/premium/premium_feature.h"
#include "game/goods/premium/premium_records.h"
#include "game/goods/shop/shop_records.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/states/state_ids.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

/// A store in which each purchase is paid at once, unless the test sets a refusal.
struct TestStore : IPurchaser {
    void InitializePurchasing(const std::vector<ProductInfo>&, Done onInitialized) override {
        Report(onInitialized);
    }
    std::optional<ProductMetadata> TryGetProductMetadata(const std::string& productId) const override {
        return ProductMetadata{productId, 4.99, "EUR"};
    }
    void BuyProductId(const std::string& productId, CallBack onComplete) override {
        if (refusal) return onComplete(PurchaseResult(*refusal));
        pending.push_back({std::to_string(++payments), productId});
        if (isSilent) return;
        onComplete(PurchaseResult(StorePurchase{answerMark + pending.back().order, productId}));
    }
    std::vector<StorePurchase> PendingPurchases() const override {
        return isLate ? std::vector<StorePurchase>() : pending;
    }
    void ConfirmPendingPurchase(const StorePurchase& purchase) override {
        if (!isDeaf) std::erase(pending, purchase);
    }

    int payments = 0;
    bool isDeaf = false;  ///< the game ends before it can tell that the goods have come
    bool isSilent = false, isLate = false;
    std::string answerMark;  ///< before the orders that it names in its answers, but not in its list
    std::optional<PurchaseFailureReason> refusal;
    std::vector<StorePurchase> pending;
};

/// Adds up the coins that are reported as spent.
struct SpentCoins : IBIAnalyticsService {
    void Emit(BIAnalyticsEvent, EventCategory, Value::Map) override {}
    void AddCurrencyProperties(CurrencyFlowType flow, const Items& items, Value::Map&) const override {
        if (flow == CurrencyFlowType::Out) reported += TotalOf(items._coins);
    }
    mutable int64_t reported = 0;
};

class ShopTest : public PlayerTest {
protected:
    explicit ShopTest(std::filesystem::path file = {}) : PlayerTest(std::move(file)) {
        core.assets.data["config/production/IAPConfig"] = "{}";
        core.assets.data["config/FeatureConfigs/PremiumFeatureConfig"] = R"({"ProductId": "pass"})";
        store = &core.services.Inject<IPurchaser>(std::make_shared<TestStore>());
        core.services.Inject<IAPService>(std::make_shared<IAPService>(core.preferences));
        core.services.Inject<MarketingAnalyticsService>(std::make_shared<MarketingAnalyticsService>());
        mailbox = &Add<MailboxFeature>();
        Add<PremiumFeature>();
        shop = &Add<ShopFeature>();
        LoadPlayer();
        shop->Open({Product("purse", 300), Product("pass", 20)});
    }

    static ShopProductData Product(const std::string& id, int coins) {
        ShopProductData product;
        product.id = product.googlePlaySku = id;
        product.items = {CoinReward(coins)};
        product.firstPurchase = {{CoinReward(2 * coins)}, ""};
        return product;
    }
    std::string Purchase(const std::string& id) {
        std::string answer;
        shop->Purchase(id, [&](const Result& result) {
            answer += result.Success() ? "paid" : std::to_string(result.ErrorCode());
        });
        core.Step(0.1f);
        core.Step(0.1f);
        return answer;
    }
    /// The letters that lie there, and what they bring.
    int64_t ClaimAll() {
        const int64_t before = inventory->GetAmount(ItemType::Coins);
        for (const auto& letter : Stored<MailboxRecord>().purchaseConfirmationMessages)
            mailbox->Claim(letter);
        return inventory->GetAmount(ItemType::Coins) - before;
    }

    TestStore* store = nullptr;
    MailboxFeature* mailbox = nullptr;
    ShopFeature* shop = nullptr;
};

TEST_F(ShopTest, BringsWhatWasPaidForOnce) {
    EXPECT_EQ(Purchase("purse"), "paid");
    EXPECT_TRUE(store->pending.empty());
    EXPECT_EQ(Stored<MailboxRecord>().purchaseConfirmationMessages.size(), 1u) << "it lies in the record";
    EXPECT_EQ(ClaimAll(), 600) << "the first time there is more";
    Purchase("purse");
    EXPECT_EQ(ClaimAll(), 300);
    shop->HandleRestoredPurchases();
    EXPECT_EQ(ClaimAll(), 0);

    store->isLate = true;
    Purchase("purse");
    EXPECT_EQ(ClaimAll(), 300) << "though the store does not list it yet";
    store->isLate = false;
    shop->HandleRestoredPurchases();
    EXPECT_EQ(ClaimAll(), 0);
    EXPECT_TRUE(store->pending.empty());
}

TEST_F(ShopTest, BringsItIntoTheLevelAlsoWhileTheLettersAreStillOnTheirWay) {
    auto& popups = *core.services.Resolve<PopupService>();
    bool comesInLevel = false;
    const Subscription closed = popups.OnPopupClosed.Add([&](PopupControllerCore& popup) {
        comesInLevel = popup.Options().IsAllowedOnState(static_cast<int>(StateId::Gameplay));
    });
    Purchase("purse");
    popups.CloseAllPopups(PopupCloseCommand::Close);
    EXPECT_TRUE(comesInLevel);
    store->pending = {{"5", "purse"}};
    shop->HandleRestoredPurchases();
    popups.CloseAllPopups(PopupCloseCommand::Close);
    EXPECT_FALSE(comesInLevel) << "it was paid for in an earlier run";
}

TEST_F(ShopTest, BringsInTheNextRunWhatHasNotComeInThisOne) {
    // The goods lie there, but the store has not heard of it.
    store->isDeaf = true;
    Purchase("purse");
    EXPECT_EQ(Stored<ShopRecord>().deliveredOrders, std::vector<std::string>{"1 purse"});
    store->isDeaf = false;
    user->Part<ShopRecord>() = Stored<ShopRecord>();  // as the next run reads it
    shop->HandleRestoredPurchases();
    EXPECT_TRUE(store->pending.empty());
    EXPECT_EQ(ClaimAll(), 600);

    // Two of one kind, as after a purchase on another device. The store names one twice, and one that it has
    // forgotten before.
    store->pending = {{"5", "purse"}, {"5", "purse"}, {"1", "purse"}, {"6", "purse"}};
    shop->HandleRestoredPurchases();
    EXPECT_EQ(ClaimAll(), 600);

    // The payment was the last thing that happened, and the shop does not sell such a thing any more.
    store->pending = {{"8", "old"}, {"9", "unknown"}};
    PayloadStorage(core.preferences).SavePayload("old", ToJson(Product("old", 70)));
    shop->HandleRestoredPurchases();
    EXPECT_EQ(ClaimAll(), 140);
    ASSERT_EQ(store->pending.size(), 1u) << "nobody forgets what was paid for";
    EXPECT_EQ(store->pending[0].productId, "unknown");
}

TEST_F(ShopTest, BringsEachProductOfAnOrder) {
    store->pending = {{"7", "purse"}, {"7", "pass"}};
    shop->HandleRestoredPurchases();
    EXPECT_EQ(ClaimAll(), 600 + 40);
    EXPECT_TRUE(store->pending.empty());
}

TEST_F(ShopTest, BringsEachPaymentWithoutANumber) {
    for (const int coins : {600, 300, 300}) {
        store->pending = {{"", "purse"}};
        store->isDeaf = true;  // the game ends before the store hears of it
        shop->HandleRestoredPurchases();
        EXPECT_EQ(ClaimAll(), coins);
        store->isDeaf = false;
        const ShopRecord beforeItHeard = Stored<ShopRecord>();
        shop->HandleRestoredPurchases();
        EXPECT_EQ(ClaimAll(), 0);
        EXPECT_TRUE(store->pending.empty());
        // The game ends once more before it has written that down, and once right after it.
        user->Part<ShopRecord>() = beforeItHeard;
        shop->HandleRestoredPurchases();
        user->Part<ShopRecord>() = Stored<ShopRecord>();
    }
}

TEST_F(ShopTest, SellsNothingAgainWhoseLastOrderTheStoreStillCloses) {
    store->isDeaf = true;
    Purchase("purse");
    EXPECT_EQ(ClaimAll(), 600);
    EXPECT_EQ(Purchase("purse"), "0") << "nothing is paid, and nothing comes";
    EXPECT_EQ(Purchase("pass"), "paid");
    store->isDeaf = false;
    EXPECT_EQ(Purchase("purse"), "paid");
    EXPECT_EQ(store->payments, 3);
    EXPECT_EQ(ClaimAll(), 300 + 40);
}

TEST_F(ShopTest, BringsAnOrderOnceThatTheStoreNamesInTwoWays) {
    store->answerMark = "order ";
    Purchase("purse");
    EXPECT_EQ(ClaimAll(), 600);
    EXPECT_TRUE(store->pending.empty());
}

TEST_F(ShopTest, GoesOnWhenTheStoreNeverAnswers) {
    store->isSilent = true;
    EXPECT_EQ(Purchase("purse"), "");
    store->isSilent = false;
    EXPECT_EQ(Purchase("pass"), "0") << "its window is only opening";
    core.Step(6);
    EXPECT_EQ(Purchase("pass"), "0") << "the player is told";
    EXPECT_EQ(store->payments, 1);
    EXPECT_EQ(Purchase("pass"), "paid");
    EXPECT_EQ(ClaimAll(), 600 + 40);
}

TEST_F(ShopTest, SellsNothingThatHasNoPriceOrNoContent) {
    ShopProductData forCoins = Product("helper", 1), free = Product("free", 1), empty = Product("empty", 0);
    forCoins.priceType = free.priceType = "coins";
    forCoins.price = 400;
    ShopProductData bare = Product("bare", 1), chest = Product("chest", 1), pass = Product("pass", 1);
    bare.items.clear();
    pass.items = {CoinReward(0)};
    chest.items = {{.amount = 1, .type = "chest"}};
    shop->Open({forCoins, free, empty, bare, chest, pass});
    EXPECT_TRUE(shop->TryGetProduct("helper"));
    for (const char* id : {"free", "empty", "bare", "chest"}) EXPECT_FALSE(shop->TryGetProduct(id)) << id;
    EXPECT_TRUE(shop->TryGetProduct("pass")) << "which is worth its price by itself";
}

TEST_F(ShopTest, SellsAndBringsNothingThatOnlyANewerGameKnows) {
    ShopProductData can = Product("can", 0), filled = Product("filled", 10);
    can.items = {{.amount = 3, .type = "wateringCan"}};
    filled.firstPurchase->items.push_back({.amount = 1, .type = "chest", .contents = can.items});
    shop->Open({can, Product("purse", 300), filled});
    EXPECT_FALSE(shop->TryGetProduct("can") || shop->TryGetProduct("filled"));
    EXPECT_TRUE(shop->TryGetProduct("purse"));

    PayloadStorage(core.preferences).SavePayload("can", ToJson(can));
    store->pending = {{"3", "can"}, {"4", "purse"}};
    shop->HandleRestoredPurchases();
    EXPECT_EQ(ClaimAll(), 600);
    ASSERT_EQ(store->pending.size(), 1u) << "it waits for the game that has sold it";
    EXPECT_EQ(store->pending[0].productId, "can");
}

TEST_F(ShopTest, BringsWhatWasPaidForAlsoWhenThePackHoldsLessNow) {
    store->refusal = PurchaseFailureReason::Unknown;  // but the money is taken, as the next run hears
    Purchase("purse");
    store->pending = {{"3", "purse"}};
    ShopProductData smaller = Product("purse", 3);
    smaller.firstPurchase.reset();
    shop->Open({smaller});
    shop->HandleRestoredPurchases();
    EXPECT_EQ(ClaimAll(), 600);
}

struct Disk {
    const TempFolder data;
    const std::filesystem::path folder = data.path / "disk";
};
class FullDiskTest : protected Disk, public ShopTest {
protected:
    FullDiskTest() : ShopTest(folder / "preferences.json") {}
};

TEST_F(FullDiskTest, SellsNothingThatCannotBeWrittenDown) {
    std::filesystem::remove_all(folder);
    std::ofstream(folder) << "in the way";
    EXPECT_EQ(Purchase("purse"), "0");
    EXPECT_EQ(store->payments, 0);

    // The disk is full a moment after the payment.
    store->pending = {{"4", "purse"}};
    shop->HandleRestoredPurchases();
    EXPECT_EQ(store->pending.size(), 1u) << "the order stays open";
    std::filesystem::remove(folder);
    shop->HandleRestoredPurchases();
    EXPECT_TRUE(store->pending.empty());
    EXPECT_EQ(ClaimAll(), 600) << "once";
}

TEST_F(ShopTest, AFirstPurchaseWithoutGoodsBringsTheUsualOnes) {
    ShopProductData product = Product("sack", 40);
    product.firstPurchase = FirstPurchaseData{{}, "x"};
    shop->Open({product});
    Purchase("sack");
    EXPECT_EQ(ClaimAll(), 40);
}

TEST_F(ShopTest, BringsOnceWhatAnOlderGameHasLeftAtTwoPlaces) {
    store->pending = {{"#7", "purse"}};
    InboxMessageData letter;
    letter.id = "purchase-#7";
    letter.type = "purchaseFulfillment";
    letter.args.items = {CoinReward(600)};
    mailbox->AddMessage(letter);
    shop->HandleRestoredPurchases();
    mailbox->Claim(letter);
    EXPECT_EQ(inventory->GetAmount(ItemType::Coins), 1000);
    EXPECT_EQ(ClaimAll(), 600);
}

TEST_F(ShopTest, TellsWhyNothingWasBought) {
    store->refusal = PurchaseFailureReason::UserCancelled;
    EXPECT_EQ(Purchase("purse"), "0");
    store->refusal = PurchaseFailureReason::PaymentDeclined;
    EXPECT_EQ(Purchase("purse"), "2");
    EXPECT_EQ(ClaimAll(), 0);
    store->refusal = {};
    EXPECT_EQ(Purchase("purse"), "paid");
}

TEST_F(ShopTest, TheLogTellsHowFarAPurchaseHasCome) {
    std::string log;
    const Subscription lines = Debugger::OnLogReceived.Add([&](std::string_view line, std::string_view) {
        if (!line.starts_with("[Service]")) (log += line) += "\n";  // others tell of its letter
    });
    Purchase("purse");
    ClaimAll();
    EXPECT_EQ(log,
              "Purchasing product asynchronously:purse\n"
              "[Shop] Generating purchase confirm popup (is restored purchase? False)\n"
              "[Claim purchase] [ConfirmPendingPurchase] id purse\n"
              "[Claim purchase] id purse\n");
    log.clear();
    store->pending = {{"5", "purse"}};
    shop->HandleRestoredPurchases();
    EXPECT_EQ(log,
              "[Shop] Got purchase restore for product purse\n"
              "[Shop] Generating purchase confirm popup (is restored purchase? True)\n"
              "[Claim purchase] [ConfirmPendingPurchase] id purse\n");
}

TEST_F(ShopTest, ThePassComesWithItsLetter) {
    Purchase("pass");
    EXPECT_FALSE(Stored<PremiumRecord>().premiumActivated);
    ClaimAll();
    EXPECT_TRUE(Stored<PremiumRecord>().premiumActivated);
    EXPECT_TRUE(shop->IsOwned(*shop->TryGetProduct("pass")));
}

TEST_F(ShopTest, SellsForCoinsToWhoeverHasThem) {
    ShopProductData pack = Product("pack", 50);
    pack.priceType = "coins";
    pack.firstPurchase.reset();
    pack.price = 1001;
    EXPECT_FALSE(shop->Buy(pack));
    pack.price = 400;
    EXPECT_TRUE(shop->Buy(pack));
    EXPECT_EQ(inventory->GetAmount(ItemType::Coins), 600);
    EXPECT_EQ(ClaimAll(), 50);
}

TEST_F(ShopTest, ReportsOnceWhatWasPaidInCoins) {
    const auto spent = std::make_shared<SpentCoins>();
    core.services.Inject<IBIAnalyticsService>(spent);
    ShopProductData pack = Product("pack", 50), hour = pack;
    pack.priceType = hour.priceType = "coins";
    pack.price = 400;
    hour.id = "hour";
    hour.price = 300;
    hour.items = {{.amount = 60, .type = "infinitePowerups", .variant = "undo"}};
    shop->Open({pack, hour});
    for (const ShopProductData& product : {pack, hour}) EXPECT_TRUE(shop->Buy(product));
    ClaimAll();
    EXPECT_EQ(spent->reported, 700);
}

TEST_F(ShopTest, HasOneGiftADay) {
    core.clock.SetUtc(std::chrono::sys_days(std::chrono::year(2026) / 6 / 1));
    DateTimeUtils::Init(core.hub, "127.0.0.1", 9, {});
    core.Step(3);
    Items gift;
    gift._coins = {{60}};
    int claims = 0;
    const Subscription claimed = shop->OnDailyPackClaimed.Add([&] { ++claims; });
    EXPECT_LE(shop->DailyPackSecondsLeft(), 0);
    shop->ClaimDailyPack(gift);
    shop->ClaimDailyPack(gift);
    EXPECT_EQ(claims, 1);
    EXPECT_EQ(inventory->GetAmount(ItemType::Coins), 1060);
    EXPECT_EQ(shop->DailyPackSecondsLeft(), 24 * 3600);
}

}  // namespace
}  // namespace vantrel
