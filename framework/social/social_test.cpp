#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <turbojpeg.h>

#include <optional>

#include "engine/net/http_client.h"
#include "engine/records/json.h"
#include "engine/render/picture.h"
#include "engine/storage/protected_storage.h"
#include "framework/core/enum_names.h"
#include "framework/net/http_service.h"
#include "framework/social/facebook_service.h"
#include "framework/social/social_network.h"
#include "standin/social_server.h"
#include "test_support/core_services.h"
#include "test_support/full_disk.h"
#include "test_support/log_recorder.h"
#include "test_support/small_server.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

constexpr char People[] = R"({"app": {"id": "vantrel", "name": "Vantrel"}, "people": [
    {"id": "1", "name": "Robin"}, {"id": "2", "name": "Mila"}, {"id": "3", "name": "Jonas"}]})";

class NotedEvents : public IAnalyticsService {
public:
    void Emit(EventName name, EventCategory category, Value::Map properties) override {
        noted += std::string(EnumName(name)) + " " + std::string(EnumName(category));
        for (const auto& [key, value] : properties) noted += " " + ToJson(value);
        noted += "; ";
    }
    void Emit(std::string, EventCategory, Value::Map) override {}
    void SetProvider(std::shared_ptr<IAnalyticsProvider>) override {}

    std::string noted;
};

/// One run of the game with a friends network.
struct SocialRun {
    SocialRun(const std::string& network, ProtectedStorage& credentials, const std::string& config = {}) {
        core.assets.data["config/production/HTTPServiceConfig"] = "{}";
        core.assets.data["config/production/FacebookConfig"] =
            R"({"AppID": "vantrel", "GraphUrl": "{social}", "ProductUrl": "shop/{0}")" + config + "}";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        events = &core.services.Inject<IAnalyticsService>(std::make_shared<NotedEvents>());
        auto sdk = std::make_unique<SocialNetwork>(
            client,
            [this](const std::string& page, const std::string& who, std::function<void(bool)> answer) {
                pages.push_back(page + ": " + who);
                answer(isWilling);
            },
            [this](std::function<void()> goOn) { core.timers.StartTimerMs(1, std::move(goOn)); });
        facebook = &core.services.Inject<FacebookService>(
            std::make_shared<FacebookService>(std::move(sdk), credentials, network));
    }

