#include <gtest/gtest.h>

#include <mutex>

#include "framework/core/debugger.h"
#include "framework/net/http_service.h"
#include "framework/net/internet_connection_service.h"
#include "framework/net/network_utils.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"
#include "test_support/small_server.h"

namespace vantrel {
namespace {

struct Fruit {
    std::string name;
    int count = 0;
};
BOOST_DESCRIBE_STRUCT(Fruit, (), (name, count))

class HTTPServiceTest : public testing::Test {
protected:
    HTTPService& Start(const std::string& config) {
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":)" + config + "}";
        return core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
    }
    void Until(const std::function<bool()>& condition) {
        for (int i = 0; i < 2000 && !condition(); ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
        EXPECT_TRUE(condition());
    }

    CoreServices core;
    HttpClient client;
};

TEST_F(HTTPServiceTest, RecordsTravelInBothFormats) {
    std::string seen;
    const SmallServer server([&](const std::string& request) {
        seen = request;
        const std::string body = request.substr(request.find("\r\n\r\n") + 4);
        return "200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    });
    HTTPService& http = Start(R"({"TimeoutMS":5000,"Headers":{"X-Game":"v"}})");
    for (const HTTPDataFormats format : {HTTPDataFormats::JSON, HTTPDataFormats::MsgPack}) {
        HTTPRequestConfig config = http.GetBasicConfig();
        config.HttpDataFormat = format;
        Fruit got;
        http.Post<Fruit, Fruit>(server.url, {"peach", 3}, [&](const auto& reply) { got = reply.Data; },
                                {.requestConfig = config, .queryData = {{"a b", "&"}}});
        Until([&] { return got.count == 3; });
        EXPECT_EQ(got.name, "peach");
        EXPECT_NE(seen.find("POST /?a%20b=%26 "), std::string::npos);
        EXPECT_NE(seen.find("X-Game: v"), std::string::npos);
        EXPECT_NE(seen.find(format == HTTPDataFormats::JSON ? "application/json" : "application/msgpack"),
                  std::string::npos);
    }
}

TEST_F(HTTPServiceTest, RetriesThenTellsTheReason) {
    std::atomic<int> asked = 0;
    const SmallServer server([&](const std::string& request) {
        ++asked;
        if (request.find("GET /broken") == 0) return "200 OK\r\n\r\n{\"name\":\"half\"";
        if (request.find("GET /empty") == 0) return "204 No Content\r\n\r\n";
        return "404 Not Found\r\nContent-Length: 0\r\n\r\n";
    });
    const LogRecorder log;
    HTTPService& http = Start(R"({"TimeoutMS":5000,"RetryCount":2,"RetryDelay":20,"Backoff":2})");
    std::vector<int> codes;
    const auto note = [&](const APIResponse<Fruit>& reply) {
        codes.push_back(reply.Success() ? 0 : reply.ErrorCode());
        EXPECT_EQ(reply.Data.name, "");
    };
    http.Get<Fruit>(server.url + "/nothing", note);
    Until([&] { return codes.size() == 1; });
    EXPECT_EQ(asked, 3);
    asked = 0;
    http.Get<Fruit>(server.url + "/broken", note);
    Until([&] { return codes.size() == 2; });
    EXPECT_EQ(asked, 3);
    http.Get<Fruit>(server.url + "/empty", note);
    http.DisposeRequest(http.Get<Fruit>(server.url + "/empty", [](const auto&) { FAIL(); }));
    Until([&] { return codes.size() == 3; });
    EXPECT_EQ(codes, (std::vector<int>{404, 1000, 0}));
}

TEST_F(HTTPServiceTest, AFailureIsLoggedWithoutSecretsAndOnWishNotAtAll) {
    const SmallServer server([](const std::string&) { return "404 Not Found\r\nContent-Length: 0\r\n\r\n"; });
    std::string logged;
    const Subscription errors = Debugger::OnErrorReceived.Add(
        [&](std::string_view, std::string_view details, std::string_view) { logged += details; });
    HTTPService& http = Start(R"({"TimeoutMS":5000})");
    const std::string key(32, 'k');
    int ends = 0;
    for (const bool isLogged : {false, true}) {
        HTTPOptions options{
            .requestConfig = http.GetBasicConfig(), .queryData = {{"token", key}}, .progressCallback = {}};
        options.requestConfig->PrintError = isLogged;
        http.GetBytes(
            server.url + "/" + key + "/art~" + key, [&](const auto&) { ++ends; }, options);
        Until([&] { return ends == 1 + isLogged; });
        EXPECT_EQ(logged.empty(), !isLogged);
    }
    EXPECT_TRUE(logged.ends_with("\nurl:" + server.url + "/.../art~" + key)) << logged;
}

TEST_F(HTTPServiceTest, ImportantRequestsOvertakeTheWaitingOnes) {
    std::mutex lock;
    std::string order;
    const SmallServer server([&](const std::string& request) {
        const std::lock_guard guard(lock);
        order += request[5];
        return "200 OK\r\nContent-Length: 0\r\n\r\n";
    });
    HTTPService& http = Start(R"({"TimeoutMS":5000,"MaxConnectionPerServer":1})");
    int ends = 0;
    for (const auto& [path, priority] :
         {std::pair("/1", RequestPriority::Low), std::pair("/2", RequestPriority::Low),
          std::pair("/3", RequestPriority::Low), std::pair("/4", RequestPriority::High)}) {
        http.GetBytes(server.url + path, [&](const auto&) { ++ends; }, {.priority = priority});
    }
    Until([&] { return ends == 4; });
    EXPECT_EQ(order, "1423");
}

TEST_F(HTTPServiceTest, RequestsEndWithTheService) {
    std::atomic<bool> isHeldUp = true;
    const SmallServer server([&](const std::string&) {
        while (isHeldUp) std::this_thread::yield();
        return "200 OK\r\n\r\n";
    });
    HTTPService& http = Start(R"({"TimeoutMS":60000})");
    http.GetBytes(server.url, [](const auto&) { FAIL(); });
    client.Poll();
    core.services.DisposeAllServices();
    client.Poll();
    EXPECT_FALSE(client.IsBusy()) << "the next start would share its connection with the last one";
    isHeldUp = false;
}

TEST_F(HTTPServiceTest, ImpossibleSettingsAreReplacedAndEveryRequestEnds) {
    const LogRecorder log;
    const SmallServer server([](const std::string&) { return "200 OK\r\nContent-Length: 0\r\n\r\n"; });
    HTTPService& http = Start(R"({"TimeoutMS":5000,"MaxConnectionPerServer":0,"RetryCount":-1})");
    std::string ends;
    const auto note = [&](const APIResponse<std::string>& reply) {
        ends += reply.Success() ? "yes " : reply.Messages().front() + " ";
    };
    http.GetBytes(server.url, note);
    Until([&] { return !ends.empty(); });
    http.DebugRequestFailRate = 1;
    http.GetBytes(server.url, note);
    Until([&] { return ends.size() > 4; });
    EXPECT_EQ(ends, "yes Simulated Failure! ");
    HTTPService switchedOff(client);
    switchedOff.GetBytes(server.url, note);
    Until([&] { return ends.ends_with("off "); });
    EXPECT_FALSE(NetworkUtils::IsSecure("http://127.0.0.1.example:80/"));
    EXPECT_TRUE(NetworkUtils::IsSecure("http://127.0.0.1:80/"));
    EXPECT_FALSE(NetworkUtils::IsSecure("http://127.0.0.1:80@example/"));
}

TEST_F(HTTPServiceTest, AfterALongBreakTheNetworkIsCheckedOnce) {
    std::atomic<int> checks = 0;
    const SmallServer server([&](const std::string&) {
        ++checks;
        return "200 OK\r\nContent-Length: 0\r\n\r\n";
    });
    core.assets.data["config/Common/InternetConnectionConfig"] =
        R"({"DebugBlockConnectionCheck":false,"DNS":")" + server.url +
        R"(","ConnectionCheckInterval":10000})";
    InternetConnectionService internet(client);
    internet.Init(core.services, core.configs);
    internet.InitializeConnectionCheck();
    for (const float seconds : {600.f, 0.1f, 0.1f, 0.1f, 10.f}) {
        Until([&] { return !client.IsBusy(); });
        core.Step(seconds);
    }
    Until([&] { return !client.IsBusy(); });
    EXPECT_EQ(checks, 3) << "at the start, after the break, and ten seconds later";
    internet.Dispose();
    core.services.DisposeAllServices();
}

TEST_F(HTTPServiceTest, TheNetworkIsHardlyCheckedWhileServersAnswer) {
    std::atomic<int> checks = 0;
    const SmallServer server([&](const std::string& request) {
        checks += request.starts_with("HEAD ");
        return "200 OK\r\nContent-Length: 0\r\n\r\n";
    });
    core.assets.data["config/Common/InternetConnectionConfig"] =
        R"({"DebugBlockConnectionCheck":false,"DNS":")" + server.url +
        R"(","ConnectionCheckInterval":60000})";
    HTTPService& http = Start(R"({"TimeoutMS":5000})");
    InternetConnectionService internet(client);
    internet.Init(core.services, core.configs);
    internet.InitializeConnectionCheck();
    const auto ask = [&](const std::string& url) {
        Until([&] { return !client.IsBusy(); });
        http.GetBytes(url, {});
        Until([&] { return !client.IsBusy(); });
    };
    for (int i = 0; i < 5; ++i) {
        ask(server.url);
        core.Step(50);
    }
    EXPECT_EQ(checks, 1);
    ask("http://127.0.0.1:1/");
    EXPECT_EQ(checks, 2) << "the network may be gone";
    internet.Dispose();
    core.services.DisposeAllServices();
}

