#include "framework/socket/socket_service.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <mutex>
#include <thread>

#include "engine/net/http_client.h"
#include "framework/core/debugger.h"
#include "framework/net/internet_connection_service.h"
#include "messages/bundle_manifest.pb.h"
#include "standin/small_http_server.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

using Question = messages::AssetModel;  // any message does
using BundleAnswer = messages::BundleModel;
using Message = SmallHttpServer::Message;

/// What a server says to a command.
struct Reaction {
    std::vector<messages::CmdResponse> responses;
    std::vector<messages::CmdPush> pushes;
    bool hangsUp = false;
};
using React = std::function<Reaction(const messages::CmdRequest&, const std::string& question)>;

/// The server's end of one connection.
class Operator : public SmallHttpServer::Peer {
public:
    Operator(const React& react, const std::string& greeting) : _react(react), _greeting(greeting) {}

    bool Receive(const Message& message) override {
        if (message.data == "40") _toSay.push_back({_greeting});
        if (!message.isBinary) return true;
        messages::CmdRequest request;
        Question question;
        EXPECT_TRUE(request.ParseFromString(message.data) && question.ParseFromString(request.params()));
        const Reaction reaction = _react(request, question.hash());
        for (messages::CmdResponse response : reaction.responses) {
            response.set_msgid(request.msgid());
            Say("response", response);
        }
        for (const messages::CmdPush& push : reaction.pushes) Say("push", push);
        return !reaction.hangsUp;
    }
    std::vector<Message> TakeMessages() override { return std::exchange(_toSay, {}); }

private:
    void Say(const std::string& event, const google::protobuf::MessageLite& message) {
        _toSay.push_back({"451-[\"" + event + "\",{\"_placeholder\":true,\"num\":0}]"});
        _toSay.push_back({message.SerializeAsString(), true});
    }

    const React& _react;
    const std::string& _greeting;
    std::vector<Message> _toSay{{R"(0{"sid":"x","pingInterval":25000})"}, {"2"}};
};

messages::CmdResponse Says(bool isSuccess, int code, const std::string& text = {}) {
    messages::CmdResponse response;
    BundleAnswer answer;
    answer.set_bundlename(text);
    response.set_success(isSuccess);
    response.set_errorcode(code);
    response.set_payload(text == "broken" ? "\xff" : answer.SerializeAsString());
    return response;
}

messages::CmdPush Push(int sequence, bool isReplay = false, int number = 0) {
    messages::CmdPush push;
    BundleAnswer answer;
    answer.set_bundlename(std::to_string(sequence));
    push.set_name("news");
    push.set_payload(answer.SerializeAsString());
    push.set_sequence(sequence);
    push.set_replay(isReplay);
    push.set_pushsequence(number);
    return push;
}

class SocketServiceTest : public testing::Test {
protected:
    SocketServiceTest() {
        core.assets.data["config/Common/SocketConfig"] =
            R"({"ConnectionTimeout": 300, "ConnectionRetryCount": 2, "EmitTimeout": 100, "EmitRetryDelay": 20,
                "ReplayHistoryDelay": 20, "ReplayHistoryTimeout": 200})";
        core.services.Inject<InternetConnectionService>(std::make_shared<InternetConnectionService>(http));
        socket = &core.services.Inject<SocketService>(std::make_shared<SocketService>());
        socket->MapEvent<BundleAnswer>("news");
        statuses = socket->OnConnectionStatusChange.Add([this](const SocketService::StatusResult& result) {
            heard += static_cast<char>('0' + static_cast<int>(result.Data));
        });
    }
    ~SocketServiceTest() override { core.services.DisposeAllServices(); }

    void Connect() {
        socket->Connect("http://127.0.0.1:" + std::to_string(server.Port()), {{"jwt", "a b&c"}}, {});
        Play([&] { return socket->ConnectionStatus() == SocketConnectionStatus::Connected; });
    }
    void Play(const std::function<bool()>& isEnough, float seconds = 0.001f) {
        for (int i = 0; i < 3000 && !isEnough(); ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            core.Step(seconds);
        }
        EXPECT_TRUE(isEnough());
    }
    void Ask(const std::string& text, std::function<void(const APIResponse<BundleAnswer>&)> callback) {
        Question question;
        question.set_hash(text);
        socket->Emit<BundleAnswer>(question, std::move(callback));
    }

    std::mutex lock;
    React react;
    std::string greeting = R"(40{"sid":"line"})";
    std::vector<std::string> openings;
    std::map<std::string, std::vector<std::string>> asked;  ///< the commands' ids by their questions
    const React note = [this](const messages::CmdRequest& request, const std::string& question) {
        const std::lock_guard hold(lock);
        asked[question].push_back(request.msgid());
        return react(request, question);
    };
    SmallHttpServer server{{}, [this](const SmallHttpServer::Request& request) {
                               const std::lock_guard hold(lock);
                               openings.push_back(request.path);
                               return std::make_unique<Operator>(note, greeting);
                           }};
    HttpClient http;
    CoreServices core;
    SocketService* socket = nullptr;
    std::string heard;  ///< the numbers of all statuses
    Subscription statuses;
};

