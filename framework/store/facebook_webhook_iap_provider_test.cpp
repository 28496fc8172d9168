#include "framework/store/facebook_webhook_iap_provider.h"

#include <gtest/gtest.h>

#include "engine/storage/protected_storage.h"
#include "framework/social/facebook_service.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

/// A network whose players have made up their minds.
struct DecidedPlayers : ISocialSdk {
    explicit DecidedPlayers(const ResultOf<Value>& answer) : Answer(answer) {}
    void Initialize(const std::string&, const std::string&, Done) override {}
    void Login(const std::vector<std::string>&, OnAccess) override {}
    void Refresh(const std::string&, OnAccess) override {}
    void Get(const std::string&, const std::string&, OnAnswer) override {}
    void Ask(const std::string& page, const Value& about, const std::string&, OnAnswer onAnswer) override {
        EXPECT_EQ(page + " " + std::string(about.Find("product")->Text()), "pay shop/coins");
        onAnswer(Answer);
    }
    const ResultOf<Value>& Answer;
};

TEST(FacebookWebhookIAPProviderTest, SaysHowThePaymentHasEnded) {
    CoreServices core;
    core.assets.data["config/production/FacebookConfig"] = R"({"ProductUrl": "shop/{0}"})";
    ProtectedStorage credentials;
    ResultOf<Value> answer;
    core.services.Inject<FacebookService>(
        std::make_shared<FacebookService>(std::make_unique<DecidedPlayers>(answer), credentials, ""));
    auto& store = core.services.Inject<IPurchaser>(std::make_shared<FacebookWebhookIAPProvider>());
    std::string told;
    const auto buy = [&] {
        store.BuyProductId("coins", [&](const PurchaseResult& paid) {
            told = paid.Success() ? "paid" : std::to_string(static_cast<int>(paid.FailureReason));
            for (const std::string& message : paid.Messages()) told += message;
        });
        return told;
    };
    EXPECT_EQ(buy(), "paid");
    answer.SetCanceled("no");
    EXPECT_EQ(buy(), "4");
    answer = ResultOf<Value>::Failure("The card has ended.", 12);
    EXPECT_EQ(buy(), "7Facebook purchase failed. ErrorCode 12 The card has ended.");
    EXPECT_TRUE(store.PendingPurchases().empty());
}

}  // namespace
}  // namespace vantrel
