#include "game/goods/ads/ads_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/people/ranks/contest_fixture.h"
#include "game/people/ranks/contest_results.h"
#include "game/people/ranks/leaderboard_feature.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

class LeaderboardTest : public ContestTest {
protected:
    LeaderboardTest() {
        Add<LevelFeature>();
        Add<GameplayFeature>();
        Add<AdsFeature>();
        board = &features->Inject<LeaderboardFeature>(std::make_shared<LeaderboardFeature>(core.preferences));
        LoadPlayer();
        WeeklyLeaderboardContent settings;
        settings.active = true;
        settings.rankRewards = {{1, {CoinReward(500)}}, {3, {CoinReward(50)}}};
        content->GameContent(&LeaderboardSettings::weeklyLeaderboard) = {settings, {}};
    }

    LeaderboardFeature* board = nullptr;
};

TEST_F(LeaderboardTest, PromisesAPrizeUntilItIsPaidAndPaysItOnce) {
    Serve("ended", "week-1", {{"a", 9}, {"0", 5}});
    board->Fetch();
    Receive(*board);
    ASSERT_TRUE(board->WaitingEnd());
    const ContestEnd shown = *board->WaitingEnd();
    board->Pay(shown);
    EXPECT_EQ(Coins(), 1050);
    EXPECT_FALSE(board->WaitingEnd());
    EXPECT_TRUE(Stored<LeaderboardRecord>().claimedContest.starts_with("week-1/0\n"));

    Receive(*board);  // the server has not heard of it, and stays with this board
    EXPECT_FALSE(board->WaitingEnd());
    board->Pay(shown);
    EXPECT_EQ(Coins(), 1050);

    std::string& paid = user->Part<LeaderboardRecord>().claimedContest;
    const auto comesAgain = [&](const char* mark) {
        paid = mark;
        board->Fetch();
        Receive(*board);
        return board->WaitingEnd() != nullptr;
    };
    EXPECT_FALSE(comesAgain("week-1")) << "as marked before players were named";
    ASSERT_TRUE(comesAgain("week-1/somebody else on this device"));
    board->Pay(shown);
    EXPECT_FALSE(board->WaitingEnd());
    EXPECT_TRUE(paid.starts_with("week-1/somebody else on this device\nweek-1/0\n"))
        << "nobody is paid again";
}

TEST_F(LeaderboardTest, PaysWhatWasShownWhateverHasComeSince) {
    const std::string answers[] = {"500 Error\r\n\r\n", Reply("ongoing", "week-2", PlayerScores{{"0", 1}}),
                                   Reply("ended", "week-2", PlayerScores{{"0", 1}})};
    int week = 0;
    for (const std::string& later : answers) {
        const std::string name = "before-" + std::to_string(++week);
        answer = Reply("ended", name, PlayerScores{{"a", 9}, {"0", 5}});
        board->Fetch();
        Receive(*board);
        answer = later;
        board->Fetch();
        Receive(*board);
        ASSERT_TRUE(board->WaitingEnd());
        board->Pay(*board->WaitingEnd());
        EXPECT_EQ(Coins(), 1000 + 50 * week);
        EXPECT_NE(Stored<LeaderboardRecord>().claimedContest.find(name + "/0\n"), std::string::npos);
        Wait([this] { return !client.IsBusy(); });
    }
}

TEST_F(LeaderboardTest, OnlyAnEndWithAListIsShown) {
    struct Case {
        std::string reply;
        bool waits;
        int64_t prize;
    };
    const Case cases[] = {{Reply("", "", {}), false, 0},  // for somebody who is in no contest
                          {Reply("ended", "week-1", {}), false, 0},
                          {Reply("ended", "week-2", PlayerScores()), true, 0},
                          {Reply("ended", "week-3", PlayerScores{{"a", 9}}), true, 0},
                          {Reply("ended", "week-4", PlayerScores{{"0", 9}}), true, 500}};
    for (const Case& one : cases) {
        answer = one.reply;
        board->Fetch();
        Receive(*board);
        ASSERT_EQ(board->WaitingEnd() != nullptr, one.waits);
        if (!one.waits) continue;
        const int64_t before = Coins();
        board->Pay(*board->WaitingEnd());
        EXPECT_EQ(Coins(), before + one.prize);
        Wait([this] { return !client.IsBusy(); });
    }
}

