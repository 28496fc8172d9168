#include "game/player/content/game_content_feature.h"

#include <gtest/gtest.h>

#include "engine/device/device.h"
#include "engine/records/json.h"
#include "framework/core/debugger.h"
#include "game/level/progress/level_records.h"
#include "game/player/content/content_cycle.h"
#include "game/player/content/feature_flags_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"
#include "standin/game_server.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

constexpr char Served[] = R"({
    "gameplayPricing": {"data": {"active": true, "gameContinuePrice": 600}, "nextUpdateAt": 1700000000000},
    "levelVariants": {"data": null, "nextUpdateAt": null},
    "uiTriggers": {"data": {"triggers": [{"type": "RateUs", "level": 1}, {"type": "rateUs", "level": 20},
                                         {"type": "rateUs", "level": 30}]}},
    "featureFlags": {"data": {"flags": [{"name": "daily_challenge_disabled", "isActive": true}]}},
    "somethingNew": {"data": {"active": true}}
})";

class GameContentFeatureTest : public testing::Test {
protected:
    GameContentFeatureTest() {
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
        core.assets.data["config/production/LoginServiceConfig"] =
            R"({"_signInUrl":"{server}/signin","_featuresUrl":"{server}/features",
                "serverConfigUrl":"{server}/config/"})";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        auto& features = core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        user = &features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        content = &features.Inject<GameContentFeature>(std::make_shared<GameContentFeature>());
        login = &core.services.Inject<LoginService>(
            std::make_shared<LoginService>(device, core.preferences, core.credentials, server.Address()));
        features.Inject<FeatureFlagsFeature>(std::make_shared<FeatureFlagsFeature>());
        flags = &core.services.Inject<ABTestingService>(std::make_shared<ABTestingService>(core.preferences));
        features.InitFeatures();
    }

    /// What the call reports in the end.
    template <class Call>
    Result End(Call call) {
        std::optional<Result> end;
        call([&](const Result& result) { end = result; });
        for (int i = 0; i < 2000 && !end; ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
        return end.value_or(Result::Failure("no answer"));
    }
    Result Fetch() {
        return End([this](Done done) { content->Fetch(std::move(done)); });
    }
    Result SignIn() {
        return End([this](Done done) { login->Login(std::move(done)); });
    }

    const LogRecorder log;
    GameServer server{Served, {}};
    const Device device{{}, {}};
    HttpClient client;
    CoreServices core;
    UserStateFeature* user = nullptr;
    GameContentFeature* content = nullptr;
    ABTestingService* flags = nullptr;
    LoginService* login = nullptr;
};

TEST_F(GameContentFeatureTest, AFailedFetchKeepsWhatIsThere) {
    using Trouble = GameServer::Trouble;
    int fetched = 0;
    const Subscription told = content->OnGameContentFetched.Add([&](const GameContentData&) { ++fetched; });
    EXPECT_EQ(Fetch().ErrorCode(), 401) << "nobody has signed in";
    ASSERT_TRUE(SignIn().Success());
    ASSERT_TRUE(Fetch().Success());
    for (const Trouble trouble : {Trouble::Cut, Trouble::Broken, Trouble::Failing, Trouble::Empty}) {
        SCOPED_TRACE(static_cast<int>(trouble));
        server.SetTrouble(trouble);
        EXPECT_TRUE(Fetch().Failed());
    }
    server.SetTrouble(Trouble::None);
    server.Serve(R"({"error": "busy"})", "{}");
    EXPECT_TRUE(Fetch().Failed());
    EXPECT_EQ(fetched, 1);
    EXPECT_TRUE(flags->FlagEnabled("daily_challenge_disabled", false)) << "the framework hears of it";
    EXPECT_EQ(content->GameContent(&LevelSettings::gameplayPricing).data->gameContinuePrice, 600);
    EXPECT_EQ(content->GameContent(&LevelSettings::gameplayPricing).nextUpdateAt, 1'700'000'000'000);
    EXPECT_FALSE(content->GameContent(&LevelSettings::levelVariants).data);
}

