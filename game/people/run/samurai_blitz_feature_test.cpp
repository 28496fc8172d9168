#include "game/people/run/samurai_blitz_feature.h"

#include "engine/device/device.h"
#include "engine/net/http_client.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/player_fixture.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/player/login/login_service.h"
#include "game/player/realtime/ably_service.h"
#include "test_support/small_server.h"

namespace vantrel {
namespace {

/// For whom runs cost 600.
class SamuraiBlitzTest : public PlayerTest {
protected:
    SamuraiBlitzTest() {
        core.assets.data["config/production/HTTPServiceConfig"] = R"({"RequestConfig":{"TimeoutMS":2000}})";
        core.assets.data["config/production/LoginServiceConfig"] = R"({"_leaderboardUrl":"{server}/"})";
        core.services.Inject<HTTPService>(std::make_shared<HTTPService>(client));
        core.services.Inject<LoginService>(
            std::make_shared<LoginService>(device, core.preferences, core.credentials, server.url));
        core.services.Inject<AblyService>(std::make_shared<AblyService>());
        features->Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(core.preferences));
        Add<LevelFeature>();
        Add<GameplayFeature>();
        Add<AdsFeature>();
        board = &Add<LeaderboardSamuraiBlitzFeature>();
        run = &Add<SamuraiBlitzFeature>();
        LoadPlayer();
        SamuraiBlitzGameContent settings;
        settings.active = true;
        settings.coinCost = 600;
        settings.size = 20;
        settings.rankRewards = {{1, {CoinReward(500)}}, {3, {CoinReward(50)}}};
        content->Content(&SamuraiBlitzSettings::samuraiBlitz) = {settings, Now() + Day};
    }
    /// Before the server and the network go.
    ~SamuraiBlitzTest() override { core.services.DisposeAllServices(); }

    /// What the server says from now on, with the player (who is "0" without a sign-in) in second place.
    void Serve(const std::string& status, const std::string& channel, int ownTime = 70'000) {
        LeaderboardResponse reply{.status = status, .channel = channel, .endsInMs = 1'000'000};
        reply.leaderboard = {{.userId = "a", .score = 50'000}, {.userId = "0", .score = ownTime}};
        answer = "200 OK\r\n\r\n" + ToMessagePack(reply);
    }
    void Receive() {
        int received = 0;
        const Subscription updates = board->OnLeaderboardUpdated.Add([&] { ++received; });
        for (int i = 0; i < 2000 && received == 0; ++i) {
            client.Wait(2);
            client.Poll();
            core.Step(0.002f);
        }
        EXPECT_GT(received, 0);
    }
    int64_t Coins() const { return Stored().currencyData.coins; }

    /// From the moment in which the level stands until its last tile is gone.
    void Play(float seconds) {
        run->OnStarted();
        core.Step(5);
        run->OnPlayBegan();
        core.Step(seconds);
        run->OnPlayEnded();
        core.Step(1);
    }

    std::atomic<int> requests = 0;
    std::string answer, lastRequest;  ///< changed only while no request is on its way
    SmallServer server{[this](const std::string& request) {
        lastRequest = request;
        ++requests;
        return answer;
    }};
    HttpClient client;
    const Device device{{}, {}};
    LeaderboardSamuraiBlitzFeature* board = nullptr;
    SamuraiBlitzFeature* run = nullptr;
};

TEST_F(SamuraiBlitzTest, TheFirstTryIsFreeAndOthersCost) {
    EXPECT_EQ(run->NextTryPrice(), 0);
    Play(10);
    EXPECT_EQ(Coins(), 1000);
    EXPECT_EQ(run->NextTryPrice(), 600);
    Play(10);
    EXPECT_EQ(Coins(), 400);
    EXPECT_FALSE(run->PlaySamuraiBlitz()) << "400 coins are too few";

    auto& cycleEnd = content->Content(&SamuraiBlitzSettings::samuraiBlitz).nextUpdateAt;
    *cycleEnd += 60'000;
    EXPECT_EQ(run->AvailableFreeTries(), 0) << "the server has only corrected the end";
    *cycleEnd += Day;
    EXPECT_EQ(run->AvailableFreeTries(), 1);
}

TEST_F(SamuraiBlitzTest, CountsTheTimeOfPlayAlone) {
    Serve("ongoing", "run-1", 61'234);
    Play(61.234f);
    run->OnWon();
    EXPECT_TRUE(Stored<SamuraiBlitzRecord>().samuraiBlitzData.completed);
    EXPECT_EQ(Stored<SamuraiBlitzRecord>().samuraiBlitzData.playerTime, 61'234);
    EXPECT_EQ(run->AvailableFreeTries(), 0);
    Receive();
    EXPECT_EQ(board->GetCurrentPlayerPosition(), 1u);

    Play(80);
    run->OnWon();
    EXPECT_EQ(Stored<SamuraiBlitzRecord>().samuraiBlitzData.playerTime, 61'234) << "the best one counts";
    Receive();

    run->OnStarted();
    *content->Content(&SamuraiBlitzSettings::samuraiBlitz).nextUpdateAt += Day;
    run->OnWon();
    EXPECT_FALSE(run->IsLevelCompleted()) << "the next cycle has another level";
}

TEST_F(SamuraiBlitzTest, SendsATimeAgainThatTheServerDoesNotKnow) {
    answer = "500 Error\r\n\r\n";
    Play(61);
    run->OnWon();
    for (int i = 0; i < 2000 && client.IsBusy(); ++i) {
        client.Wait(2);
        client.Poll();
        core.Step(0.002f);
    }
    Serve("ongoing", "run-1", 90'000);
    board->Fetch();
    Receive();  // and answers with the time
    lastRequest.clear();
    Receive();
    EXPECT_NE(lastRequest.find("POST /samurai-blitz/leaderboard "), std::string::npos);
}

TEST_F(SamuraiBlitzTest, PaysAPrizeOnceAndTogetherWithItsMark) {
    Serve("ended", "run-1");
    board->Fetch();
    Receive();
    std::vector<std::pair<int64_t, std::string>> found;  // coins, and the board that is marked as paid
    const auto look = [&] { found.emplace_back(Coins(), core.preferences.GetText("SB_Paid")); };
    run->ClaimReward();
    look();
    run->ClaimReward();
    look();
    requests = 0;
    for (int i = 0; i < 100; ++i) {  // the server has not heard of it, and stays with this board
        client.Wait(2);
        client.Poll();
        core.Step(0.002f);
    }
    look();
    EXPECT_LT(requests, 8) << "nobody runs in circles";
    EXPECT_EQ(found, (std::vector<std::pair<int64_t, std::string>>(3, {1050, "run-1"})));
    Serve("ended", "run-2");
    board->Fetch();
    Receive();
    run->ClaimReward();
    EXPECT_EQ(Coins(), 1100);
}

}  // namespace
}  // namespace vantrel