/// The server forgets a prize as soon as it hears that the player has it.
TEST_F(LeaderboardTest, TellsOfAPrizeOnceItIsSaved) {
    Serve("ended", "week-1", {{"0", 9}});
    board->Fetch();
    Receive(*board);
    requests = 0;
    user->SaveTogether([this] {
        board->Pay(*board->WaitingEnd());
        Wait([this] { return !client.IsBusy(); });
    });
    EXPECT_EQ(requests, 1) << "the board alone";
    requests = 0;
    board->Fetch();
    Receive(*board);
    Wait([this] { return !client.IsBusy(); });
    EXPECT_EQ(requests, 3) << "the board, the message that it was seen, and the next board";
    EXPECT_EQ(Coins(), 1500);
}

/// The server forgets the contest as soon as it hears that its end was seen.
TEST_F(LeaderboardTest, AsksOnceMoreBeforeItTellsOfAnEndWithoutAPrize) {
    Serve("ended", "week-1", {{"a", 9}});
    board->Fetch();
    Receive(*board);
    Serve("ended", "week-1", {{"0", 10}, {"a", 9}});  // now everybody is counted
    requests = 0;
    board->Pay(*board->WaitingEnd());
    Wait([this] { return !client.IsBusy(); });
    EXPECT_EQ(requests, 1);
    ASSERT_TRUE(board->WaitingEnd());
    board->Pay(*board->WaitingEnd());
    EXPECT_EQ(Coins(), 1500);
}

TEST_F(LeaderboardTest, IgnoresAnAnswerThatALaterOneHasOvertaken) {
    std::atomic<bool> isHeldUp = true;
    SmallServer slow([&](const std::string&) {
        while (isHeldUp) std::this_thread::yield();
        return Reply("ended", "me", PlayerScores{{"0", 9}});
    });
    Serve("ongoing", "me", {{"0", 1}});
    Ask(slow.url);
    board->Fetch();
    Ask(server.url);
    board->Fetch();
    Receive(*board);
    isHeldUp = false;
    Wait([this] { return !client.IsBusy(); });
    EXPECT_FALSE(board->WaitingEnd()) << "that contest was paid before this one began";
    EXPECT_TRUE(board->Board()->IsOngoing());
}

TEST_F(LeaderboardTest, APrizeThatOnlyANewerGameKnowsWaitsForIt) {
    auto& prizes = content->GameContent(&LeaderboardSettings::weeklyLeaderboard).data->rankRewards;
    prizes[0].reward.push_back(
        {.amount = 3, .type = "wateringCan", .variant = {}, .skin = {}, .contents = {}});
    Serve("ended", "week-1", {{"0", 9}});
    board->Fetch();
    Receive(*board);
    requests = 0;
    board->ClaimReward();
    Wait([this] { return !client.IsBusy(); });
    EXPECT_FALSE(board->WaitingEnd());
    EXPECT_EQ(requests, 0) << "the server would strike it off";
    prizes[0].reward.pop_back();  // as if it were known
    board->Fetch();
    Receive(*board);
    EXPECT_TRUE(board->WaitingEnd());
}

TEST_F(LeaderboardTest, APrizeOfNothingIsAnEndLikeOthers) {
    content->GameContent(&LeaderboardSettings::weeklyLeaderboard).data->rankRewards = {{1, {CoinReward(0)}}};
    Serve("ended", "week-1", {{"0", 9}});
    board->Fetch();
    Receive(*board);
    ASSERT_TRUE(board->WaitingEnd());
    board->Pay(*board->WaitingEnd());
    EXPECT_EQ(Coins(), 1000);
    board->ClaimReward();
    Wait([this] { return claims > 0; });
    EXPECT_GT(claims, 0) << "the next contest can come";
}

