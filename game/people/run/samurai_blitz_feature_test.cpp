/*
 * Plays the timed race through the run feature and the board feature together, against a small
 * server that replies with whatever the test has put into "answer". A test loads and starts a run,
 * begins and ends its play, reports the win, and then looks at the stored time, the coins or the
 * request that went out. The clock moves only by core.Step, so hours pass at once, while Wait and
 * Receive let real requests finish. Many tests change the race's settings in place, above all
 * nextUpdateAt, to put a race's end just before or during a run.
 */
#include "game/people/run/samurai_blitz_feature.h"

#include "engine/bundles/assets.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/ads/ads_service.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/states/fsm.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/ground/debug/debug_features.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/people/ranks/contest_fixture.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"

namespace vantrel {
namespace {

/// For whom runs cost 600.
class SamuraiBlitzTest : public ContestTest {
protected:
    // Ends with a running race that lasts a day. The settings are written after the player is
    // loaded and one second has passed, so that paying what was left over cannot mix with a test's
    // own coins. The second prize reaches down to rank 3, so a player in second place earns 50.
    SamuraiBlitzTest() {
        core.assets.data["config/Common/AssetBundlesConfig"] = "{}";
        core.services.Inject<AssetBundlesService>(
            std::make_shared<AssetBundlesService>(levels, views, scene, device));
        core.services.Inject<ClientFSM>(std::make_shared<ClientFSM>());
        Add<LevelFeature>();
        Add<GameplayFeature>();
        Add<AdsFeature>();
        core.services.Inject<AdsService>(std::make_shared<AdsService>()).SetActive(false);
        features->Inject<DebugSkipAnimationFeature>(
            std::make_shared<DebugSkipAnimationFeature>(core.preferences));
        board = &features->Inject<LeaderboardSamuraiBlitzFeature>(
            std::make_shared<LeaderboardSamuraiBlitzFeature>(core.preferences));
        run = &Add<SamuraiBlitzFeature>();
        LoadPlayer();
        core.Step(1);  // until what an earlier game has left is paid
        SamuraiBlitzGameContent settings;
        settings.active = true;
        settings.coinCost = 600;
        settings.size = 20;
        settings.rankRewards = {{1, {CoinReward(500)}}, {3, {CoinReward(50)}}};
        content->GameContent(&SamuraiBlitzSettings::samuraiBlitz) = {settings, Now() + Day};
    }
    // Members of this class are destroyed before those of its base. The asset service was built
    // from levels and views, so the services are disposed of here, while both still exist.
    ~SamuraiBlitzTest() override { core.services.DisposeAllServices(); }