    /// What it reports, in the end.
    template <class T>
    T Await(const std::function<void(std::function<void(const T&)>)>& ask) {
        std::optional<T> answer;
        ask([&answer](const T& given) { answer = given; });
        for (int i = 0; i < 2000 && !answer; ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
        EXPECT_TRUE(answer);
        return answer.value_or(T());
    }
    Result Initialize() {
        return Await<Result>([this](auto done) { facebook->InitializeFacebookSDK(done); });
    }
    Result Login(std::vector<std::string> permissions = {}) {
        return Await<Result>([&](auto done) { facebook->Login(done, permissions); });
    }

    HttpClient client;
    CoreServices core;
    NotedEvents* events = nullptr;
    FacebookService* facebook = nullptr;
    std::vector<std::string> pages;
    bool isWilling = true;
};

TEST(FacebookServiceTest, WhoSaysYesStaysLoggedInUntilTheyLogOut) {
    const TempFolder data;
    const LogRecorder log;
    std::string tokens;
    {
        const SocialServer network(People, data.path);
        ProtectedStorage credentials(data.path / "credentials.json");
        SocialRun run(network.Address(), credentials);
        EXPECT_TRUE(run.Initialize().Success());
        EXPECT_FALSE(run.facebook->IsLoggedIn());
        EXPECT_EQ(run.facebook->fbuid(), "");
        run.isWilling = false;
        const Result refusal = run.Login();
        EXPECT_TRUE(refusal.Canceled() && refusal.Failed());
        EXPECT_FALSE(run.facebook->IsLoggedIn());
        run.isWilling = true;
        EXPECT_TRUE(run.Login().Success());
        EXPECT_EQ(run.facebook->fbuid(), "1");
        EXPECT_THAT(run.pages, testing::ElementsAre("login: Robin", "login: Robin"));
        EXPECT_EQ(run.events->noted,
                  R"(fb_sdk_init intent "init" false; fb_sdk_init completed "init" true; )"
                  R"(fb_sdk_init intent "login" false; fb_sdk_init failed "login" false; )"
                  R"(fb_sdk_init intent "login" false; fb_sdk_init completed "login" true; )");
        tokens = credentials.Read("facebookAccessToken");
    }
    const SocialServer network(People, data.path);
    ProtectedStorage credentials(data.path / "credentials.json");
    SocialRun run(network.Address(), credentials);
    EXPECT_EQ(run.facebook->fbuid(), "1") << "before the network is asked";
    EXPECT_TRUE(run.Initialize().Success());
    EXPECT_TRUE(run.facebook->ValidatedAndRefreshed());
    const std::string renewed = credentials.Read("facebookAccessToken");
    EXPECT_NE(renewed, tokens);
    run.facebook->Logout();
    EXPECT_FALSE(run.facebook->IsLoggedIn());
    for (const std::string& token : {tokens, renewed}) {
        ASSERT_FALSE(token.empty());
        for (const auto& line : log.lines) EXPECT_EQ(line.message.find(token), std::string::npos);
    }
}

TEST(FacebookServiceTest, ANetworkThatCantWriteLeavesThePlayerLoggedIn) {
    const TempFolder data;
    const LogRecorder log;
    ProtectedStorage credentials;
    for (const bool isDiskFull : {false, true, false}) {
        std::optional<FullDisk> disk;
        if (isDiskFull) disk.emplace(data.path / "social.json");
        const SocialServer network(People, data.path);
        SocialRun run(network.Address(), credentials);
        EXPECT_EQ(run.Initialize().Success(), !isDiskFull);
        EXPECT_TRUE(run.facebook->IsLoggedIn() || run.Login().Success());
        EXPECT_EQ(run.pages.size(), credentials.Has("asked") ? 0u : 1u);
        credentials.Keep("asked", "once");
    }
}

TEST(FacebookServiceTest, ATokenThatTheNetworkForgotIsForgottenHereToo) {
    const LogRecorder log;
    const SocialServer network(People, {});
    ProtectedStorage credentials;
    credentials.Keep("facebookUserId", "1");
    credentials.Keep("facebookAccessToken", "of another time");
    SocialRun unchecked(network.Address(), credentials, R"(, "ValidateToken": false)");
    EXPECT_TRUE(unchecked.Initialize().Success());
    EXPECT_TRUE(unchecked.facebook->IsLoggedIn());
    SocialRun run(network.Address(), credentials);
    EXPECT_TRUE(run.Initialize().Failed());
    EXPECT_TRUE(run.facebook->Initialized()) << "and can log in anew";
    EXPECT_FALSE(run.facebook->IsLoggedIn());
}

TEST(FacebookServiceTest, AYesThatTheNetworkNotesLateIsStillAYes) {
    const LogRecorder log;
    int pending = 4;
    std::string address;
    const SmallServer network([&](const std::string& request) {
        const bool isStatus = request.starts_with("POST /device/login_status");
        const std::string answer = !isStatus       ? R"({"id": "1", "verification_uri": ")" + address + "\"}"
                                   : pending-- > 0 ? R"({"status": "pending"})"
                                                   : R"({"access_token": "t"})";
        return "200 OK\r\nContent-Length: " + std::to_string(answer.size()) + "\r\n\r\n" + answer;
    });
    address = network.url;
    ProtectedStorage credentials;
    SocialRun run(network.url, credentials);
    ASSERT_TRUE(run.Initialize().Success());
    EXPECT_TRUE(run.Login().Success());
    EXPECT_EQ(run.pages.size(), 1u) << "the player is asked once";
    run.facebook->Logout();
    pending = 1000;
    const Result failure = run.Login();
    EXPECT_TRUE(failure.Failed() && !failure.Canceled());
}

TEST(FacebookServiceTest, TroubleIsToldInTheNetworksWords) {
    const LogRecorder log;
    const SocialServer network(People, {}, SocialServer::Answer::fail);
    ProtectedStorage credentials;
    SocialRun run(network.Address(), credentials);
    ASSERT_TRUE(run.Initialize().Success());
    const Result failure = run.Login();
    EXPECT_THAT(failure.Messages(), testing::ElementsAre("The network is out of order."));
    EXPECT_FALSE(failure.Canceled());
    EXPECT_TRUE(run.pages.empty());
    const std::string withoutKey = network.Address().substr(0, network.Address().rfind('/'));
    for (const std::string& address :
         {std::string("http://127.0.0.1:1"), withoutKey, std::string("http://friends.example")}) {
        SocialRun lost(address, credentials);
        EXPECT_TRUE(lost.Initialize().Failed());
        EXPECT_FALSE(lost.facebook->Initialized());
    }
    SocialRun off(network.Address(), credentials, R"(, "IsEnabled": false)");
    EXPECT_TRUE(off.Initialize().Failed());
    EXPECT_FALSE(off.facebook->Initialized());
}