/// The server names each end until it hears that it was taken, and then the next one.
TEST_F(LeaderboardTest, LosesNoPrizeWithAMessage) {
    core.configs.LoadFromJson<HTTPServiceConfig>(R"({"RequestConfig":{"TimeoutMS":2000,"RetryCount":2}})");
    enum class Trouble { None, LostMessage, LostAnswer, OtherDevice };
    for (const Trouble trouble :
         {Trouble::None, Trouble::LostMessage, Trouble::LostAnswer, Trouble::OtherDevice}) {
        constexpr int ends = 3;
        std::atomic<int> taken = 0;
        bool isOver = trouble == Trouble::None || trouble == Trouble::OtherDevice;
        SmallServer strict([&](const std::string& request) -> std::string {
            const std::string name = std::to_string(static_cast<int>(trouble)) + "-" + std::to_string(taken);
            if (request.starts_with("GET"))
                return Reply(taken < ends ? "ended" : "ongoing", name, PlayerScores{{"0", 9}});
            const bool isLost = !std::exchange(isOver, true);
            if (!isLost || trouble == Trouble::LostAnswer) ++taken;
            return isLost ? "500 Error\r\n\r\n" : "200 OK\r\n\r\n";
        });
        Ask(strict.url);
        const int64_t before = Coins();
        for (int visit = 0; visit < 2 * ends; ++visit) {
            board->Fetch();
            Receive(*board);
            if (visit == 0 && trouble == Trouble::OtherDevice) ++taken;
            if (board->WaitingEnd()) board->Pay(*board->WaitingEnd());
            Wait([this] { return !client.IsBusy(); });
            core.Step(6);
            Wait([this] { return !client.IsBusy(); });
            EXPECT_GE(taken, 1) << "a lost message comes again by itself";
        }
        EXPECT_EQ(Coins() - before, 500 * ends) << "trouble " << static_cast<int>(trouble);
        EXPECT_EQ(taken, ends) << "trouble " << static_cast<int>(trouble);
    }
}

TEST_F(LeaderboardTest, ABoardThatComesLateEndsNoOtherContest) {
    std::atomic<int> taken = 0;
    std::atomic<bool> isLate = true, isHearing = false, hasHeard = false;
    const auto end = [&] { return Reply("ended", std::to_string(taken), PlayerScores{{"0", 9}}); };
    SmallServer slow([&](const std::string&) {
        const std::string early = end();
        while (isLate) std::this_thread::yield();
        return early;
    });
    SmallServer strict([&](const std::string& request) -> std::string {
        if (request.starts_with("GET")) return end();
        isHearing = true;
        while (!hasHeard) std::this_thread::yield();
        ++taken;
        return "200 OK\r\n\r\n";
    });
    Ask(strict.url);
    board->Fetch();
    Receive(*board);
    Ask(slow.url);
    board->Fetch();
    Ask(strict.url);
    board->Pay(*board->WaitingEnd());
    Wait([&] { return isHearing.load(); });
    isLate = false;
    int frames = 0;
    Wait([&] { return ++frames > 20; });
    hasHeard = true;
    Wait([this] { return !client.IsBusy(); });
    EXPECT_EQ(taken, 1);
    EXPECT_TRUE(board->WaitingEnd()) << "of the next contest";
}