TEST_F(SocketServiceTest, EveryCommandEndsOnce) {
    struct Case {
        const char* question;
        std::vector<messages::CmdResponse> answers;  ///< to one try after the other
        int code;
        size_t tries;
    };
    const std::vector<Case> cases = {{"good", {Says(true, 0, "yes")}, 0, 1},
                                     {"busy", {Says(false, 999), Says(true, 0, "yes")}, 0, 2},
                                     {"ill", {Says(false, 666), Says(false, 5)}, 5, 2},
                                     {"bad", {Says(false, 777)}, 777, 1},
                                     {"lost", {Says(false, 888)}, 888, 1},
                                     {"broken", {Says(true, 0, "broken")}, 1000, 1},
                                     {"silent", {}, 4000, 3}};
    react = [&](const messages::CmdRequest& request, const std::string& question) {
        EXPECT_EQ(request.name(), "news");
        const auto known = std::ranges::find(cases, question, &Case::question);
        const size_t tries = asked[question].size();
        return tries <= known->answers.size() ? Reaction{{known->answers[tries - 1]}, {}} : Reaction();
    };
    Connect();
    std::map<std::string, std::vector<APIResponse<BundleAnswer>>> ends;
    size_t count = 0;
    for (const Case& one : cases) {
        Ask(one.question, [&, name = one.question](const APIResponse<BundleAnswer>& response) {
            ends[name].push_back(response);
            ++count;
        });
    }
    Play([&] { return count >= cases.size(); });
    for (const Case& one : cases) {
        SCOPED_TRACE(one.question);
        ASSERT_EQ(ends[one.question].size(), 1u);
        const APIResponse<BundleAnswer>& end = ends[one.question].front();
        EXPECT_EQ(end.ErrorCode(), one.code);
        EXPECT_EQ(end.Success(), one.code == 0);
        EXPECT_EQ(end.Data.bundlename(), one.code == 0 ? "yes" : "");
        const std::lock_guard hold(lock);
        EXPECT_EQ(asked[one.question], std::vector<std::string>(one.tries, asked[one.question].front()));
    }
}

TEST_F(SocketServiceTest, ADisposedCommandNeverAnswers) {
    react = [](const auto&, const auto&) { return Reaction{{Says(true, 0)}, {Push(0)}}; };
    bool hasArrived = false;
    int ends = 0;
    const Subscription news = socket->Register<BundleAnswer>([&](const auto&) { hasArrived = true; });
    const auto ask = [&] { return socket->Emit<BundleAnswer>(Question(), [&](const auto&) { ++ends; }); };
    Connect();
    socket->DebugSimulatedLatency = 500;
    const int late = ask();
    Play([&] { return hasArrived; }, 0);  // the push, and with it the answer
    socket->DisposeRequest(late);
    socket->DebugRequestFailRate = 1;
    socket->DisposeRequest(ask());
    for (int second = 0; second < 2; ++second) core.Step(1);
    EXPECT_EQ(ends, 0);
}

TEST_F(SocketServiceTest, TheFirstAnswerCountsHoweverLateItIsDelivered) {
    react = [](const auto&, const auto&) { return Reaction{{Says(true, 0), Says(false, 888)}, {Push(0)}}; };
    bool hasArrived = false;
    std::string ends;
    const Subscription news = socket->Register<BundleAnswer>([&](const auto&) { hasArrived = true; });
    Connect();
    socket->DebugSimulatedLatency = 500;
    socket->Emit<BundleAnswer>(Question(), [&](const auto& end) { ends += end.Success() ? "y" : "n"; });
    Play([&] { return hasArrived; }, 0);
    for (int second = 0; second < 2; ++second) core.Step(1);
    EXPECT_EQ(ends, "y");
}

