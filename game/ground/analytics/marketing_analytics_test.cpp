/*
 * Sends the same events through both providers, each with a `Tracking` that writes what arrives
 * into a string, and compares the two strings. The second round repeats this with an analytics
 * service that is not ready. No device service is injected, so the expected texts hold no
 * `app_version`.
 */
#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

/// Writes down what reaches an outside service.
struct Tracking : ITrackingSdk {
    Tracking(std::string& news, bool isReady) : News(news), Ready(isReady) {}
    bool IsReady() const override { return Ready; }
    void SendEvent(const std::string& name, const Value::Map& parameters) override {
        News += name + ToJson(Value(parameters)) + " ";
    }
    void SetUserId(const std::string& userId) override { News += "player " + userId + " "; }

    std::string& News;
    const bool Ready;
};

TEST(MarketingAnalyticsTest, EachServiceHearsInItsOwnWords) {
    using Event = MarketingAnalyticsEvent;
    for (const bool isReady : {true, false}) {
        // Declared before the service, because each `Tracking` keeps a reference to its string.
        std::string attribution, analytics;
        MarketingAnalyticsService::Providers providers;
        providers.push_back(
            std::make_unique<AppsFlyerAnalyticsProvider>(std::make_unique<Tracking>(attribution, true)));
        providers.push_back(
            std::make_unique<FirebaseAnalyticsProvider>(std::make_unique<Tracking>(analytics, isReady)));
        CoreServices core;
        auto& marketing = core.services.Inject<MarketingAnalyticsService>(
            std::make_shared<MarketingAnalyticsService>(std::move(providers)));
        // The level is left out of both expected purchases: they carry the price alone.
        marketing.SendEvent(Event::purchase, {{"revenue", "4.99"}, {"iso", "usd"}, {"level", "3"}});
        // A price that is no number, and no currency: attribution passes the text on, analytics
        // counts 0, and both report an empty currency.
        marketing.SendEvent(Event::purchase, {{"revenue", "dear"}});
        // Without a revenue there is no price at all, so the purchase goes out with no parameters.
        marketing.SendEvent(Event::purchase);
        marketing.SendEvent(Event::egs, {{"level", "3"}});
        // Leaves no trace in `attribution`, whose provider keeps the empty default of the
        // interface.
        marketing.SendAdImpression({{"value", 0.00003}});
        // The other way round: the analytics provider ignores who plays.
        marketing.SetUserId("7");
        EXPECT_EQ(attribution, R"(af_purchase{"af_revenue":"4.99","af_currency":"USD"} )"
                               R"(af_purchase{"af_revenue":"dear","af_currency":""} )"
                               R"(af_purchase{} egs{"level":"3"} player 7 )");
        // Not ready means that nothing arrives, not even later.
        EXPECT_EQ(analytics, isReady ? R"(purchase{"value":4.99,"currency":"USD"} )"
                                       R"(purchase{"value":0,"currency":""} purchase{} egs{"level":"3"} )"
                                       R"(ad_impression{"value":3e-05} )"
                                     : "");
    }
}

}  // namespace
}  // namespace vantrel