/// Whoever waits for the next contest presses "Continue" again and again.
TEST_F(LeaderboardTest, ToldTwiceTheServerWouldEndTheNextContest) {
    constexpr int ends = 3;
    std::atomic<int> taken = 0;
    SmallServer strict([&](const std::string& request) -> std::string {
        if (request.starts_with("GET"))
            return Reply(taken < ends ? "ended" : "ongoing", std::to_string(taken), PlayerScores{{"0", 9}});
        ++taken;
        return "200 OK\r\n\r\n";
    });
    Ask(strict.url);
    board->Fetch();
    Receive(*board);
    for (int end = 0; end < ends; ++end) {
        ASSERT_TRUE(board->WaitingEnd()) << end;
        board->Pay(*board->WaitingEnd());
        Wait([&] {
            if (!board->WaitingEnd()) board->ClaimReward();
            return !client.IsBusy();
        });
    }
    EXPECT_EQ(Coins(), 1000 + 500 * ends);
}

/// Machines of one server take turns, and one of them is some seconds behind.
TEST_F(LeaderboardTest, AMachineThatIsBehindBringsNoPrizeAgain) {
    const auto visit = [this](const char* status, const char* name, int64_t endsInMs) {
        answer = "200 OK\r\n\r\n" + ToMessagePack(LeaderboardResponse{.status = status,
                                                                      .channel = name,
                                                                      .endsInMs = endsInMs,
                                                                      .leaderboard = PlayerScores{{"0", 9}},
                                                                      .rankRewards = {}});
        board->Fetch();
        Receive(*board);
        if (board->WaitingEnd()) board->Pay(*board->WaitingEnd());
        Wait([this] { return !client.IsBusy(); });
        return Coins();
    };
    user->Part<LeaderboardRecord>().claimedContest = "me/0\n";  // paid before this start
    visit("ongoing", "me", 3'600'000);
    EXPECT_EQ(visit("ended", "me", 0), 1000);
    core.Step(3604);
    for (const char* name : {"me", ""}) {
        const int64_t paid = visit("ended", name, 0);
        for (int turn = 0; turn < 3; ++turn) {
            EXPECT_EQ(visit("ongoing", name, 5000), paid) << "it does not know of the end yet";
            EXPECT_EQ(visit("ended", name, 0), paid);
        }
        for (int turn = 0; turn < 3; ++turn) {
            EXPECT_EQ(visit("ongoing", name, 3'600'000), paid) << "the next contest";
            EXPECT_EQ(visit("ended", name, 0), paid) << "it does not know of the next one yet";
        }
        core.Step(3604);
        EXPECT_EQ(visit("ended", name, 0), paid + 500);
        visit("ongoing", name, 3'600'000);
        core.Step(3604);
    }
}

TEST_F(LeaderboardTest, ARowThatMakesNoSenseKeepsItsPlace) {
    Value sent = Value::Map{{"status", "ended"}, {"channel", "week-1"}};
    sent["leaderboard"] =
        Value::List{Value::Map{{"userId", "a"}, {"score", "many"}}, Value("b"),
                    Value::Map{{"score", 7.5}, {"userId", "0"}}, Value::Map{{"userId", 5}, {"score", 3e9}}};
    answer = "200 OK\r\n\r\n" + ToMessagePack(sent);
    const LogRecorder log;
    board->Fetch();
    Receive(*board);
    ASSERT_EQ(board->Scores().size(), 4u);
    EXPECT_EQ(board->GetCurrentPlayerPosition(), 2u);
    EXPECT_EQ(static_cast<int>(board->Scores()[2].score), 7);
    EXPECT_EQ(TotalOf(board->WaitingEnd()->Reward()._coins), 50);
}