TEST_F(HTTPServiceTest, TheNetworkCountsAsLostOnceNobodyAnswers) {
    core.assets.data["config/Common/InternetConnectionConfig"] =
        R"({"DebugBlockConnectionCheck":false,"DNS":"http://127.0.0.1:1/","DisconnectionTreshold":1,"ConnectionCheckInterval":60000})";
    for (const bool isAskedEarly : {false, true}) {
        InternetConnectionService internet(client);
        internet.Init(core.services, core.configs);
        std::string answers;
        internet.InitializeConnectionCheck();
        if (!isAskedEarly) Until([&] { return !client.IsBusy(); });  // one failure is forgiven
        internet.CheckConnection([&](const Result& result) { answers += result.Success() ? "yes" : "no"; });
        EXPECT_EQ(answers, "");
        Until([&] { return !answers.empty(); });
        EXPECT_EQ(answers, "no");
        EXPECT_FALSE(internet.IsConnected());
        core.Step(10);
        EXPECT_TRUE(client.IsBusy()) << "it looks again soon";
        internet.Dispose();
    }
    core.services.DisposeAllServices();
}

TEST_F(HTTPServiceTest, WhoWaitsToAskHearsThatTheNetworkIsBack) {
    const SmallServer server([](const std::string&) { return "200 OK\r\nContent-Length: 0\r\n\r\n"; });
    core.assets.data["config/Common/InternetConnectionConfig"] =
        R"({"DebugBlockConnectionCheck":false,"DNS":"http://127.0.0.1:1/","ConnectionCheckInterval":60000})";
    HTTPService& http = Start(R"({"TimeoutMS":5000})");
    InternetConnectionService internet(client);
    internet.Init(core.services, core.configs);
    internet.InitializeConnectionCheck();
    Until([&] { return internet.Speed() == ConnectionSpeed::None; });
    float backoff = 600;
    const auto wait = core.timers.RetryLater(backoff, {});
    http.GetBytes(server.url, {});
    Until([&] { return internet.IsConnected(); });
    EXPECT_LE(wait->SecondsLeft(), 20);
    internet.Dispose();
    core.services.DisposeAllServices();
}

}  // namespace
}  // namespace vantrel