TEST_F(GameContentFeatureTest, SettingsThatMakeNoSenseCostOnlyThemselves) {
    core.assets.data["server/features"] = R"({"gameplayPricing": {"data": {"gameContinuePrice": 650}}})";
    server.Serve(R"({
        "gameplayPricing": {"data": {"active": true, "gameContinuePrice": "600"}, "nextUpdateAt": 1700000000000.5},
        "levelVariants": {"data": [7]},
        "uiTriggers": {"data": {"triggers": [{"type": "rateUs", "level": 20}]}, "nextUpdateAt": "soon"}})",
                 "{}");
    int told = 0;
    const Subscription errors = Debugger::OnErrorReceived.Add(
        [&](std::string_view message, auto, auto) { told += message.ends_with("invalid feature settings"); });
    ASSERT_TRUE(SignIn().Success());
    ASSERT_TRUE(Fetch().Success());
    const auto& pricing = content->GameContent(&LevelSettings::gameplayPricing);
    EXPECT_EQ(pricing.data->gameContinuePrice, 650) << "that of the build";
    EXPECT_FALSE(pricing.data->active) << "nothing is left of the other";
    EXPECT_EQ(pricing.nextUpdateAt, 1'700'000'000'000);
    EXPECT_FALSE(content->GameContent(&LevelSettings::levelVariants).data);
    ASSERT_TRUE(content->TryGetUiTrigger(UiTriggerType::rateUs));
    EXPECT_FALSE(content->GameContent().uiTriggers.nextUpdateAt);
    EXPECT_EQ(told, 3);
}

TEST_F(GameContentFeatureTest, RenewedSettingsThatMakeNoSenseLeaveThoseThatTheGameHolds) {
    ASSERT_TRUE(SignIn().Success());
    ASSERT_TRUE(Fetch().Success());
    ASSERT_TRUE(content->GameContent(&LevelSettings::gameplayPricing).data->active);
    server.Serve(R"({"gameplayPricing": {"data": {"active": false, "gameContinuePrice": -600},
                                         "nextUpdateAt": 1800000000000}})",
                 "{}");
    EXPECT_TRUE(End([this](Done done) {
                    content->Renew(&LevelSettings::gameplayPricing, [done] { done({}); });
                }).Success());
    const auto& pricing = content->GameContent(&LevelSettings::gameplayPricing);
    EXPECT_EQ(pricing.data->gameContinuePrice, 600);
    EXPECT_FALSE(pricing.data->active) << "what is wrong may have been switched off for that";
    EXPECT_EQ(pricing.nextUpdateAt, 1'800'000'000'000);
}

TEST_F(GameContentFeatureTest, OneFeatureIsHandedToItsCallerOnly) {
    ASSERT_TRUE(SignIn().Success());
    FeatureData<GameplayPricingData> got;
    const auto ask = [&](const std::string& name) {
        return End([&](Done done) {
            content->FetchFeatureData<GameplayPricingData>(name, [&got, done](const auto& response) {
                got = response.Data;
                done(response);
            });
        });
    };
    EXPECT_TRUE(ask("gameplayPricing").Success());
    EXPECT_EQ(got.data->gameContinuePrice, 600);
    EXPECT_FALSE(content->GameContent(&LevelSettings::gameplayPricing).data);
    EXPECT_TRUE(ask("unheardOf").Failed());
    server.Serve(R"({"gameplayPricing": {"error": "busy"}})", "{}");
    EXPECT_TRUE(ask("gameplayPricing").Failed()) << "it is asked again";
}

