#include "game/player/login/login_service.h"

#include <gtest/gtest.h>

#include "engine/base/thread_injector.h"
#include "engine/device/device.h"
#include "engine/records/json.h"
#include "framework/attribution/apps_flyer_service.h"
#include "framework/attribution/deep_link_service.h"
#include "framework/attribution/local_attribution.h"
#include "framework/core/client_version_utils.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "framework/social/facebook_service.h"
#include "framework/social/social_network.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/player/user/user_state_feature.h"
#include "standin/game_server.h"
#include "standin/social_server.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

constexpr char Addresses[] = R"("_signInUrl":"{server}/signin","_featuresUrl":"{server}/features")";

/// What the game's server would hear of where the player came from.
struct Origins : IBIAnalyticsService {
    void Emit(BIAnalyticsEvent name, EventCategory category, Value::Map properties) override {
        if (name == BIAnalyticsEvent::appsflyer_conversion_data && category == EventCategory::completed)
            told += ToJson(Value(std::move(properties)));
    }
    void AddCurrencyProperties(CurrencyFlowType, const Items&, Value::Map&) const override {}
    std::string told;
};

/// One run of the game, up to the sign-in.
struct GameRun {
    GameRun(const std::filesystem::path& data, const std::string& server, const std::string& config = {},
            const std::string& link = "vantrel://open")
        : device({.data = data, .content = {}}, {"--size", "550x1200", link}),
          installation(data.empty() ? data : data / "installation.json"),
          credentials(data.empty() ? data : data / "credentials.json") {
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
        core.assets.data["config/production/LoginServiceConfig"] = "{" + config + Addresses + "}";
        core.assets.data["config/production/AppsFlyerConfig"] = "{}";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        core.services.Inject<DeepLinkService>(std::make_shared<DeepLinkService>(device)).Start();
        core.services.Inject<AppsFlyerService>(std::make_shared<AppsFlyerService>(
            std::make_shared<LocalAttribution>(device, installation, frames)));
        origins = std::make_shared<Origins>();
        core.services.Inject<IBIAnalyticsService>(origins);
        auto& features = core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        login = &core.services.Inject<LoginService>(
            std::make_shared<LoginService>(device, core.preferences, credentials, server));
        features.InitFeatures();
    }