TEST_F(SocketServiceTest, PushesComeInOrderAndOnce) {
    react = [](const auto&, const auto&) {
        return Reaction{{Says(true, 0)},
                        {Push(3, true), Push(4, true), Push(5), Push(7), Push(8, true), Push(0),
                         Push(6, true), Push(5), Push(9, false, 1), Push(10, false, 1), Push(11)}};
    };
    std::string pushes;
    const Subscription news = socket->Register<BundleAnswer>(
        [&](const APIResponse<BundleAnswer>& push) { pushes += push.Data.bundlename() + " "; });
    socket->StartSequence();
    Connect();
    Ask("go", {});
    Play([&] { return pushes.ends_with("11 "); });
    EXPECT_EQ(pushes, " 0 3 4 5 6 7 8 9 11 ");  // the tenth was the ninth once more
}

TEST_F(SocketServiceTest, ThousandsOfPushesMayWaitForOne) {
    constexpr int last = 30'000;
    react = [](const auto&, const auto&) {
        Reaction reaction{{}, {Push(1)}};
        for (int i = 3; i <= last; ++i) reaction.pushes.push_back(Push(i));
        reaction.pushes.push_back(Push(2));
        return reaction;
    };
    int count = 0;
    const Subscription news =
        socket->Register<BundleAnswer>([&](const APIResponse<BundleAnswer>&) { ++count; });
    socket->StartSequence();
    Connect();
    Ask("go", {});
    Play([&] { return count == last; }, 0);  // however long the machine takes
}

TEST(SocketConfigTest, WhatIsTooSmallBecomesTheLeast) {
    std::string faults;
    const Subscription errors =
        Debugger::OnErrorReceived.Add([&](std::string_view message, std::string_view, std::string_view) {
            faults.append(message) += "\n";
        });
    SocketConfig config;
    config.ConnectionRetryCount = -1;
    config.EmitBackoff = 0;
    config.EmitTimeout = 19;
    config.ConnectionTimeout = 20;
    config.Check();
    EXPECT_EQ(config.ConnectionRetryCount, 0);
    EXPECT_EQ(config.EmitBackoff, 1);
    EXPECT_EQ(config.EmitTimeout, 20);
    EXPECT_EQ(faults,
              "SocketConfig Connection Retry Count should be more or equal to 0. Retry Count will set to 0\n"
              "SocketConfig Emit Backoff should be more or equal to 1. Backoff will set to 1\n"
              "SocketConfig Emit Timeout should be more or equal to 20 ms. Timeout will set to 20 ms\n");
}

TEST_F(SocketServiceTest, AMissingPushEndsTheConnectionForGood) {
    react = [](const auto&, const auto&) { return Reaction{{}, {Push(5), Push(7), Push(0)}}; };
    socket->StartSequence();
    Connect();
    Ask("go", {});
    Play([&] { return heard == "13"; });
    EXPECT_TRUE(socket->ForcedDisconnect());
}

TEST_F(SocketServiceTest, ALostConnectionIsOpenedAgain) {
    react = [](const auto&, const std::string& question) {
        if (question == "late") return Reaction{{Says(true, 0)}, {}};
        return Reaction{{}, {Push(41)}, question == "leave"};
    };
    std::string last;
    const Subscription news = socket->Register<BundleAnswer>(
        [&](const APIResponse<BundleAnswer>& push) { last = push.Data.bundlename(); });
    Connect();
    Ask("go", {});
    Play([&] { return last == "41"; });
    Ask("leave", {});
    Play([&] { return heard == "12"; });
    core.services.Resolve<InternetConnectionService>()->OnConnectionSpeedChange.Raise(ConnectionSpeed::None);
    bool isAnswered = false;
    Ask("late", [&](const auto& response) { isAnswered = response.Success(); });
    Play([&] { return isAnswered; }, 0);  // with the first try
    EXPECT_EQ(heard, "121") << "there was no connection that could have been closed";
    const std::lock_guard hold(lock);
    ASSERT_EQ(openings.size(), 2u);
    EXPECT_EQ(openings[0], "/socket.io/?EIO=4&jwt=a%20b%26c&transport=websocket");
    EXPECT_EQ(openings[1], "/socket.io/?EIO=4&jwt=a%20b%26c&reconnect=true&sequence=41&transport=websocket");
}

TEST_F(SocketServiceTest, TheTimeForAMissingPushStopsWithoutAConnection) {
    react = [](const auto&, const std::string& question) {
        if (question == "go") return Reaction{{}, {Push(5), Push(7), Push(0)}};
        return question == "leave" ? Reaction{{}, {}, true} : Reaction{{}, {Push(6)}};
    };
    std::string pushes;
    const Subscription news = socket->Register<BundleAnswer>(
        [&](const APIResponse<BundleAnswer>& push) { pushes += push.Data.bundlename(); });
    socket->StartSequence();
    Connect();
    Ask("go", {});
    Play([&] { return pushes == "50"; }, 0);
    Ask("leave", {});
    Play([&] { return heard == "12"; }, 0);
    core.Step(0.25f);
    Play([&] { return heard != "12"; }, 0);
    Ask("on", {});
    Play([&] { return pushes == "5067"; }, 0);
    EXPECT_FALSE(socket->ForcedDisconnect());
}

