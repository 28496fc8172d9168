/*
 * Tests results, the operations queue, frame callbacks, timers, the resolvers, time helpers,
 * stored flags and actions. Where time matters, CoreServices supplies a clock that the test moves
 * itself: core.Step advances a frame and runs the updates, while core.clock.Step only moves the
 * clock, by separate amounts of game time and real time, until hub.Update is called. Many tests
 * append a mark to a string for each call and compare the whole string, which checks order and
 * number of calls together. Tests that count errors switch logging on and listen with a
 * LogRecorder.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <set>

#include "engine/base/clock.h"
#include "framework/core/client_version_utils.h"
#include "framework/core/debugger.h"
#include "framework/core/feature_resolver.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/action_service.h"
#include "framework/flow/io_service.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/operations_queue.h"
#include "framework/flow/time_utils.h"
#include "framework/flow/timer_service.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

TEST(ResultTest, FailureSpreadsAndSuccessNeverRepairs) {
    Result a, b = Result::Failure("b failed", 5);
    a.AddResult(b);
    b.AddMessage("later");  // both have one list now
    EXPECT_TRUE(a.Failed());
    // The failure is taken over from b, but its code 5 is not.
    EXPECT_EQ(a.ErrorCode(), 0);
    // A success adds its message and leaves the failure as it is.
    a.AddResult(Result(true, "fine"));
    EXPECT_EQ(a.ToString(), "Result successful: False\n1: b failed\n2: later\n3: fine\n");
    // The source is the very list that grows here. Its three messages must be added once, which
    // gives six, without the loop chasing its own end.
    a.AddResult(a);
    EXPECT_EQ(a.Messages().size(), 6u);
    EXPECT_EQ(ResultOf<int>::Failure("x", 5).Data, 0);
}

TEST(VersionCodeTest, IsAWholeNumberOrAFailure) {
    // Minor and patch take three digits each: 1 * 1000000 + 2 * 1000 + 3 = 1002003.
    EXPECT_EQ(ClientVersionUtils::GetVersionCode(ClientVersionUtils::Version("1.2.3")).Data, 1002003);
    // Plain text has to be a number up to its last character, so dots and a trailing letter are
    // refused, and the message quotes the text.
    for (const char* text : {"", "1.2", "1002b"})
        EXPECT_EQ(ClientVersionUtils::GetVersionCode(text).Messages(),
                  std::vector{"Failed parsing version code: " + std::string(text)});
}

TEST(ResultTest, SaysWhatIsMissing) {
    Result result;
    ValidateObjectAssigned(result, "_text", std::make_shared<int>(1));
    EXPECT_TRUE(result.Success());
    const std::vector<std::shared_ptr<int>> list = {std::make_shared<int>(1), nullptr,
                                                    std::make_shared<int>(3)};
    // One null among three elements breaks two rules at once: no nulls, and at least 3 elements,
    // of which only 2 count. Both are reported.
    ValidateCollectionAssigned(result, "_list", list, 3);
    ValidateExpression(result, ".Count > 1", false);
    EXPECT_EQ(result.ToString(),
              "Result successful: False\n1: _list: cannot contain null elements\n"
              "2: _list: must include minimum elements 2/3\n3: condition failed: .Count > 1\n");
}

class OperationsQueueTest : public testing::Test {
protected:
    /// A step that notes its start and reports when the test says so.
    OperationsQueue::Operation Step(const std::string& name) {
        return [this, name](Done done) {
            log += name;
            // Kept by name so that a test can finish the step with waiting[name], also twice or
            // after a cancel.
            waiting[name] = std::move(done);
        };
    }
    // A step that reports before it returns, so the queue has to cope with an end that arrives
    // while it is still starting the step.
    OperationsQueue::Operation Quick(const std::string& name, Result result = {}) {
        return [this, name, result](Done done) {
            log += name;
            done(result);
        };
    }
    Done End() {
        // Marks the end of a flow in the log: "!" for success, "?" for failure.
        return [this](const Result& result) { log += result.Success() ? "!" : "?"; };
    }

    CoreServices core;
    std::string log;
    std::map<std::string, Done> waiting;
};

TEST_F(OperationsQueueTest, GroupsRunOneAfterTheOther) {
    OperationsQueue::Create()
        ->Then("A", Quick("a"))
        ->And("B", Step("b"))
        ->And("C", Quick("c"))
        ->Then("D", Quick("d"))
        ->Finally(End())
        ->Run("flow");
    // C starts together with B and is done, but D has to wait until B has reported too.
    EXPECT_EQ(log, "abc");
    waiting["b"]({});
    waiting["b"]({});  // a second report is ignored
    EXPECT_EQ(log, "abcd!");
}

TEST_F(OperationsQueueTest, AFailureEndsTheFlowAfterItsGroup) {
    OperationsQueue::Create()
        ->Then("A", Quick("a", Result::Failure("no")))
        ->And("B", Step("b"))
        ->Then("C", Quick("c"))
        ->Finally(End())
        ->Run("flow");
    // B belongs to the group of the failed step and still starts. The end waits for its report,
    // and C is never started.
    EXPECT_EQ(log, "ab");
    waiting["b"]({});
    EXPECT_EQ(log, "ab?");

    log.clear();
    OperationsQueue::Create()
        ->Then("A", [](Done) { throw std::runtime_error("broken"); })
        ->Finally(End())
        ->Run("flow");
    // A queue without steps ends at once, and successfully.
    OperationsQueue::Create()->Finally(End())->Run("empty");
    EXPECT_EQ(log, "?!");
}

TEST_F(OperationsQueueTest, BranchesDelaysAndCancel) {
    const auto queue = OperationsQueue::Create(&core.timers);
    // The branch runs beside A, with its own steps in sequence. Its Finally without arguments
    // leads back to the outer queue, so the wait and D come after both A and C.
    queue->Then("A", Quick("a"))
        ->AndBranch("inner")
        ->Then("B", Step("b"))
        ->Then("C", Quick("c"))
        ->Finally()
        ->WaitMS(500)
        ->Then("D", Quick("d"))
        ->Then("E", Step("e"))
        ->Finally(End());
    EXPECT_EQ(queue->GetTotalOperationsCount(), 5);
    queue->Run("flow");
    EXPECT_EQ(log, "ab");
    waiting["b"]({});
    EXPECT_EQ(log, "abc");
    // The 500 ms begin when C is done: 0.4 s is too short, and 0.4 + 0.2 = 0.6 s is enough.
    core.Step(0.4f);
    EXPECT_EQ(log, "abc");
    core.Step(0.2f);
    EXPECT_EQ(log, "abcde");
    queue->Cancel();
    // E was already running when the queue was canceled. Its late report must not reach End, which
    // would add a mark.
    waiting["e"]({});
    EXPECT_EQ(log, "abcde");

    const auto canceled = OperationsQueue::Create(&core.timers);
    canceled->WaitMS(500)->Then("F", Quick("f"))->Finally(End())->Run("flow");
    canceled->Cancel();
    // A whole second would be more than the wait of 500 ms, so only the cancel keeps F and End
    // from running.
    core.Step(1);
    EXPECT_EQ(log, "abcde");

    const auto outer = OperationsQueue::Create();
    outer->Branch("inner")->Then("G", Step("g"))->Then("H", Quick("h"))->Finally()->Run("flow");
    outer->Cancel();
    waiting["g"]({});
    EXPECT_EQ(log, "abcdeg") << "a branch ends with the queue around it";
}

TEST(MonoServiceTest, Rhythms) {
    CoreServices core;
    std::string log;
    std::vector<float> seconds;
    Subscriptions kept;
    kept.push_back(core.hub.OnUpdate.Add([&](float) {
        if (core.clock.Frame() != 2) return;
        // Asked for during the update of frame 2: zero frames means still within this frame, one
        // means the next, hence "now2next3".
        core.hub.WaitForUpdateFrames(0, [&] { log += "now" + std::to_string(core.clock.Frame()); });
        core.hub.WaitForUpdateFrames(1, [&] { log += "next" + std::to_string(core.clock.Frame()); });
    }));
    kept.push_back(core.hub.OnPerSecondUpdate.Add([&](float s) { seconds.push_back(s); }));
    // Seven steps make 2.8 s. A full second is passed only on every third step, so there are two
    // calls, and the second gets the 1.2 s that really went by, not a rounded 1.
    for (int i = 0; i < 7; ++i) core.Step(0.4f);
    EXPECT_EQ(log, "now2next3");
    ASSERT_EQ(seconds.size(), 2u);
    EXPECT_NEAR(seconds[1], 1.2f, 1e-4);
}

TEST(TimerServiceTest, GameTimeIgnoresAPauseAndRealTimeGetsItAtOnce) {
    CoreServices core;
    int game = 0, real = 0, never = 0;
    std::vector<float> ticks;
    core.timers.StartTimer(3, [&] { ++game; }, {.onTick = [&](float left) { ticks.push_back(left); }});
    const auto recurring = core.timers.StartTimer(
        1, [&] { ++real; }, {.timeMode = TimerService::TimeMode::RealTime, .recurring = true});
    // Half a second of game time but 3.5 s of real time, as after a pause. The timer of 3 s counts
    // game time and must not end.
    core.clock.Step(0.5, 3.5);
    core.hub.Update();
    EXPECT_EQ(game, 0);
    // Three ends of the recurring timer lie within 3.5 s, but one update delivers only one. The
    // next steps bring the other two, and at 3.8 s the fourth isn't due yet.
    EXPECT_EQ(real, 1);
    core.Step(0.1f);
    core.Step(0.1f);
    core.Step(0.1f);
    EXPECT_EQ(real, 3);
    recurring->PauseTimer();
    core.Step(3);
    EXPECT_EQ(real, 3);
    // Game time has reached 0.5 + 0.3 + 3 = 3.8 s, so the first timer is over. The paused one has
    // not moved.
    EXPECT_EQ(game, 1);
    // onTick is also called in the frame in which the timer ends, with nothing or less than
    // nothing left.
    EXPECT_LE(ticks.back(), 0);

    // A timer of no length calls its handler inside StartTimer and comes back already inactive.
    EXPECT_FALSE(core.timers.StartTimer(0, [&] { ++game; })->IsActive());
    EXPECT_EQ(game, 2);
    core.timers.StartTimer(1, [&] { ++never; });
    // Disposing drops running timers without calling their handlers, and from then on StartTimer
    // returns null.
    core.timers.Dispose();
    core.Step(2);
    EXPECT_EQ(never, 0);
    EXPECT_EQ(core.timers.StartTimer(1, {}), nullptr);
}

TEST(TimerServiceTest, ATimerOfDaysEndsInTime) {
    CoreServices core;
    // Near 604,800 a float moves in steps of 1/16 s. Adding a frame of 1/60 s to such a number
    // changes nothing, so a timer that summed up in float would stand still here.
    constexpr float week = 604'800;
    bool isOver = false;
    core.timers.StartTimer(week, [&] { isOver = true; }, {.timeMode = TimerService::TimeMode::RealTime});
    core.clock.Step(0.3, double{week} - 1);  // the device has slept
    core.hub.Update();
    // One second is left after the sleep. These 59 frames use 0.983 s of it, and the next 0.1 s
    // ends the timer.
    for (int frame = 0; frame < 59; ++frame) core.Step(1 / 60.0f);
    EXPECT_FALSE(isOver);
    core.Step(0.1f);
    EXPECT_TRUE(isOver);
}

TEST(TimerServiceTest, ACountdownInSecondsSkipsNoneAndIsNeverEarly) {
    CoreServices core;
    core.Step(0.7f);  // it begins between two ticks
    const double start = core.clock.RealTime();
    double end = 0;
    std::vector<float> left;
    core.timers.StartTimer(200, [&] { end = core.clock.RealTime(); },
                           {.timeMode = TimerService::TimeMode::RealTime,
                            .mode = TimerService::Mode::PerSecondUpdate,
                            .onTick = [&](float seconds) { left.push_back(seconds); }});
    for (int frame = 0; frame < 100 * 60; ++frame) core.Step(1 / 59.5f);  // these never meet a second exactly
    // Each tick must report exactly one second less than the one before, although the frame that
    // brings it may be a little late.
    for (size_t i = 1; i < left.size(); ++i) EXPECT_NEAR(left[i - 1] - left[i], 1, 0.001f);
    core.clock.Step(0, 50);  // after a pause it is right at once
    core.hub.Update();
    EXPECT_NEAR(left.back(), start + 200 - core.clock.RealTime(), 1);
    // About 49 s are left after 100.8 s of frames and the pause of 50 s. The loop allows twice
    // that and stops once the end is noted.
    for (int frame = 0; frame < 100 * 60 && end == 0; ++frame) core.Step(1 / 59.5f);
    // The end may come up to one second late but not before 200 s.
    EXPECT_NEAR(end - start, 200.5, 0.5);
}

TEST(TimerServiceTest, ATimerThatStartsAfterAPauseDoesNotCountIt) {
    for (const auto mode : {TimerService::Mode::Update, TimerService::Mode::PerSecondUpdate}) {
        CoreServices core;
        core.Step(0.1f);
        // The clock jumps by 300 s and no update has seen it yet. The timer starts in this gap,
        // and the next update must not charge it for time before its start.
        core.clock.Step(0.1, 300);
        const auto timer = core.timers.StartTimer(
            100, {}, {.timeMode = TimerService::TimeMode::RealTime, .mode = mode, .onTick = {}});
        EXPECT_EQ(timer->SecondsLeft(), 100);
        for (int frame = 0; frame < 20; ++frame) core.Step(0.1f);
        EXPECT_TRUE(timer->IsActive());
        // 20 steps of 0.1 s leave 98 s. The tolerance exceeds a second because a timer in the
        // per-second mode may lag that far behind.
        EXPECT_NEAR(timer->SecondsLeft(), 98, 1.2f);
        timer->StopTimer();  // it would live on
    }
}

struct Broken : BaseFeature {
    void Initialize() override { throw std::runtime_error("no content"); }
};
struct Working : BaseFeature {
    void Initialize() override { isReady = true; }
    bool isReady = false;
};

TEST(TimerServiceTest, WhoAsksInVainAsksEverMoreRarelyAndNotWithAllOthers) {
    CoreServices core;
    std::set<std::vector<int>> games;
    for (const uint64_t seed : {1, 2, 3}) {
        // Each game gets its own seed, so its waits are random but the same in every test run.
        TimerService timers{Random(seed)};
        timers.Init(core.services, core.configs);
        float backoff = 64;
        std::vector<int> waits;
        int since = 0;
        const std::function<void()> ask = [&] {
            // The first call comes before any second has passed and is not a wait. Later ones note
            // the seconds since the last and start counting again at 0.
            if (since > 0) waits.push_back(std::exchange(since, 0));
            // RetryLater takes backoff by reference and raises it, so each retry is planned with a
            // longer wait than the last, up to the limit.
            timers.RetryLater(backoff, ask);
        };
        for (ask(); waits.size() < 6; ++since) core.Step(1);
        games.insert(waits);
        // The longest wait doubles from 64 and stops at 600. The real one lies between half of it
        // and all of it, with a second of slack because time moves in whole seconds.
        const int longest[] = {64, 128, 256, 512, 600, 600};
        for (size_t i = 0; i < waits.size(); ++i) {
            EXPECT_GE(waits[i], longest[i] / 2 - 1);
            EXPECT_LE(waits[i], longest[i] + 1);
        }
        // One more retry is still planned, and it refers to locals of this loop. It has to go
        // before they do.
        timers.Dispose();
    }
    EXPECT_EQ(games.size(), 3u);
}

TEST(TimerServiceTest, OnceTheNetworkIsBackAllAskSoonButNotTogether) {
    CoreServices core;
    std::set<int> seconds;
    bool hasAskedEarly = false, isOver = false;
    for (int i = 0; i < 30; ++i) {
        // Lives for one iteration only, so RetryLater must be done with it when it returns.
        float backoff = 600;
        core.timers.RetryLater(backoff, [&] { seconds.insert(static_cast<int>(core.clock.RealTime())); });
    }
    float backoff = 2;
    // This one would ask within 2 s anyway, and the return of the network must not push it back.
    core.timers.RetryLater(backoff, [&] { hasAskedEarly = true; });
    const auto other = core.timers.StartTimer(100, [&] { isOver = true; },
                                              {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
    core.timers.NetworkIsBack();
    for (int second = 0; second < 22; ++second) {
        core.Step(1);
        EXPECT_TRUE(hasAskedEarly || second < 2);
    }
    // The thirty would have waited 300 s or more. Now all ask within about 20 s, on more than ten
    // different seconds, so the server doesn't get them in one burst.
    EXPECT_GT(seconds.size(), 10u);
    EXPECT_GE(*seconds.begin(), 1);
    EXPECT_LE(*seconds.rbegin(), 21);
    EXPECT_FALSE(isOver) << "it doesn't wait for the network";
    other->StopTimer();
    core.Step(600);  // nobody asks twice
}

TEST(TimerServiceTest, ANetworkThatComesAndGoesLetsNobodyAskAllTheTime) {
    CoreServices core;
    float backoff = 5;
    int asked = 0;
    const std::function<void()> ask = [&] {
        ++asked;
        core.timers.RetryLater(backoff, ask);
    };
    ask();
    for (int second = 0; second < 7200; ++second) {
        core.Step(1);
        // The network returns every second. If each return cut the wait to some 20 s, there would
        // be about 360 calls in 7200 s.
        core.timers.NetworkIsBack();
    }
    // Waits of at least 600 / 2 = 300 s allow 24 calls in that time, plus a few while the backoff
    // grows from 5, which stays below 50.
    EXPECT_LT(asked, 50);
    EXPECT_EQ(backoff, 600);
    core.timers.Dispose();
}

TEST(FeatureResolverTest, AFeatureThatFailsDoesNotStopTheNext) {
    const LogRecorder log;
    CoreServices core;
    Debugger::IsEnableLogs = true;
    FeatureResolver features;
    features.Init(core.services, core.configs);
    features.Inject<Broken>(std::make_shared<Broken>());
    const Working& first = features.Inject<Working>(std::make_shared<Working>());
    // A second feature of the same type is refused with an error, and the first stays in place.
    features.Inject<Working>(std::make_shared<Working>());
    features.InitFeatures();
    EXPECT_TRUE(first.isReady);
    EXPECT_EQ(features.Resolve<Working>(), &first);
    EXPECT_EQ(log.Count(LogType::Error, "Exception trying to add feature: Broken\nMessage: no content"), 1);
    EXPECT_EQ(log.Count(LogType::Error, "Exception trying to add feature: Working"), 1);
}

struct Disabled : ConfiguredService<MonoConfig> {
    bool IsEnabled() const override { return false; }
    // A service that is switched off must never be initialized, so getting here fails the test.
    void Initialize() override { FAIL(); }
};
struct Plain : BaseService {};

TEST(ServiceResolverTest, KeysResolveWhenTheyMay) {
    const LogRecorder log;
    Debugger::IsEnableLogs = true;
    const TextAssets assets;
    const Preferences preferences;
    ConfigResolver configs(const_cast<TextAssets&>(assets), preferences);
    ServiceResolver services(configs);
    const Plain& plain = services.Inject<Plain>(std::make_shared<Plain>());
    services.Inject<Disabled>(std::make_shared<Disabled>());
    // Before InitializeServices a key resolves to null, unless it has been allowed to resolve
    // early.
    EXPECT_EQ(services.Resolve<Plain>(), nullptr);
    services.AllowEarlyResolve<Plain>();
    EXPECT_EQ(services.Resolve<Plain>(), &plain);
    services.InitializeServices();
    EXPECT_TRUE(plain.IsInitialized());
    // A disabled service can still be found, so callers have to look at its state rather than
    // expect null.
    EXPECT_NE(services.Resolve<Disabled>(), nullptr);
    EXPECT_FALSE(services.Resolve<Disabled>()->IsInitialized());
    const TimerService& late = services.Inject<TimerService>(std::make_shared<TimerService>());
    // Whoever is injected after the others were initialized is initialized at once.
    EXPECT_TRUE(late.IsInitialized());
    services.Inject<Plain>(std::make_shared<Plain>());
    EXPECT_EQ(services.Resolve<Plain>(), &plain);
    EXPECT_EQ(log.Count(LogType::Error, "Exception trying to add service: Plain"), 1);
    services.DisposeAllServices();
    EXPECT_EQ(services.Resolve<Plain>(), nullptr);
}

TEST(ConfigResolverTest, TheBaseOfARecordDecidesWhereItLies) {
    TextAssets assets;
    assets.data["config/EnvironmentConfig"] = R"({"_environment":2})";
    // The same record lies in two folders with different rates, so the rate shows which folder was
    // read.
    assets.data["config/production/MonoConfig"] = R"({"SlowUpdateRate":7})";
    assets.data["config/qa/MonoConfig"] = R"({"SlowUpdateRate":9,"KillSwitch":true})";
    const struct {
        const char* stored;
        Environment environment;
        int rate;
    } cases[] = {{"", Environment::qa, 9},
                 {"production", Environment::production, 7},
                 {"Production", Environment::qa, 9}};
    for (const auto& [stored, environment, rate] : cases) {
        Preferences preferences;
        // A stored environment wins over the one in the assets, but only if spelled exactly:
        // "Production" is not recognized and leaves qa.
        preferences.SetText("environment", stored);
        ConfigResolver configs(assets, preferences);
        EXPECT_EQ(configs.Environment(), environment) << stored;
        EXPECT_TRUE(configs.IsDebug());
        ASSERT_NE(configs.GetConfig<MonoConfig>(), nullptr);
        EXPECT_EQ(configs.GetConfig<MonoConfig>()->SlowUpdateRate, rate);
    }
}

TEST_F(OperationsQueueTest, StepsCanBeOptionalSkippedAndHandValuesOn) {
    const auto part = OperationsQueue::Create()->Then("p", Quick("p"))->Then("q", Quick("q"));
    OperationsQueue::Create()
        ->ThenOptional("a", Quick("a", Result::Failure("why not")))
        ->If(false)
        ->Then("b", Quick("b"))
        ->If([] { return false; })
        ->Then("c", Quick("c"))
        ->Add(part, "part")
        ->ThenSend<int>("d", [](const auto& done) { done(ResultOf<int>(7)); })
        ->ThenSendReceive<int, int>(
            "twice", [](const int& value, const auto& done) { done(ResultOf<int>(2 * value)); })
        ->ThenReceive<int>("e",
                           [this](const int& value, Done done) {
                               log += std::to_string(value);
                               Report(done);
                           })
        ->Finally(End())
        ->Run("values");
    // The value travels from d as 7, is doubled to 14 and is written by e.
    EXPECT_EQ(log, "apq14!");
    log.clear();
    const auto half = [](const int& value, const auto& done) { done(ResultOf<int>(value / 2)); };
    const auto tell = [this](const ResultOf<int>& end) {
        log += end.Success() ? std::to_string(end.Data) : "failed";
    };
    OperationsQueue::Do(12)->ThenSendReceive<int, int>("half", half)->Finally<int>(tell)->Run("given");
    // A step that hands nothing on breaks the chain, so the typed end gets a failure instead of
    // the 12 from the start.
    OperationsQueue::Do(12)->Then("a", Quick("a"))->Finally<int>(tell)->Run("nothing left");
    EXPECT_EQ(log, "6afailed");
    log.clear();
    OperationsQueue::Create()
        ->Then("a", Quick("a"))
        ->ThenReceive<int>("e", [](const int&, const Done& done) { Report(done); })
        ->Finally(End())
        ->Run("no value");
    // The receiver would report success, so the "?" shows that it isn't even called without a
    // value.
    EXPECT_EQ(log, "a?");
}

TEST(RecurrenceTest, AWindowComesAgain) {
    using State = Recurrence::State;
    // The first one opens at 1000, 6000, 11000 and so on, for 1000 ms each time, until 100000. At
    // 6400 it has 7000 - 6400 = 600 left, and at 7500 the next opening is 11000 - 7500 = 3500
    // away. The second is a single window from 1000 to 3000, so at 4000 its time is -1000.
    const Recurrence often(1000, 100000, 1000, 5000), once(1000, 3000);
    const struct {
        const Recurrence& recurrence;
        UnixMs now;
        State state;
        UnixMs time;
    } cases[] = {{often, 0, State::NotStarted, 1000}, {often, 7500, State::Pending, 3500},
                 {often, 6400, State::Active, 600},   {often, 100000, State::Expired, 0},
                 {once, 1500, State::Active, 1500},   {once, 4000, State::Expired, -1000}};
    for (const auto& [recurrence, now, state, time] : cases) {
        const auto status = recurrence.GetRecurrenceStatus(now);
        EXPECT_EQ(status.state, state) << now;
        EXPECT_EQ(status.timeMS, time) << now;
    }
}

TEST(TimeUtilsTest, OnlyASoundAnswerSetsTheClock) {
    std::string reply(48, '\0');
    reply[0] = 0x1C;
    reply.replace(40, 4, "\xE9\x5B\x0E\0", 4);
    EXPECT_EQ(ToUnixMs(*TimeUtils::GetNtpReceiveTimestamp(reply)), 1706069888000);
    // NTP counts seconds in 32 bits and starts again at 0 in 2036, so a tiny count has to be read
    // as a time after that turn, not as one in 1900.
    reply.replace(40, 4, "\0\0\0\x01", 4);  // after 2036
    EXPECT_GT(ToUnixMs(*TimeUtils::GetNtpReceiveTimestamp(reply)), 2085978496000);
    // One byte short of the 48 that a reply needs.
    EXPECT_FALSE(TimeUtils::GetNtpReceiveTimestamp(reply.substr(0, 47)));
    // Now the seconds are all zero, which counts as no answer rather than as a date.
    reply[43] = 0;
    EXPECT_FALSE(TimeUtils::GetNtpReceiveTimestamp(reply));
    EXPECT_TRUE(TimeUtils::IsTimeSpanCurrentlyActive(0, 0, 5));
    EXPECT_FALSE(TimeUtils::IsTimeSpanCurrentlyActive(6, 0, 5));
    EXPECT_FALSE(TimeUtils::IsTimeSpanCurrentlyActive(1, 5, 5));
}

TEST(TimeUtilsTest, TheDeviceMayTravelWhileTheGameRuns) {
    using std::chrono::hours;
    const UtcTime noon{hours(12)};
    // The zone changes between two calls in one process, so ToLocal may not keep the zone it saw
    // first. In TZ the sign is reversed: JST-9 is nine hours ahead of UTC, PST8 eight behind.
    setenv("TZ", "JST-9", 1);
    EXPECT_EQ(TimeUtils::ToLocal(noon), noon + hours(9));
    setenv("TZ", "PST8", 1);
    EXPECT_EQ(TimeUtils::ToLocal(noon), noon - hours(8));
    // The variable belongs to the whole process, so later tests would otherwise run in the wrong
    // zone.
    setenv("TZ", "UTC0", 1);  // as for all tests
}

TEST(ABTestingServiceTest, LiveFlagsReplaceTheStoredOnes) {
    Preferences preferences;
    preferences.SetText("ab_testing_saved_flags", R"({"Flags":[{"Key":"a","Value":true}]})");
    ABTestingService flags(preferences);
    EXPECT_TRUE(flags.FlagEnabled("a", true));
    EXPECT_FALSE(flags.FlagEnabled("a", false));
    flags.InitFlags({{"b", true}});
    // The new set replaces the old one and is not merged with it: a is gone, in memory and in the
    // preferences.
    EXPECT_FALSE(flags.FlagEnabled("a", true));
    EXPECT_EQ(preferences.GetText("ab_testing_saved_flags"), R"({"Flags":[{"Key":"b","Value":true}]})");
    const LogRecorder log;
    Debugger::IsEnableLogs = true;
    preferences.SetText("ab_testing_saved_flags", "{");
    // A fresh service has no live flags and must read the broken text, which the one above would
    // no longer look at.
    EXPECT_FALSE(ABTestingService(preferences).FlagEnabled("b", true));
    EXPECT_EQ(log.Count(LogType::Error, "can't parse savedValue"), 1);
}

// The two enumerations clash on purpose: 7 is both Open and Close, and Open is both 7 and 8. Only
// Count is free of conflicts.
enum class First { None = 0, Open = 7 };
BOOST_DESCRIBE_ENUM(First, None, Open)
enum class Second { Close = 7, Open = 8, Count = 9 };
BOOST_DESCRIBE_ENUM(Second, Close, Open, Count)

TEST(IOServiceTest, OneActionEveryThirdFrame) {
    CoreServices core;
    std::string calls;
    // The record exists but sets no field, so the rhythm tested is the one the service has by
    // itself.
    core.assets.data["config/Common/IOServiceConfig"] = "{}";
    const auto io = std::make_shared<IOService>();
    core.services.Inject<IOService>(io);
    for (const char* name : {"a", "b"}) io->AddAction([&calls, name] { calls += name; });
    for (int i = 0; i < 6; ++i) {
        core.Step(0.1f);
        calls += ".";
    }
    EXPECT_EQ(std::ranges::count(calls, '.'), 6);
    // A distance of 4 means "a...b": three frames end between the two actions.
    EXPECT_EQ(calls.find('b') - calls.find('a'), 4u) << calls;
    core.services.DisposeAllServices();
    // No more frames will serve the queue after disposal, so the action runs inside AddAction
    // instead of being lost.
    io->AddAction([&calls] { calls = "at once"; });
    EXPECT_EQ(calls, "at once");
}

TEST(ActionServiceTest, IdsAndNamesDoNotOverlap) {
    const LogRecorder log;
    Debugger::IsEnableLogs = true;
    ActionService actions;
    std::string calls;
    const auto note = [&](const char* text) {
        return [&calls, text](Done done) {
            calls += text;
            Report(done);
        };
    };
    actions.BindAction(First::None, note("none"));
    actions.BindAction(First::Open, note("open "));
    actions.BindAction(Second::Close, note("close"));
    actions.BindAction(Second::Open, note("other"));
    // One error each for the reserved id 0, the taken id 7 and the taken name Open.
    EXPECT_EQ(log.Count(LogType::Error), 3);
    actions.BindAction<Second, int>(Second::Count, [&](const int& n, Done done) {
        calls += std::to_string(n);
        Report(done);
    });
    Result last;
    const Done end = [&](const Result& result) {
        calls += result.Success() ? "! " : "? ";
        last = result;
    };
    actions.RunAction(First::Open, {}, end);
    // Close was refused, but its id 7 leads to Open. The names differ, so this fails instead of
    // running the wrong handler.
    actions.RunAction(Second::Close, {}, end);
    actions.RunAction(Second::Count, {5, nullptr}, end);
    // The type must be exactly int. A bool is refused, although the language would convert it to
    // 1.
    actions.RunAction(Second::Count, {true, nullptr}, end);
    EXPECT_EQ(last.Messages(),
              std::vector<std::string>{"Cannot run action: Count - failed to cast data from: True to: int"});
    actions.RunAction(static_cast<Second>(99), {}, end);
    EXPECT_EQ(calls, "open ! ? 5! ? ? ");
}

}  // namespace
}  // namespace vantrel