TEST_F(GameContentFeatureTest, AServerThatIsLateWithTheNextCycleIsAskedEverMoreRarely) {
    ASSERT_TRUE(SignIn().Success());
    ASSERT_TRUE(Fetch().Success());
    ContentCycle cycle;
    int answers = 0, seconds = 0;
    const std::function<void()> follow = [&] {
        cycle.Follow(&LevelSettings::gameplayPricing, *content, core.timers, [&] {
            ++answers;
            follow();
        });
    };
    std::vector<int> asked;
    for (follow(); seconds < 600; ++seconds) {
        follow();  // as each level that is won does
        core.Step(1);
        if (client.IsBusy()) asked.push_back(seconds + 1);
        while (client.IsBusy()) {
            client.Wait(2);
            client.Poll();
        }
    }
    EXPECT_GE(asked.size(), 6u) << "after 5, 10, 20 ... seconds or a little less";
    EXPECT_LE(asked.size(), 7u);
    EXPECT_EQ(answers, std::ssize(asked));
}

TEST_F(GameContentFeatureTest, TestersReadWhatItIsMadeOf) {
    ASSERT_TRUE(SignIn().Success());
    std::string told;
    const Subscription logs = Debugger::OnLogReceived.Add([&](std::string_view line, std::string_view) {
        if (line.starts_with("Game Content")) told += line;
    });
    content->Commands().front().run("");
    for (int i = 0; i < 2000 && told.empty(); ++i) {
        client.Wait(2);
        client.Poll();
        core.Step(0.002f);
    }
    EXPECT_EQ(told, "Game Content Schema: \none map of features");
}

TEST_F(GameContentFeatureTest, TriggersFireEveryFiftyLevels) {
    EXPECT_TRUE(content->CheckUiTrigger(UiTriggerType::rateUs, true));
    ASSERT_TRUE(SignIn().Success());
    ASSERT_TRUE(Fetch().Success());
    for (const auto& [level, isFiring] :
         {std::pair(19, true), {20, true}, {21, false}, {30, false}, {69, false}, {70, true}, {120, true}}) {
        SCOPED_TRACE(level);
        UserStateData record;
        record.currentLevel = level;
        core.preferences.SetText("Vantrel_UserSate", ToJson(record));
        user->LoadUserData({});
        EXPECT_EQ(content->CheckUiTrigger(UiTriggerType::rateUs, true), isFiring);
    }
    EXPECT_FALSE(content->CheckUiTrigger(UiTriggerType::moveToLobby, false));
}

TEST_F(GameContentFeatureTest, WhatIsOpenDependsOnTheSwitchAndTheLevel) {
    EXPECT_FALSE(content->IsOpen(true, 0)) << "there is no player yet";
    core.preferences.SetText("Vantrel_UserSate", R"({"currentLevel":20})");
    user->LoadUserData({});
    const BaseGameContentFeature on{true, 20}, early{true, 21}, off{false, 1};
    EXPECT_TRUE(content->IsOpen(&on));
    EXPECT_FALSE(content->IsOpen(&early));
    EXPECT_FALSE(content->IsOpen(&off));
    EXPECT_FALSE(content->IsOpen(nullptr));
}

TEST(WillBeUnlockedTest, TellsThirtyLevelsAhead) {
    const BaseGameContentFeature on{true, 40}, off{false, 40}, open{true, 0};
    const struct {
        const BaseGameContentFeature* content;
        int level;
        bool isSoon;
        int left, threshold;
    } cases[] = {{&on, 9, false, 31, 30},  {&on, 10, true, 30, 30}, {&on, 39, true, 1, 30},
                 {&on, 40, false, 0, 0},   {&off, 39, false, 0, 0}, {&open, 1, false, 0, 0},
                 {nullptr, 1, false, 0, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        int left = -1, threshold = -1;
        EXPECT_EQ(WillBeUnlocked(c.content, c.level, left, threshold), c.isSoon);
        EXPECT_EQ(left, c.left);
        EXPECT_EQ(threshold, c.threshold);
    }
}

}  // namespace
}  // namespace vantrel
