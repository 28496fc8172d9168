#include <gtest/gtest.h>

#include "engine/device/device.h"
#include "engine/records/message_pack.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "game/ground/items/items.h"
#include "game/player/login/login_service.h"
#include "game/player/reports/bi_analytics_provider.h"
#include "game/player/reports/bi_analytics_service.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/core_services.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

TEST(BIAnalyticsTest, EventNamesAreThoseOfTheServer) {
    EXPECT_EQ(NameOf(BIAnalyticsEvent::first_launch), "first_launch");
    EXPECT_EQ(NameOf(BIAnalyticsEvent::add_life), "add_life");
    EXPECT_EQ(NameOf(BIAnalyticsEvent::leaderboard_claim_reward), "leaderboard_claim_reward");
    EXPECT_EQ(static_cast<int>(BIAnalyticsEvent::leaderboard_claim_reward), 85);
}

TEST(BIAnalyticsTest, TellsWhatWasPaidAndGiven) {
    Preferences preferences;
    const BIAnalyticsService analytics(preferences);
    const auto properties = [&](CurrencyFlowType flow, const Items& items) {
        Value::Map map;
        analytics.AddCurrencyProperties(flow, items, map);
        return Value(map);
    };
    Items items;
    items._coins = {{60}, {-60}};
    items._undoPowerUps = {{2}};
    EXPECT_EQ(properties(CurrencyFlowType::Out, items), Value(Value::Map{{"undo_out", 2}}));
    EXPECT_EQ(properties(CurrencyFlowType::In, items), Value(Value::Map{{"undo_in", 2}}));
    ChestItem chest{._amount = 1, ._skin = "gold", ._items = {}};
    chest._items._clovers = {{5}};
    items._chests = {chest};
    EXPECT_EQ(properties(CurrencyFlowType::In, items),
              Value(Value::Map{{"is_chest", "true"}, {"chest_skin", "gold"}, {"clover_in", 5}}));
}

TEST(BIAnalyticsTest, PostsInTheNameOfWhoIsSignedIn) {
    std::string received;
    const SmallServer server([&](const std::string& request) {
        received = request;
        Value answer;
        answer["token"] = "a token";
        answer["userId"] = "7";
        const std::string body = ToMessagePack(answer);
        return "200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    });
    const TempFolder data;
    HttpClient client;
    const Device device({.data = data.path, .content = {}}, {});
    CoreServices core;
    core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
    core.assets.data["config/production/LoginServiceConfig"] =
        R"({"_signInUrl":"{server}/signin","_analyticsUrl":"{server}/analytics"})";
    core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
    auto& features = core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
    auto& user = features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
    auto& login = core.services.Inject<LoginService>(
        std::make_shared<LoginService>(device, core.preferences, core.credentials, server.url));
    features.InitFeatures();

    BIAnalyticsProvider provider(core.services, core.preferences);
    const Value events[] = {Value::Map{{"event_name", "tap"}, {"level", 4}}};
    const auto resultOf = [&](const std::function<void(Done)>& start) {
        std::optional<Result> end;
        start([&](const Result& result) { end = result; });
        for (int i = 0; i < 2000 && !end; ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
        return end && end->Success();
    };
    const auto send = [&](Done done) { provider.Send(events, std::move(done)); };
    EXPECT_FALSE(resultOf(send));
    EXPECT_EQ(received, "");
    ASSERT_TRUE(resultOf([&](Done done) { login.Login(std::move(done)); }));
    EXPECT_TRUE(resultOf(send));
    EXPECT_TRUE(received.starts_with("POST /analytics")) << received;
    EXPECT_NE(received.find("Authorization: Bearer a token\r\n"), std::string::npos);
    Value body;
    ASSERT_TRUE(FromMessagePack(received.substr(received.find("\r\n\r\n") + 4), body));
    EXPECT_EQ(body, Value(Value::Map{{"events", Value::List{events[0]}}}));

    EXPECT_EQ(provider.GetProperty("user_id"), Value("7"));
    EXPECT_TRUE(provider.GetProperty("currency_coin").IsNone()) << "until the record is loaded";
    core.preferences.SetText("Vantrel_UserSate", R"({"currentLevel":4,"currencyData":{"coins":80}})");
    user.LoadUserData({});
    EXPECT_EQ(provider.GetProperty("user_level"), Value(4));
    EXPECT_EQ(provider.GetProperty("currency_coin"), Value(80));
}

}  // namespace
}  // namespace vantrel