/// Whoever is first gets 500 coins as usual, or 70 on this board.
TEST_F(LeaderboardTest, APrizeThatMakesNoSenseCostsOnlyTheBoardsOwnPrizes) {
    const auto prizes = [](const Value& place, const Value& coins) -> Value {
        const auto prize = [](const Value& last, const Value& amount) -> Value {
            return Value::Map{{"minRank", last},
                              {"reward", Value::List{Value::Map{{"type", "coin"}, {"amount", amount}}}}};
        };
        return Value::List{prize(1, 70), prize(place, coins), prize(9, 1)};
    };
    const struct {
        Value prizes;
        int64_t expected;
    } cases[] = {
        {prizes(3, 7), 70},           {prizes(3, -50), 500}, {prizes(3, 2.5), 500}, {prizes(3, "5"), 500},
        {prizes(4294967295, 7), 500}, {Value::List(), 0},    {Value::Map(), 500},   {"none", 500}};
    int week = 0;
    for (const auto& [sent, expected] : cases) {
        const LogRecorder log;
        answer =
            "200 OK\r\n\r\n" + ToMessagePack(Value(Value::Map{
                                   {"status", "ended"},
                                   {"channel", "week-" + std::to_string(++week)},
                                   {"rankRewards", sent},
                                   {"leaderboard", Value::List{Value::Map{{"userId", "0"}, {"score", 9}}}}}));
        board->Fetch();
        Receive(*board);
        ASSERT_TRUE(board->WaitingEnd()) << ToJson(sent);
        const int64_t before = Coins();
        board->Pay(*board->WaitingEnd());
        EXPECT_EQ(Coins() - before, expected) << ToJson(sent);
        Wait([this] { return !client.IsBusy(); });
    }
}

TEST_F(LeaderboardTest, AsksEverMoreRarelyForAnEndThatIsLate) {
    answer = "200 OK\r\n\r\n" + ToMessagePack(LeaderboardResponse{.status = "ongoing",
                                                                  .channel = "week-1",
                                                                  .endsInMs = -5000,
                                                                  .leaderboard = PlayerScores{{"0", 9}},
                                                                  .rankRewards = {}});
    board->Fetch();
    Receive(*board);
    requests = 0;
    for (int second = 0; second < 3600; ++second) {
        core.Step(1);
        Wait([this] { return !client.IsBusy(); });
    }
    EXPECT_GE(requests, 10);
    EXPECT_LE(requests, 18) << "after 5, 10, 20 ... seconds or a little less, later each ten minutes";
}

TEST_F(LeaderboardTest, SendsEachWinForThePlayerWhoHasWon) {
    const auto signIn = [this](const std::string& userId) {
        // The server says no, and the player goes on with what is kept.
        core.credentials.Keep("login_data_production", R"({"userId":")" + userId + R"("})");
        bool isDone = false;
        core.services.Resolve<LoginService>()->Login([&](const Result&) { isDone = true; });
        Wait([&] { return isDone; });
        EXPECT_EQ(core.services.Resolve<LoginService>()->LoginData().userId, userId);
    };
    const auto win = [this](int level) {
        LevelCompletePopupData won;
        won.Level = level;
        features->Resolve<GameplayFeature>()->OnLevelWon.Raise(won);
        Wait([this] { return !client.IsBusy(); });
    };
    const auto waiting = [this] {
        CompletedLevelsData stored;
        FromJson(core.preferences.GetText("Leaderboard_PlayerScores"), stored);
        std::string levels;
        for (const UnsentLevel& won : stored.completedLevels)
            levels += won.userId + std::to_string(won.level) + " ";
        return levels;
    };
    answer = "500 Error\r\n\r\n";
    signIn("a");
    win(1);
    signIn("b");
    win(2);
    EXPECT_EQ(waiting(), "a1 b2 ");
    answer = "200 OK\r\n\r\n" + ToMessagePack(LeaderboardResponse());
    win(3);
    EXPECT_EQ(waiting(), "a1 ");
    signIn("a");
    win(4);
    EXPECT_EQ(waiting(), "");
}

