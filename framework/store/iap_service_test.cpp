#include "framework/store/iap_service.h"

#include <gtest/gtest.h>

#include "framework/overlays/system_alerts_service.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

struct TestStore : IPurchaser {
    void InitializePurchasing(const std::vector<ProductInfo>&, Done onInitialized) override {
        ++tries;
        Report(onInitialized, tries <= closedFor ? Result::Failure("closed") : Result());
    }
    std::optional<ProductMetadata> TryGetProductMetadata(const std::string& productId) const override {
        return ProductMetadata{productId, 1.99, "EUR"};
    }
    void BuyProductId(const std::string& productId, CallBack onComplete) override {
        if (failure) return onComplete(PurchaseResult(*failure));
        pending.push_back({std::to_string(++payments), productId});
        onComplete(PurchaseResult(pending.back()));
    }
    std::vector<StorePurchase> PendingPurchases() const override { return pending; }
    void ConfirmPendingPurchase(const StorePurchase& purchase) override {
        std::erase_if(pending, [&](const StorePurchase& other) { return other.order == purchase.order; });
    }

    int tries = 0, closedFor = 0, payments = 0;
    std::optional<PurchaseFailureReason> failure;
    std::vector<StorePurchase> pending;
};

class IAPServiceTest : public testing::Test {
protected:
    IAPServiceTest() {
        core.assets.data["config/production/IAPConfig"] = "{}";
        store = &core.services.Inject<IPurchaser>(std::make_shared<TestStore>());
        core.services.Inject<SystemAlertsService>(std::make_shared<SystemAlertsService>());
        BeginRun();
    }
    ~IAPServiceTest() override { core.services.DisposeAllServices(); }

    void BeginRun() {
        iap = std::make_shared<IAPService>(core.preferences);
        iap->Init(core.services, core.configs);
    }
    PurchaseResult Buy(const std::string& productId) {
        std::optional<PurchaseResult> got;
        iap->BuyProductId(productId, "what " + productId + " is", [&](const PurchaseResult& result) {
            EXPECT_FALSE(got);
            got = result;
        });
        core.Step(0.1f);
        core.Step(0.1f);
        return got.value_or(PurchaseResult(PurchaseFailureReason::Unknown, "no answer"));
    }

    CoreServices core;
    TestStore* store = nullptr;
    std::shared_ptr<IAPService> iap;
};

TEST_F(IAPServiceTest, SwitchedOffItSellsNothing) {
    core.configs.LoadFromJson<IAPConfig>(R"({"KillSwitch": true})");
    BeginRun();
    iap->InitializePurchasing({{"gold"}});
    EXPECT_EQ(store->tries, 0);
    EXPECT_EQ(Buy("gold").FailureReason, PurchaseFailureReason::PurchasingUnavailable);
}

TEST_F(IAPServiceTest, TriesFiveTimesMoreToOpenTheStore) {
    for (const int closedFor : {5, 6}) {
        BeginRun();
        store->tries = 0;
        store->closedFor = closedFor;
        int reports = 0;
        const Subscription opened = iap->OnPurchasingInitialized.Add([&](const Result& result) {
            ++reports;
            EXPECT_EQ(result.Success(), closedFor == 5);
        });
        iap->InitializePurchasing({{"coins"}});
        iap->InitializePurchasing({{"coins"}, {"pass"}});
        for (int i = 0; i < 24; ++i) core.Step(1);
        EXPECT_FALSE(iap->TryGetProductMetadata("coins"));
        EXPECT_EQ(reports, 0);
        for (int i = 0; i < 20; ++i) core.Step(1);
        EXPECT_EQ(reports, 1);
        EXPECT_EQ(store->tries, 6);
        EXPECT_EQ(iap->TryGetProductMetadata("coins").has_value(), closedFor == 5);
    }
}

TEST_F(IAPServiceTest, SaysWhyNothingWasBought) {
    EXPECT_EQ(Buy("coins").FailureReason, PurchaseFailureReason::PurchasingUnavailable);
    iap->InitializePurchasing({{"coins"}});
    EXPECT_EQ(Buy("pass").ToString(), Result::Failure("Product is not found. ID:pass").ToString());
    for (const auto reason : {PurchaseFailureReason::ProductUnavailable, PurchaseFailureReason::UserCancelled,
                              PurchaseFailureReason::DuplicateTransaction}) {
        store->failure = reason;
        EXPECT_EQ(Buy("coins").FailureReason, reason);
    }
    EXPECT_EQ(store->payments, 0);
}

TEST_F(IAPServiceTest, NobodyPaysTwiceForWhatHasNotCome) {
    iap->InitializePurchasing({{"coins"}, {"pass"}});
    EXPECT_EQ(Buy("coins").Data.order, "1");
    EXPECT_EQ(Buy("pass").Data.order, "2");
    EXPECT_EQ(Buy("coins").Data.order, "1");

    BeginRun();
    iap->InitializePurchasing({{"coins"}});
    const std::vector<StorePurchase> pending = iap->PendingPurchases();
    ASSERT_EQ(pending.size(), 2u);
    EXPECT_EQ(iap->PayloadOf(pending[0]), "what coins is");
    iap->ConfirmPendingPurchase(pending[0]);
    EXPECT_EQ(iap->PayloadOf(pending[0]), "");
    EXPECT_EQ(iap->PayloadOf(pending[1]), "what pass is");
    EXPECT_EQ(iap->PendingPurchases().size(), 1u);
}

}  // namespace
}  // namespace vantrel
