#pragma once

#include "engine/device/device.h"
#include "engine/net/http_client.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/ranks/contest_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "test_support/small_server.h"

namespace vantrel {

/// A player (who is "0" without a sign-in) and the server of a contest.
class ContestTest : public PlayerTest {
protected:
    ContestTest() {
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
        core.assets.data["config/production/LoginServiceConfig"] =
            R"({"_leaderboardUrl":"{server}/","_usersUrl":"{server}/users","_featuresUrl":"{server}"})";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        core.services.Inject<LoginService>(
            std::make_shared<LoginService>(device, core.preferences, core.credentials, server.url));
        core.services.Inject<AblyService>(std::make_shared<AblyService>());
        features->Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(core.preferences));
    }
    /// Ends the services before the server and the network go.
    ~ContestTest() override { core.services.DisposeAllServices(); }

    static std::string Reply(const std::string& status, const std::string& channel,
                             std::optional<PlayerScores> scores) {
        const LeaderboardResponse reply{.status = status,
                                        .channel = channel,
                                        .endsInMs = status == "ongoing" ? 1'000'000 : 0,
                                        .leaderboard = std::move(scores),
                                        .rankRewards = {}};
        return "200 OK\r\n\r\n" + ToMessagePack(reply);
    }
    /// Sets what the server says from now on.
    void Serve(const std::string& status, const std::string& channel, PlayerScores scores) {
        answer = Reply(status, channel, std::move(scores));
    }
    /// Lets another server answer from now on.
    void Ask(const std::string& address) {
        core.configs.LoadFromJson<LoginServiceConfig>(R"({"_leaderboardUrl":")" + address + R"(/"})");
    }
    void Wait(const std::function<bool()>& isDone) {
        for (int i = 0; i < 2000 && !isDone(); ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
    }
    void Receive(ContestFeature& contest) {
        int received = 0;
        const Subscription updates = contest.OnLeaderboardUpdated.Add([&] { ++received; });
        Wait([&] { return received > 0; });
        EXPECT_GT(received, 0);
    }
    int64_t Coins() const { return Stored().currencyData.coins; }

    std::atomic<int> requests = 0, profileRequests = 0, claims = 0;
    std::string answer, lastRequest;  ///< changed only while no request is on its way
    std::string profiles = "404 Not Found\r\n\r\n";
    SmallServer server{[this](const std::string& request) {
        if (request.find("/fetch-many ") != std::string::npos) {
            ++profileRequests;
            return profiles;
        }
        if (request.find("/claim-reward ") != std::string::npos) ++claims;
        lastRequest = request;
        ++requests;
        return answer;
    }};
    HttpClient client;
    const Device device{{}, {}};
};

}  // namespace vantrel
