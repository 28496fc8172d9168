#include "game/player/realtime/ably_service.h"

#include <gtest/gtest.h>

#include <atomic>
#include <mutex>

#include "engine/device/device.h"
#include "engine/net/http_client.h"
#include "framework/core/feature_resolver.h"
#include "framework/net/http_service.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"
#include "standin/channel_subscriber.h"
#include "test_support/core_services.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

Value Saying(const std::string& name, Value data) {
    return Value::Map{{"name", name}, {"data", std::move(data)}};
}

/// Somebody who has signed in, and a server whose channels the test fills.
class AblyServiceTest : public testing::Test {
protected:
    AblyServiceTest() {
        core.assets.data["config/production/AblyServiceConfig"] =
            R"({"_authCallbackPath":"{server}/token","_realtimeUrl":"{server}/news"})";
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
        core.assets.data["config/production/LoginServiceConfig"] = "{}";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        core.services.Inject<LoginService>(std::make_shared<LoginService>(
            device, core.preferences, core.credentials, "http://127.0.0.1:" + std::to_string(server.Port())));
        realtime = &core.services.Inject<AblyService>(std::make_shared<AblyService>());
    }
    ~AblyServiceTest() override { core.services.DisposeAllServices(); }

    void Connect() {
        bool isDone = false;
        realtime->Connect([&](const Result& result) { isDone = result.Success(); });
        EXPECT_TRUE(isDone) << "nobody may wait for it";
    }
    /// Until it is so, or for ten seconds.
    void Play(const std::function<bool()>& isEnough) {
        for (int i = 0; i < 5000 && !isEnough(); ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
    }
    SmallHttpServer::Reply GiveToken(const SmallHttpServer::Request&) {
        ++tokens;
        if (tokenTime.IsNone() || tokens == failedToken) return {.status = 500};
        return {
            .body = ToMessagePack(Value(Value::Map{
                {"capability", Value::Map()}, {"timestamp", tokenTime}, {"mac", std::to_string(tokens)}}))};
    }
    ChannelSubscriber::Look Admit(const Value& token) {
        const std::lock_guard hold(lock);
        shown.emplace_back(token.Find("mac")->Text());
        if (isFirstRefused && shown.size() == 1) return {};
        return [this](const std::string& channel) {
            const std::lock_guard holdToo(lock);
            return channels[channel];
        };
    }
    bool IsHeard(const std::string& channel) {
        const std::lock_guard hold(lock);
        return channels.contains(channel);
    }
    void Put(const std::string& channel, Value message) {
        const std::lock_guard hold(lock);
        channels[channel].push_back(std::move(message));
    }

    std::mutex lock;
    Value tokenTime = 1.5;
    std::atomic<int> tokens = 0;
    int failedToken = 0;  ///< which one the server owes
    bool isFirstRefused = false;
    std::vector<std::string> shown;
    std::map<std::string, Value::List> channels;
    SmallHttpServer server{
        [this](const auto& request) { return GiveToken(request); },
        [this](const auto&) {
            return std::make_unique<ChannelSubscriber>([this](const Value& token) { return Admit(token); });
        }};
    const TempFolder data;
    Device device{{data.path, {}}, {}};
    HttpClient client;
    CoreServices core;
    AblyService* realtime = nullptr;
};

TEST_F(AblyServiceTest, HearsItsChannelsUntilItLeavesThem) {
    std::string heard;
    const auto note = [&](const AblyService::Message& message) { heard += message.data.Text(); };
    Connect();
    Subscription first = realtime->SubscribeToChannel("board", "update", note);
    const Subscription other = realtime->SubscribeToChannel("board", "other", note);
    Play([&] { return IsHeard("board"); });
    Put("board", Saying("update", "a"));
    Put("board", Saying("update", "b"));
    Put("elsewhere", Saying("update", "x"));
    Play([&] { return heard.size() >= 2; });
    first = realtime->SubscribeToChannel("board", "update", note);
    Put("board", Saying("update", "c"));
    Play([&] { return heard.size() >= 3; });
    first.End();
    Put("board", Saying("update", "x"));
    Put("board", Saying("other", "d"));
    Play([&] { return heard.size() >= 4; });
    EXPECT_EQ(heard, "abcd");
}

TEST_F(AblyServiceTest, ComesBackWithAFreshToken) {
    isFirstRefused = true;
    failedToken = 2;
    std::string heard;
    int returns = 0;
    const Subscription back = realtime->OnReconnected.Add([&] { ++returns; });
    const Subscription listening = realtime->SubscribeToChannel(
        "board", "update", [&](const AblyService::Message& message) { heard += message.data.Text(); });
    Connect();
    Play([&, frames = 0]() mutable { return tokens > 0 && ++frames > 200; });
    EXPECT_EQ(tokens, 1) << "one that lies for minutes is refused, too";
    EXPECT_EQ(returns, 0);
    Play([&] {
        core.Step(0.2f);  // it waits up to 20 seconds, and then up to 40
        return IsHeard("board");
    });
    Put("board", Saying("update", "a"));
    Play([&] { return !heard.empty(); });
    EXPECT_EQ(heard, "a");
    EXPECT_EQ(shown, (std::vector<std::string>{"1", "3"}));
    EXPECT_EQ(returns, 1);
}

TEST_F(AblyServiceTest, OpensNothingWithoutAToken) {
    for (const Value& time : {Value(), Value(5)}) {
        tokenTime = time;
        tokens = 0;
        Connect();
        Play([&, frames = 0]() mutable { return tokens > 0 && ++frames > 100; });
        EXPECT_GT(tokens, 0);
        EXPECT_TRUE(shown.empty());
    }
}

TEST_F(AblyServiceTest, ReadsOnlyWhatFits) {
    const Value letter = Saying("gift", 1);
    const auto read = [&](const Value& data, bool isInside) {
        AblyService::Message result;  // any record does
        const AblyService::Message message{.channel = {}, .name = {}, .data = data};
        const bool isRead = isInside ? realtime->TryParseMessageData(message, result)
                                     : realtime->TryParseMessage(message, result);
        EXPECT_EQ(isRead, result.name == "gift");
        return isRead;
    };
    EXPECT_TRUE(read(letter, false));
    EXPECT_TRUE(read(Value::Map{{"data", letter}}, true));
    EXPECT_FALSE(read(letter, true));
    for (const Value& wrong : {Value(), Value("gift"), Value(Value::List{letter})}) {
        EXPECT_FALSE(read(wrong, false));
        EXPECT_FALSE(read(Value::Map{{"data", wrong}}, true));
    }
}

}  // namespace
}  // namespace vantrel