TEST_F(SocketServiceTest, AListenerMayDisposeTheService) {
    react = [](const auto&, const auto&) { return Reaction{{}, {Push(1), Push(2)}}; };
    std::string pushes;
    const Subscription news = socket->Register<BundleAnswer>([&](const APIResponse<BundleAnswer>& push) {
        pushes += push.Data.bundlename();
        socket->Dispose();
    });
    Connect();
    Ask("go", {});
    Play([&] { return !pushes.empty(); });
    core.Step(0.1f);
    EXPECT_EQ(pushes, "1");
}

TEST_F(SocketServiceTest, EachRefusalIsLoggedOnce) {
    greeting = R"(44{"message":"Not today"})";
    int told = 0;
    const Subscription errors =
        Debugger::OnErrorReceived.Add([&](std::string_view message, std::string_view, std::string_view) {
            told += message == "Server error! Message: Not today";
        });
    socket->Connect("http://127.0.0.1:" + std::to_string(server.Port()), {}, {});
    Play([&] { return heard == "3"; });
    EXPECT_EQ(told, 2) << "there were two connections";
}

TEST_F(SocketServiceTest, AForcedDisconnectDoesNotWaitForTheConnection) {
    std::string end;
    socket->Connect("http://127.0.0.1:" + std::to_string(server.Port()), {},
                    [&](const SocketService::StatusResult& result) { end = result.ToString(); });
    socket->ForceDisconnect("User is AFK", SocketDisconnectType::AFK);
    Play([&] { return !heard.empty(); }, 0);
    EXPECT_EQ(heard, "3");
    EXPECT_NE(end.find("timed out"), std::string::npos) << end;
}

TEST_F(SocketServiceTest, AForcedDisconnectBetweenTwoTriesPreventsTheNext) {
    greeting = R"(44{"message":"Not today"})";
    const auto countOpenings = [this] {
        const std::lock_guard hold(lock);
        return openings.size();
    };
    socket->Connect("http://127.0.0.1:" + std::to_string(server.Port()), {}, {});
    Play([&] { return countOpenings() == 1; }, 0);
    core.Step(0.4f);
    socket->ForceDisconnect("User is AFK", SocketDisconnectType::AFK);
    Play([&] { return heard == "3"; });
    EXPECT_EQ(countOpenings(), 1u);
}

TEST_F(SocketServiceTest, AnAbsentServerIsGivenUp) {
    std::string ends;
    const auto note = [&](const SocketService::StatusResult& result) {
        ends += result.Success() ? "yes " : result.Messages().front() + ". ";
    };
    socket->CheckConnection({}, false);
    socket->CheckConnection(note, false);
    socket->CheckConnection(note, true);
    socket->Connect("http://127.0.0.1:1", {}, note);
    socket->CheckConnection(note, true);
    Play([&] { return heard == "3"; });
    socket->CheckConnection(note, true);
    EXPECT_EQ(ends,
              "Socket was not initialized yet. Socket timed out after reconnection attempt. "
              "Socket timed out after reconnection attempt. "
              "Socket timed out after reconnection attempt. Socket is disconnected. ");
}

TEST(ProtoSerializerTest, SaysWhatCannotBeRead) {
    std::string unread;
    const Subscription errors = Debugger::OnErrorReceived.Add(
        [&](std::string_view, std::string_view name, std::string_view) { unread.append(name) += " "; });
    messages::CmdPush push;
    EXPECT_TRUE(ProtoSerializer::DecodeJson(R"({"name":"news","sequence":7,"later":true})", push));
    EXPECT_EQ(ProtoSerializer::EncodeJson(push), R"({"name":"news","sequence":7})");
    messages::CmdPush more;
    more.set_replay(true);
    EXPECT_TRUE(ProtoSerializer::DecodeBytes(more.SerializeAsString(), push));
    EXPECT_FALSE(ProtoSerializer::DecodeBytes("\xff", push));
    EXPECT_FALSE(ProtoSerializer::DecodeJson("{", push));
    EXPECT_EQ(unread, "messages.CmdPush messages.CmdPush ");
    EXPECT_EQ(push.name() + std::to_string(push.sequence()) + (push.replay() ? "!" : ""), "news7!");
}

}  // namespace
}  // namespace vantrel