    /// With the player in second place.
    void Serve(const std::string& status, const std::string& channel, int ownTime = 70'000) {
        // Times are in milliseconds and the lowest leads: 50'000 is ahead of 70'000. The player is
        // "0" on the boards.
        ContestTest::Serve(status, channel, {{"a", 50'000}, {"0", ownTime}});
    }
    void Receive() { ContestTest::Receive(*board); }
    bool HasSentTime() const {
        return lastRequest.find("POST /samurai-blitz/leaderboard ") != std::string::npos;
    }
    /// Whether the game answers the board that comes now with the player's time.
    bool IsAnsweredWithTime() {
        // The first round brings the board, the second whatever the game sends because of it.
        // Clearing in between keeps a time sent earlier from counting as the answer.
        Receive();
        lastRequest.clear();
        Receive();
        return HasSentTime();
    }

    /// Loads the level of the run.
    void Start() {
        // Leaves the run before its first touch: the price is held but not used up until a test
        // says so.
        run->LoadLevel([](const LevelData*) {});
        run->OnStarted();
    }
    /// Plays until the last tile is gone.
    void Play(float seconds) {
        // The five seconds before play and the one after it must not count, so Play(61) gives a
        // time of 61'000. Winning is left to the test, which can change the race or the server
        // first.
        Start();
        core.Step(5);
        run->OnPlayBegan();
        heldPrice->UseUp();  // with the first touch
        core.Step(seconds);
        run->OnPlayEnded();
        core.Step(1);
    }
    /// Wins a run whose time never reaches the server.
    void WinOutOfReach() {
        // The failing answer stays in place afterwards. A test that wants the server back has to
        // set another one.
        answer = "500 Error\r\n\r\n";
        Play(61);
        run->OnWon();
        Wait([this] { return !client.IsBusy(); });
    }

    /// Runs a command of the testers' panel.
    void Order(std::string_view name) {
        // A name that no command has does nothing, and the test isn't told.
        for (const TesterCommand& command : run->Commands()) {
            if (command.name == name) command.run("");
        }
    }

    Assets levels;  ///< none: nobody looks at the tiles
    ComponentRegistry classes;
    // Built from the two members above, which therefore have to be declared first.
    ViewFiles views{levels, classes};
    LeaderboardSamuraiBlitzFeature* board = nullptr;
    SamuraiBlitzFeature* run = nullptr;
};

// Follows the coins from 1000: the free run leaves them alone, the second takes 600 and leaves
// 400. Then 600 are set by hand, held by a start without a touch, and given back.
TEST_F(SamuraiBlitzTest, TheFirstTryIsFreeAndOthersCost) {
    EXPECT_EQ(run->ReattemptPrice(), 0);
    Play(10);
    EXPECT_EQ(Coins(), 1000);
    EXPECT_EQ(run->ReattemptPrice(), 600);
    Play(10);
    EXPECT_EQ(Coins(), 400);
    EXPECT_FALSE(run->PlaySamuraiBlitz()) << "400 coins are too few";
    user->UserStateData()->currencyData.coins = 600;
    run->OnStarted();
    EXPECT_EQ(Coins(), 0);
    // Loading the player's data again stands for a restart, after which the price of the untouched
    // run is returned.
    user->LoadUserData({});
    core.Step(1);
    EXPECT_EQ(Coins(), 600) << "nothing was touched";

    // A reference, so the changes below reach the settings that the feature reads. One minute more
    // is still the same cycle, and its free run stays used; a day more is a new cycle with a free
    // run of its own.
    auto& cycleEnd = content->GameContent(&SamuraiBlitzSettings::samuraiBlitz).nextUpdateAt;
    *cycleEnd += 60'000;
    EXPECT_EQ(run->AvailableFreeTries(), 0) << "the server has only corrected the end";
    *cycleEnd += Day;
    EXPECT_EQ(run->AvailableFreeTries(), 1);

    Play(10);
    EXPECT_EQ(run->AvailableFreeTries(), 0);
    Order("clear_race");
    EXPECT_EQ(run->AvailableFreeTries(), 1);
}

TEST_F(SamuraiBlitzTest, FindsTheNextRaceAlsoWhenItBeganWithoutANetwork) {
    auto& race = content->GameContent(&SamuraiBlitzSettings::samuraiBlitz);
    // A copy, taken while the end is still a day away. It serves later as the server's answer,
    // after the race in the settings has been cut to ten seconds.
    auto next = race;
    race.nextUpdateAt = Now() + 10'000;
    answer = "500 Error\r\n\r\n";
    content->OnGameContentFetched.Raise(content->GameContent());
    // Starts as true, so that only an update raised after the end can make it false.
    bool isOffered = true;
    const Subscription updates = run->OnStateUpdated.Add([&] { isOffered = run->IsActive(); });
    for (int second = 0; second < 12; ++second) core.Step(1);
    // Waits until a request has really been made and has failed. Otherwise the good answer below
    // could be given to the first attempt.
    Wait([this] { return requests > 0 && !client.IsBusy(); });
    EXPECT_FALSE(isOffered) << "it ends for all windows, whatever the server says";
    answer = "200 OK\r\n\r\n" + ToMessagePack(next);
    core.Step(61);
    Wait([this] { return run->IsActive(); });
    EXPECT_TRUE(run->IsActive());
    Receive();  // the board, too
}

// The stored time is the 61.234 seconds between the beginning and the end of play, without the
// loading before it, and a corrected end does not spoil it. A slower run leaves it as it is.
TEST_F(SamuraiBlitzTest, CountsTheTimeOfPlayAlone) {
    Serve("ongoing", "run-1", 61'234);
    Play(61.234f);
    *content->GameContent(&SamuraiBlitzSettings::samuraiBlitz).nextUpdateAt += 60'000;  // a correction
    run->OnWon();
    EXPECT_TRUE(Stored<SamuraiBlitzRecord>().samuraiBlitzData.completed);
    EXPECT_EQ(Stored<SamuraiBlitzRecord>().samuraiBlitzData.playerTime, 61'234);
    EXPECT_EQ(run->AvailableFreeTries(), 0);
    Receive();
    // Positions count from zero: 61'234 comes behind 50'000, which is 1.
    EXPECT_EQ(board->GetCurrentPlayerPosition(), 1u);

    Play(80);
    run->OnWon();
    EXPECT_EQ(Stored<SamuraiBlitzRecord>().samuraiBlitzData.playerTime, 61'234) << "the best one counts";
    Receive();

    // Here the cycle changes between loading and starting, so the level just loaded belongs to the
    // race before.
    run->LoadLevel([](const LevelData*) {});
    *content->GameContent(&SamuraiBlitzSettings::samuraiBlitz).nextUpdateAt += Day;  // during a film
    run->OnStarted();
    run->OnWon();
    EXPECT_FALSE(run->IsLevelCompleted()) << "the next cycle has another level";
}

TEST_F(SamuraiBlitzTest, KeepsATimeOfTheNewRaceWhileTheLastOnesPrizeWaits) {
    Serve("ended", "run-1");
    board->Fetch();
    Receive();
    Play(61);
    run->OnWon();
    EXPECT_EQ(Stored<SamuraiBlitzRecord>().samuraiBlitzData.playerTime, 61'000);
    // Has to be set before the prize is paid, because paying makes the game ask for the next
    // board. That one knows 90'000 for the player, so the better 61'000 must be sent.
    Serve("ongoing", "run-2", 90'000);
    board->Pay(*board->WaitingEnd());
    EXPECT_TRUE(IsAnsweredWithTime());
}

/// The server says that a race is over some seconds after it was.
TEST_F(SamuraiBlitzTest, CountsARunThatBeganBeforeTheLastRacesEndWasKnown) {
    // The first run starts after the end of run-1, but hears of that end only while it is played;
    // the win belongs to the new race and counts. The second run is cut off by the end of its own
    // race, so its win must leave the best time alone.
    Serve("ongoing", "run-1");
    board->Fetch();
    Receive();
    core.Step(1001);  // it has ended a second ago
    Serve("ended", "run-1");
    Start();
    run->OnPlayBegan();
    core.Step(3);
    Receive();
    // Stops the test here if there is no end, since the code below dereferences it.
    ASSERT_TRUE(board->WaitingEnd());
    run->OnWon();
    EXPECT_TRUE(run->IsLevelCompleted());

    Serve("ongoing", "run-2", 90'000);
    board->Pay(*board->WaitingEnd());
    Receive();
    Start();
    run->OnPlayBegan();
    core.Step(1);
    const int best = run->BestTime();
    Order("end_race");
    run->OnWon();
    EXPECT_EQ(run->BestTime(), best) << "its own race was over";
}

/// The game has just started, and its player goes straight into the new race.
TEST_F(SamuraiBlitzTest, CountsARunDuringWhichItFirstHearsOfTheLastRace) {
    // No board is known when the run starts. The end that arrives during play is that of the race
    // before, and must not be taken for the end of this one.
    Serve("ended", "run-1");
    Start();
    run->OnPlayBegan();
    core.Step(3);
    board->Fetch();
    Receive();
    ASSERT_TRUE(board->WaitingEnd());
    run->OnWon();
    EXPECT_TRUE(run->IsLevelCompleted());
}

// Play starts the run directly, without asking whether one may be started. So the last part checks
// that a run which slips through after the end still costs nothing.
TEST_F(SamuraiBlitzTest, SellsNoRunBetweenTwoRaces) {
    content->GameContent(&AdsSettings::adPlacementFlags).data.emplace().active = true;
    content->GameContent(&AdsSettings::adPlacementFlags).data->samuraiBlitz.play = true;
    Play(10);
    EXPECT_EQ(run->ReattemptPrice(), 600);
    EXPECT_TRUE(run->IsPlayOnWatchAdAvailable());
    *content->GameContent(&SamuraiBlitzSettings::samuraiBlitz).nextUpdateAt = Now() - 1000;
    EXPECT_FALSE(run->IsPlayOnWatchAdAvailable());
    Play(10);  // from a press in the last moment
    EXPECT_EQ(Coins(), 1000);
}

/// The server has no other board for the player until somebody has taken that prize.
TEST_F(SamuraiBlitzTest, SellsNoRunWhileAPrizeWaitsForANewerGame) {
    auto& settings = *content->GameContent(&SamuraiBlitzSettings::samuraiBlitz).data;
    content->GameContent(&AdsSettings::adPlacementFlags).data.emplace().active = true;
    content->GameContent(&AdsSettings::adPlacementFlags).data->samuraiBlitz.play = true;
    // Stands for a kind of prize that this game doesn't know. It is the entry for second place,
    // which the player holds, so the prize cannot be paid and holds up the next race.
    settings.rankRewards[1].reward[0].type = "wateringCan";
    Start();  // one is bought and on its way when the end comes
    run->OnPlayBegan();
    heldPrice->UseUp();
    run->OnPlayEnded();
    EXPECT_EQ(run->ReattemptPrice(), 600);
    Start();
    Serve("ended", "run-1");
    board->Fetch();
    Receive();
    // The end with the unknown prize has arrived between the start and this first touch, so the
    // 600 coins must not be lost.
    heldPrice->UseUp();
    EXPECT_EQ(Coins(), 1000);
    EXPECT_TRUE(run->IsActive() && run->IsHeldUp());
    EXPECT_FALSE(run->PlaySamuraiBlitz() || run->IsPlayOnWatchAdAvailable());
    settings.rankRewards[1].reward[0].type = "coin";  // as if it were known
    EXPECT_FALSE(run->IsHeldUp());
    EXPECT_TRUE(run->IsPlayOnWatchAdAvailable());

    // The same with a run paid by an advertisement: the hold-up comes between the start and the
    // first touch, and the paid run must still be there when it is over.
    run->PlaySamuraiBlitzAfterAd([] {});
    core.Step(1);
    Start();
    settings.rankRewards[1].reward[0].type = "wateringCan";
    heldPrice->UseUp();
    EXPECT_TRUE(run->IsHeldUp());
    settings.rankRewards[1].reward[0].type = "coin";
    EXPECT_EQ(run->ReattemptPrice(), 0) << "the advertisement still pays";
}

// The coins stay at 1000 throughout: one run is free, one is paid by an advertisement, and those
// touched after the end take nothing, whichever way they would have been paid.
TEST_F(SamuraiBlitzTest, TakesNothingForARunThatNeverCounts) {
    int64_t& raceEnd = *content->GameContent(&SamuraiBlitzSettings::samuraiBlitz).nextUpdateAt;
    const auto startInTheLastMoment = [&] {
        Start();
        run->OnPlayBegan();
        // Moves the end one second into the past just before the first touch and keeps the real
        // one. It is put back below, so that the price asked for afterwards is that of a running
        // race.
        const int64_t end = std::exchange(raceEnd, Now() - 1000);
        heldPrice->UseUp();
        run->OnPlayEnded();
        raceEnd = end;
    };
    startInTheLastMoment();
    EXPECT_EQ(run->ReattemptPrice(), 0) << "the free run is still there";
    Play(10);
    EXPECT_EQ(run->ReattemptPrice(), 600);
    startInTheLastMoment();
    EXPECT_EQ(Coins(), 1000);

    run->PlaySamuraiBlitzAfterAd([] {});
    core.Step(1);
    Start();
    user->LoadUserData({});  // the game has ended before the first touch
    core.Step(1);
    EXPECT_EQ(run->ReattemptPrice(), 0) << "the advertisement still pays";
    startInTheLastMoment();
    EXPECT_EQ(run->ReattemptPrice(), 0);
    Play(10);
    EXPECT_EQ(run->ReattemptPrice(), 600);
    EXPECT_EQ(Coins(), 1000);
}

// While the race goes on, a board that has been received is kept up to date without asking, so
// another Fetch sends nothing. Once its time is up, exactly one request goes out.
TEST_F(SamuraiBlitzTest, AsksForTheBoardOnlyWhileItsChangesDoNotComeByThemselves) {
    Serve("ongoing", "run-1");
    board->Fetch();
    Receive();
    requests = 0;
    board->Fetch();
    Wait([this] { return !client.IsBusy(); });
    EXPECT_EQ(requests, 0);
    core.Step(1004);  // it ended three seconds ago
    Receive();
    EXPECT_EQ(requests, 1);
}

// The first return of the line meets a failing server, the second a good one. The new board has
// two faster players, so position 2 shows that it was taken and that the failure blocked nothing.
TEST_F(SamuraiBlitzTest, AsksForTheBoardWhenTheLineIsBack) {
    Serve("ongoing", "run-1");
    board->Fetch();
    Receive();
    const Event<>& lineIsBack = core.services.Resolve<AblyService>()->OnReconnected;
    answer = "500 Error\r\n\r\n";
    lineIsBack.Raise();
    Wait([this] { return !client.IsBusy(); });
    ContestTest::Serve("ongoing", "run-1", {{"b", 40'000}, {"a", 50'000}, {"0", 70'000}});
    lineIsBack.Raise();
    Receive();
    EXPECT_EQ(board->GetCurrentPlayerPosition(), 2u);
}

TEST_F(SamuraiBlitzTest, AsksForTheEndUntilItIsKnown) {
    Serve("ongoing", "run-1");
    board->Fetch();
    Receive();
    WinOutOfReach();
    // The server still fails when the race's time runs out. Six more seconds must be enough for
    // another attempt, which then finds the end.
    core.Step(1004);
    Wait([this] { return !client.IsBusy(); });
    Serve("ended", "run-1");
    core.Step(6);
    Receive();
    EXPECT_TRUE(board->WaitingEnd());
}

/// The new race has no board before its first time.
TEST_F(SamuraiBlitzTest, ForgetsABoardWhoseTimeIsUpWhenThereIsNoOther) {
    Serve("ongoing", "run-1");
    board->Fetch();
    Receive();
    // A successful answer with an empty body means that there is no board.
    answer = "200 OK\r\n\r\n";
    core.Step(1004);
    Receive();
    EXPECT_FALSE(board->Board());
}

TEST_F(SamuraiBlitzTest, SendsATimeAgainThatTheServerDoesNotKnow) {
    Serve("ongoing", "run-1", 90'000);
    board->Fetch();
    Receive();
    WinOutOfReach();
    // Ends the failures left by the lost win. The board still has 90'000 for the player, and from
    // this the game sees that its 61'000 never arrived.
    Serve("ongoing", "run-1", 90'000);
    board->Fetch();
    EXPECT_TRUE(IsAnsweredWithTime());
}

/// Nobody looks at the board meanwhile.
TEST_F(SamuraiBlitzTest, SendsATimeByItselfOnceTheServerCanBeReached) {
    // Fetch is not called anywhere in this test, so the passing of time alone has to bring the
    // game to ask again.
    WinOutOfReach();
    core.Step(6);  // it isn't back yet
    Wait([this] { return !client.IsBusy(); });
    Serve("ongoing", "run-1", 90'000);
    core.Step(11);
    EXPECT_TRUE(IsAnsweredWithTime());
}

TEST_F(SamuraiBlitzTest, AsksEverMoreRarelyWhetherATimeIsWanted) {
    std::atomic<int> times = 0;
    // Declared after the counter that its handler changes, so that it is gone first. Its board
    // never has the player on it, which means that a time is wanted after each look, yet every
    // attempt to send one fails.
    SmallServer refusing([&](const std::string& request) -> std::string {
        if (request.starts_with("GET")) return Reply("ongoing", "run-1", PlayerScores{{"a", 50'000}});
        ++times;
        return "500 Error\r\n\r\n";
    });
    Ask(refusing.url);
    Play(61);
    run->OnWon();
    for (int second = 0; second < 3600; ++second) {
        core.Step(1);
        // Lets the answer to each second's request arrive before the clock goes on; otherwise the
        // hour would be over before the failures were noticed.
        Wait([this] { return !client.IsBusy(); });
    }
    // A fixed pause of ten seconds would give about 360 attempts in this hour. The bounds allow
    // only pauses that grow, without letting the game give up.
    EXPECT_GE(times, 10);
    EXPECT_LE(times, 18) << "the board that comes in between changes nothing";
}

/// The game has missed the end of the last race, whose board takes no times any more.
TEST_F(SamuraiBlitzTest, SendsATimeToTheNextRaceThatTheLastOneRefused) {
    Serve("ongoing", "run-1");
    board->Fetch();
    Receive();
    Play(61);
    // Set between the play and the win, so the sent time is answered with the end of run-1. The
    // time must be kept and offered to run-2, whose board has only 90'000.
    Serve("ended", "run-1");
    run->OnWon();
    Receive();
    Serve("ongoing", "run-2", 90'000);
    board->Pay(*board->WaitingEnd());
    EXPECT_TRUE(IsAnsweredWithTime());
}

TEST_F(SamuraiBlitzTest, OnlyTheBoardItselfEndsARace) {
    const LeaderboardResponse late{.status = "ongoing",
                                   .channel = "run-1",
                                   .endsInMs = 0,  // which would mean the end in the answer to a time
                                   .leaderboard = PlayerScores{{"0", 70'000}},
                                   .rankRewards = {}};
    // Both the time and the question for the board get this same answer. Its 70'000 is worse than
    // the 61'000 just sent, which must not lead to a third request.
    answer = "200 OK\r\n\r\n" + ToMessagePack(late);
    Play(61);
    requests = 0;
    run->OnWon();
    Receive();
    Wait([this] { return !client.IsBusy(); });
    EXPECT_FALSE(board->WaitingEnd());
    EXPECT_EQ(requests, 2) << "the time and the board, though that does not know the time";
}

// After the prize the server has no board, so there is none to compare the time with. It must be
// sent all the same, or the new race would never get its first one.
TEST_F(SamuraiBlitzTest, SendsTheFirstTimeAlsoWhenTheNextRaceHasNoBoardYet) {
    Serve("ended", "run-1");
    board->Fetch();
    Receive();
    board->Pay(*board->WaitingEnd());
    Wait([this] { return !client.IsBusy(); });
    answer = "200 OK\r\n\r\n";
    board->Fetch();
    Wait([this] { return !client.IsBusy(); });
    Play(61);
    run->OnWon();
    Wait([this] { return !client.IsBusy(); });
    EXPECT_TRUE(HasSentTime());
}

/// The server was asked for the board before it had heard of the time.
TEST_F(SamuraiBlitzTest, TakesTheAnswerToATimeThoughALaterOneHasOvertakenIt) {
    // The handler runs beside the test and waits on this flag, so it has to be atomic.
    std::atomic<bool> isHeldUp = true;
    SmallServer slow([&](const std::string&) {
        while (isHeldUp) std::this_thread::yield();
        return Reply("ongoing", "run-1", PlayerScores{{"a", 50'000}, {"0", 61'000}});
    });
    Play(61);
    // The time goes to the slow server and the question for the board, right after it, to the
    // usual one. The empty answer to the later request therefore comes first, and must not make
    // the game drop the board that follows.
    Ask(slow.url);
    run->OnWon();
    Ask(server.url);
    answer = "200 OK\r\n\r\n";
    board->Fetch();
    Receive();
    isHeldUp = false;
    Receive();
    EXPECT_EQ(board->GetCurrentPlayerPosition(), 1u);
}

/// The window with the board waits for an answer, and says so when none can come.
TEST_F(SamuraiBlitzTest, TellsAServerWithoutABoardFromOneThatIsOutOfReach) {
    std::string told;
    const Subscription answers = board->OnLeaderboardUpdated.Add([&] { told += "answer "; });
    const Subscription failures = board->OnOutOfReach.Add([&] { told += "failure "; });
    const auto hears = [&](const char* reply) {
        answer = reply;
        board->Fetch();
        Wait([this] { return !client.IsBusy(); });
        // Hands over what was heard and empties it, so that each call, and the check after the
        // win, sees only its own events.
        return std::exchange(told, "");
    };
    EXPECT_EQ(hears("200 OK\r\n\r\n"), "answer ");
    EXPECT_EQ(hears("500 Error\r\n\r\n"), "failure ");
    Play(61);
    run->OnWon();
    Wait([this] { return !client.IsBusy(); });
    EXPECT_EQ(told, "failure ") << "the time was not sent, and is not sent again at once";
}

TEST_F(SamuraiBlitzTest, BringsNothingToWhoeverNeverRan) {
    // The player is not on the board and the board's size is zero. Neither may be turned into a
    // rank that earns something.
    content->GameContent(&SamuraiBlitzSettings::samuraiBlitz).data->size = 0;
    ContestTest::Serve("ended", "run-1", {{"a", 50'000}});
    board->Fetch();
    Receive();
    ASSERT_TRUE(board->WaitingEnd());
    EXPECT_FALSE(board->WaitingEnd()->Reward().Any());
}

TEST_F(SamuraiBlitzTest, KeepsThePrizesOfTheBoardWhenATimeIsSent) {
    const LeaderboardResponse own{
        .status = "ongoing",
        .channel = "run-1",
        .endsInMs = 1'000'000,
        .leaderboard = PlayerScores{{"a", 50'000}, {"0", 70'000}},
        .rankRewards = Value::List{Value::Map{
            {"minRank", 2}, {"reward", Value::List{Value::Map{{"type", "coin"}, {"amount", 7}}}}}}};
    answer = "200 OK\r\n\r\n" + ToMessagePack(own);
    board->Fetch();
    Receive();
    Serve("ongoing", "run-1", 61'000);
    Play(61);
    run->OnWon();
    Receive();
    // The 7 coins come from the board's own prizes; the settings would give 50 for this rank. The
    // answer to the time must not replace them.
    EXPECT_EQ(TotalOf(board->GetRewardForPosition(2)._coins), 7);
}

TEST_F(SamuraiBlitzTest, PaysAPrizeOnceAndTogetherWithItsMark) {
    Serve("ended", "run-1");
    board->Fetch();
    Receive();
    std::vector<std::pair<int64_t, bool>> found;  // coins, and whether the board is marked as paid
    const auto look = [&] {
        // Reads both at one moment, so coins without the mark would show up as well as a mark
        // without the coins.
        found.emplace_back(Coins(), core.preferences.GetText("SB_Paid").starts_with("run-1/0\n"));
    };
    // A copy, so that the same end can be handed in twice whatever the first payment does to the
    // waiting one.
    const ContestEnd end = *board->WaitingEnd();
    for (int i = 0; i < 2; ++i) {
        board->Pay(end);
        look();
    }
    requests = 0;
    for (int i = 0; i < 100; ++i) {  // the server has not heard of it, and stays with this board
        client.Wait(2);
        client.Poll();
        core.Step(0.002f);
    }
    look();
    EXPECT_LT(requests, 8) << "nobody runs in circles";
    // Three looks, after the first payment, after the second and after all the polling, and each
    // finds 1000 + 50 coins and the mark.
    EXPECT_EQ(found, (std::vector<std::pair<int64_t, bool>>(3, {1050, true})));
    Serve("ended", "run-2");
    board->Fetch();
    Receive();
    board->Pay(*board->WaitingEnd());
    EXPECT_EQ(Coins(), 1100);

    Serve("ongoing", "run-3");
    board->Fetch();
    Receive();
    // An end ordered by a tester pays 50 each time, although the channel is the same in both
    // rounds.
    for (const int64_t coins : {1150, 1200}) {
        Order("end_race");
        board->Pay(*board->WaitingEnd());
        EXPECT_EQ(Coins(), coins) << "testers look at it as often as they want";
    }
}

}  // namespace
}  // namespace vantrel