    Result Login() {
        std::optional<Result> end;
        bool isTold = false;
        const Subscription told = login->OnLoginComplete.Add([&](const Result&) { isTold = !end; });
        login->Login([&](const Result& result) { end = result; });
        for (int i = 0; i < 2000 && !end; ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
        EXPECT_TRUE(isTold) << "all others hear of it before the caller";
        return end.value_or(Result::Failure("no answer"));
    }

    HttpClient client;
    ThreadInjector frames;
    Device device;
    Preferences installation;
    ProtectedStorage credentials;
    CoreServices core;
    std::shared_ptr<Origins> origins;
    LoginService* login = nullptr;
};

TEST(LoginServiceTest, APlayerStaysTheSameAndTheirSecretsOutOfTheLog) {
    const TempFolder data;
    const LogRecorder log;
    LoginData first;
    {
        const GameServer server("{}", data.path);
        GameRun run(data.path, server.Address());
        EXPECT_FALSE(run.login->TryGetSavedUserId());
        ASSERT_TRUE(run.Login().Success());
        first = run.login->LoginData();
        EXPECT_FALSE(run.login->IsOffline());
        EXPECT_FALSE(first.key.empty() || first.token.empty());
        EXPECT_FALSE(run.core.preferences.Has("login_data_production")) << "others can read the settings";
    }
    const GameServer server("{}", data.path);
    GameRun run(data.path, server.Address());
    EXPECT_EQ(run.login->TryGetSavedUserId(), first.userId);
    ASSERT_TRUE(run.Login().Success());
    EXPECT_EQ(run.login->LoginData().userId, first.userId);
    EXPECT_EQ(run.login->LoginData().key, first.key);
    EXPECT_NE(run.login->LoginData().token, first.token);
    for (const std::string& secret : {first.key, first.token, run.login->LoginData().token}) {
        for (const auto& line : log.lines) EXPECT_EQ(line.message.find(secret), std::string::npos);
    }
    run.login->ForgetPlayer();
    ASSERT_TRUE(run.Login().Success());
    EXPECT_NE(run.login->LoginData().userId, first.userId);
}

TEST(LoginServiceTest, TellsTheServerWhoIsComing) {
    std::string received;
    Value answer;
    answer["token"] = "a token";
    answer["userId"] = "7c0ffee";
    answer["signupTimestamp"] = -1e300;  // it is only shown, and must not cost the key
    const SmallServer server([&](const std::string& request) {
        received = request;
        const std::string body = ToMessagePack(answer);
        return "200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    });
    const TempFolder data;
    const auto signIn = [&](const std::string& link) {
        GameRun run(data.path, server.url, R"("_defaultInviterId":"NOBODY",)", link);
        EXPECT_TRUE(run.Login().Success());
        EXPECT_EQ(received.find("Authorization"), std::string::npos);
        LoginRequest request;
        EXPECT_TRUE(FromMessagePack(received.substr(received.find("\r\n\r\n") + 4), request));
        return request;
    };
    const LoginRequest first = signIn("vantrel://invite?deep_link_value=FRIEND");
    EXPECT_EQ(first.type, "afid");
    EXPECT_EQ(first.identifier.size(), 36u);
    EXPECT_EQ(first.session.legacyUserId, 0);
    EXPECT_EQ(first.session.clientVersion, ClientVersionUtils::Version(Device({}, {}).ApplicationVersion()));
    EXPECT_EQ(first.inviterId, "FRIEND");

    answer["userId"] = "7";
    EXPECT_EQ(signIn("").session.legacyUserId, 0) << "player 7 is somebody else";

    answer["key"] = "a key";
    const LoginRequest withoutKey = signIn("vantrel://freebie?deep_link_value=GIFT");
    EXPECT_EQ(withoutKey.type, "afid");
    EXPECT_EQ(withoutKey.identifier, first.identifier);
    EXPECT_EQ(withoutKey.session.legacyUserId, 7);
    EXPECT_EQ(withoutKey.inviterId, "NOBODY");

    answer["key"] = "";  // which leaves the old one as it is
    for (int i = 0; i < 2; ++i) {
        const LoginRequest withKey = signIn("");
        EXPECT_EQ(withKey.type, "key");
        EXPECT_EQ(withKey.identifier, "a key");
        EXPECT_EQ(withKey.session.legacyUserId, 0);
    }
}

TEST(LoginServiceTest, AKnownPlayerCanPlayWithoutTheServer) {
    using Trouble = GameServer::Trouble;
    const TempFolder data;
    GameServer server("{}", data.path);
    LoginData known;
    for (const Trouble trouble : {Trouble::Cut, Trouble::Broken, Trouble::Failing, Trouble::Empty}) {
        SCOPED_TRACE(static_cast<int>(trouble));
        server.SetTrouble(trouble);
        const TempFolder nobody;
        GameRun stranger(nobody.path, server.Address());
        EXPECT_TRUE(stranger.Login().Failed());
        EXPECT_EQ(stranger.login->LoginData().userId, "0");

        if (known.key.empty()) {
            server.SetTrouble(Trouble::None);
            GameRun run(data.path, server.Address());
            ASSERT_TRUE(run.Login().Success());
            known = run.login->LoginData();
            server.SetTrouble(trouble);
        }
        GameRun run(data.path, server.Address());
        EXPECT_TRUE(run.Login().Success());
        EXPECT_TRUE(run.login->IsOffline());
        EXPECT_EQ(ToJson(run.login->LoginData()), ToJson(known));
        GameRun strict(data.path, server.Address(), R"("_isOfflineModeAllowed":false,)");
        EXPECT_TRUE(strict.Login().Failed());
    }
}

TEST(LoginServiceTest, EachAttemptTellsWhereThePlayerCameFrom) {
    const TempFolder data;
    GameServer server("{}", data.path);
    server.SetTrouble(GameServer::Trouble::Empty);
    GameRun run(data.path, server.Address(), {}, "vantrel://invite?deep_link_value=FRIEND");
    EXPECT_TRUE(run.Login().Failed());
    EXPECT_EQ(run.origins->told, "") << "nobody knows yet";
    run.frames.InvokeFromMainThread();
    const std::string once = run.origins->told;
    EXPECT_NE(once.find(R"("deep_link_value":"FRIEND")"), std::string::npos);
    server.SetTrouble(GameServer::Trouble::None);
    EXPECT_TRUE(run.Login().Success());
    EXPECT_EQ(run.origins->told, once + once);
}

TEST(LoginServiceTest, TheGameStartsWhateverTheFriendsNetworkAnswers) {
    using Answer = SocialServer::Answer;
    constexpr char people[] = R"({"app": {"id": "vantrel"}, "people": [{"id": "1", "name": "Robin"}]})";
    struct Case {
        const char* what;
        Answer answer;
        LoginMethod next, nextOfMembers;  ///< how the next start signs in
    };
    constexpr auto none = LoginMethod::None, member = LoginMethod::Facebook;
    for (const auto& [what, answer, next, nextOfMembers] :
         {Case{"accepted", Answer::accept, member, member},
          Case{"the player says no", Answer::cancel, none, none},
          Case{"out of order", Answer::fail, none, member},
          Case{"nobody there", Answer::Asked, none, member}}) {
        SCOPED_TRACE(what);
        const TempFolder data;
        const GameServer server("{}", data.path);
        const SocialServer network(people, {}, answer);
        const std::string address = answer == Answer::Asked ? "http://127.0.0.1:1" : network.Address();
        const auto signIn = [&](GameRun& run) {
            run.core.preferences.SetInt("LastLoginMethod", static_cast<int>(LoginMethod::Facebook));
            run.core.assets.data["config/production/FacebookConfig"] =
                R"({"AppID": "vantrel", "GraphUrl": "{social}"})";
            run.core.services.Inject<FacebookService>(std::make_shared<FacebookService>(
                std::make_unique<SocialNetwork>(run.client, SocialNetwork::ShowPage(),
                                                SocialNetwork::Pause()),
                run.credentials, address));
            return run.Login();
        };
        GameRun run(data.path, server.Address());
        EXPECT_TRUE(signIn(run).Success());
        EXPECT_FALSE(run.login->IsOffline()) << "the game's own server has answered";
        EXPECT_EQ(run.login->GetLastLoginMethod(), next);
        EXPECT_EQ(run.core.preferences.GetText("LoginFacebookUserId"), answer == Answer::accept ? "1" : "");

        const TempFolder other;
        GameRun known(other.path, server.Address());
        known.core.preferences.SetText("LoginFacebookUserId", "1");
        EXPECT_TRUE(signIn(known).Success());
        EXPECT_EQ(known.login->GetLastLoginMethod(), nextOfMembers);
    }
}

TEST(LoginServiceTest, TheTokenTravelsEncryptedOrNotAtAll) {
    const LogRecorder log;
    EXPECT_EQ(GameRun({}, "https://garden.example").login->FeaturesUrl(), "https://garden.example/features");
    EXPECT_EQ(GameRun({}, "http://garden.example").login->FeaturesUrl(), "");
}

}  // namespace
}  // namespace vantrel