TEST(FacebookServiceTest, KnowsThePlayerAndTheirFriends) {
    const LogRecorder log;
    const SocialServer network(People, {}, SocialServer::Answer::accept);
    ProtectedStorage credentials;
    SocialRun run(network.Address(), credentials, R"(, "IsShareEnabled": true)");
    using Name = std::optional<std::string>;
    using Names = std::optional<std::vector<std::string>>;
    const auto name = [&](bool useCache) {
        return run.Await<Name>([&](auto done) { run.facebook->GetUsername(done, useCache); });
    };
    ASSERT_TRUE(run.Initialize().Success());
    EXPECT_EQ(name(true), std::nullopt) << "of a guest";
    ASSERT_TRUE(run.Login().Success());
    EXPECT_EQ(name(false), "Robin");
    EXPECT_EQ(run.Await<Names>([&](auto done) { run.facebook->GetFriendsPlayingThisGame(done, false); }),
              (std::vector<std::string>{"Mila", "Jonas"}));
    using Answer = ResultOf<Value>;
    EXPECT_TRUE(run.Await<Answer>([&](auto done) { run.facebook->FacebookGameRequest("Come!", "", done); })
                    .Success());
    EXPECT_TRUE(
        run.Await<Answer>([&](auto done) { run.facebook->Share("a link", "b", "c", "", done); }).Success());
    EXPECT_THAT(run.events->noted, testing::EndsWith(R"(fb_share completed "a link" "b" "c"; )"));
    run.facebook->Logout();
    EXPECT_TRUE(run.Await<Answer>([&](auto done) { run.facebook->Purchase("coins", "7", done); }).Failed());
    EXPECT_EQ(name(true), std::nullopt) << "nothing is left of who has logged out";
}

/// A photograph, as networks send them.
std::string GreyJpeg() {
    const std::vector<uint8_t> pixels(8 * 8 * 4, 100);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    const tjhandle encoder = tjInitCompress();
    tjCompress2(encoder, pixels.data(), 8, 0, 8, TJPF_RGBA, &bytes, &size, TJSAMP_444, 90, 0);
    const std::string file(reinterpret_cast<char*>(bytes), size);
    tjFree(bytes);
    tjDestroy(encoder);
    return file;
}

TEST(FacebookServiceTest, AFaceIsLoadedOnceAndASmallerOneServes) {
    const LogRecorder log;
    std::string asked;
    int largest = 64;
    const SmallServer network([&](const std::string& request) {
        const int side = std::atoi(request.c_str() + request.find("width=") + 6);
        asked += std::to_string(side) + " ";
        if (side > largest) return std::string("404 Not Found\r\nContent-Length: 0\r\n\r\n");
        const std::string face = side == 256 ? GreyJpeg() : EncodePng({{1, 1}, {1, 2, 3, 255}});
        return "200 OK\r\nContent-Length: " + std::to_string(face.size()) + "\r\n\r\n" + face;
    });
    ProtectedStorage credentials;
    SocialRun run(network.url, credentials);
    using Size = FacebookProfilePictureResolution;
    using Face = ProfilePictures::FacePtr;
    int answers = 0;
    const auto load = [&](const char* who) {
        run.facebook->GetProfilePicture(who, Size::High, [&](const Face&) { ++answers; });
        return run.Await<Face>([&](auto done) { run.facebook->GetProfilePicture(who, Size::High, done); });
    };
    ASSERT_TRUE(load("1"));
    EXPECT_EQ(load("1")->pixels, (std::vector<uint8_t>{1, 2, 3, 255}));
    EXPECT_EQ(asked, "256 128 64 ");
    EXPECT_TRUE(run.facebook->GetAnyCachedProfilePicture("1"));
    largest = 0;
    EXPECT_FALSE(load("2"));
    EXPECT_FALSE(run.facebook->GetAnyCachedProfilePicture("2"));
    largest = 256;
    ASSERT_TRUE(load("2")) << "a later request tries again";
    EXPECT_EQ(load("2")->size, (Vec2i{8, 8}));
    EXPECT_NEAR(load("2")->pixels[0], 100, 2);
    EXPECT_EQ(answers, 6);
}

}  // namespace
}  // namespace vantrel