TEST_F(LeaderboardTest, AsksOnceForTheUnknownProfiles) {
    auto* known = features->Resolve<EditProfileFeature>();
    profiles = "200 OK\r\n\r\n" +
               ToMessagePack(FetchManyProfilesResponse{{{"a", {"Aiko", "", ""}}, {"b", {"", "", ""}}}});
    Serve("ongoing", "", {{"a", 9}, {"0", 5}, {"b", 2}, {"has none", 1}});
    board->Fetch();
    Receive(*board);
    Wait([&] { return known->IsProfileLoaded("b"); });
    EXPECT_EQ(known->GetPlayerName("a"), "Aiko");
    for (const char* guest : {"b", "has none"})
        EXPECT_EQ(known->GetPlayerName(guest), EditProfileFeature::GetGuestName(guest));
    board->Fetch();
    Receive(*board);
    EXPECT_EQ(profileRequests, 1);
}

TEST_F(LeaderboardTest, KeepsTheLastBoardOfAllTimeWhenNoneComes) {
    Serve("", "", {{"a", 900}});
    std::vector<bool> answers;
    const auto fetch = [&](LeaderboardType type) {
        const size_t before = answers.size();
        board->FetchLeaderboard(
            type, [&](LeaderboardType, const Result& result) { answers.push_back(result.Success()); });
        Wait([&] { return answers.size() > before; });
    };
    fetch(LeaderboardType::Country);
    EXPECT_NE(lastRequest.find("GET /levels-completed-times/all-time/country "), std::string::npos);
    answer = "500 Error\r\n\r\n";
    fetch(LeaderboardType::World);
    EXPECT_EQ(answers, (std::vector<bool>{true, false}));
    ASSERT_EQ(board->GlobalPlayerScores().size(), 1u);
}

TEST(ContestResultsTest, NamesTheOneWhoHasOvertakenThePlayer) {
    struct Case {
        const char *before, *now, *expected;  ///< the players by their places
    };
    const Case cases[] = {{"a me b", "a b me", "b"},     {"a me b", "b a me", "b"},
                          {"a me b c", "c b a me", "b"}, {"a me b", "b me a", "b"},
                          {"a b me", "b a me", ""},      {"a b me", "me a b", ""},
                          {"a me", "a new me", "new"},   {"a b", "b a me", ""},
                          {"a me", "a b", ""},           {"", "a me", ""}};
    const auto board = [](const char* players) {
        PlayerScores scores;
        std::istringstream names(players);
        for (std::string name; names >> name;) scores.push_back({name, 5});
        return scores;
    };
    for (const Case& one : cases) {
        const PlayerScores now = board(one.now);
        const PlayerScore* found = WhoOvertook("me", board(one.before), now);
        EXPECT_EQ(found ? found->userId : "", one.expected) << one.before << " -> " << one.now;
    }
}

TEST(ContestResultsTest, ShowsTheFirstThreeAndThePlayer) {
    struct Case {
        PlayerScores board;
        size_t place;
        std::vector<std::pair<size_t, int>> expected;  ///< places and scores
    };
    const PlayerScores seven = {{"a", 9}, {"b", 8}, {"c", 7}, {"d", 6}, {"e", 5}, {"f", 4}, {"me", 3}};
    const Case cases[] = {{seven, 6, {{0, 9}, {1, 8}, {2, 7}, {6, 3}}},
                          {seven, 1, {{0, 9}, {1, 8}, {2, 7}, {3, 6}}},
                          {seven, 99, {{0, 9}, {1, 8}, {2, 7}, {3, 6}}},
                          {{{"a", 50}, {"me", 40}}, 1, {{0, 50}, {1, 40}, {2, 39}, {3, 38}}},
                          {{}, 99, {{0, 1}, {1, 1}, {2, 1}, {3, 1}}}};
    for (const Case& one : cases) {
        std::vector<std::pair<size_t, int>> found;
        for (const ResultPlayerScore& result : PrepareResultRecords(
                 {.name = "", .leaderboard = one.board, .place = one.place, .prizes = {}}, WeeklyGuestScore))
            found.emplace_back(result.place, result.player.score);
        EXPECT_EQ(found, one.expected);
    }
}

}  // namespace
}  // namespace vantrel
