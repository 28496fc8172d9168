/*
 * Exercises events, weak references and the clock through their public calls. The event tests
 * change the list of listeners from inside a running callback, then read the effect from a string
 * or a counter that the callbacks write to.
 */
#include "engine/base/event.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/base/clock.h"
#include "engine/base/ref.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

TEST(EventTest, CallsInOrderAndSkipsWhoeverLeftDuringTheRaise) {
    Event<int> event;
    std::string calls;
    // Declared before the callbacks that capture them. `late` has to outlive the callback that
    // fills it, or "d" would be unsubscribed at once.
    Subscription second, late;
    const Subscription first = event.Add([&](int n) {
        calls += "a" + std::to_string(n);
        second.End();
        if (n == 1) late = event.Add([&](int m) { calls += "d" + std::to_string(m); });
    });
    second = event.Add([&](int) { calls += "b"; });
    const Subscription third = event.Add([&](int) { calls += "c"; });

    // "a" ends `second` before its turn, so "b" stays silent, and "d", added during this raise, is
    // first heard in the next one.
    event.Raise(1);
    EXPECT_EQ(calls, "a1c");
    event.Raise(2);
    EXPECT_EQ(calls, "a1ca2cd2");
}

TEST(EventTest, SurvivesItsOwnEndAndACallbackThatThrows) {
    const LogRecorder log;
    auto event = std::make_optional<Event<>>();
    int calls = 0;
    const Subscription a = event->Add([] { throw std::runtime_error("broken"); });
    const Subscription b = event->Add([&] { event.reset(); });
    const Subscription c = event->Add([&] { ++calls; });
    // "b" destroys the event halfway, yet "c" still counts to 1, since the raise holds its own
    // share of the slots.
    event->Raise();
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(log.Count(LogType::Exception, "broken"), 1);
}

struct Thing : Tracked {
    using Tracked::MarkGone;
};

TEST(RefTest, TurnsEmptyAtOnceWhenItsTargetIsGone) {
    auto thing = std::make_unique<Thing>();
    const Ref<Thing> ref = *thing;
    const Ref<const Thing> copy = ref;
    EXPECT_EQ(ref.Get(), thing.get());
    thing->MarkGone();
    EXPECT_FALSE(ref);
    EXPECT_FALSE(copy);
    // A reference made after the end is empty too, as it shares the same block.
    EXPECT_FALSE(Ref<Thing>(thing.get()));
    thing.reset();
    EXPECT_FALSE(ref);
}

TEST(ClockTest, TheDateFollowsRealTimeWithoutLosingParts) {
    Clock clock;
    clock.SetUtc(UtcTime(std::chrono::milliseconds(1000)));
    // 30 steps of 1/30 s add 1000 ms to the first 1000. Cutting each step to 33 ms would give 1990
    // and fail.
    for (int i = 0; i < 30; ++i) clock.Step(1 / 120.0, 1 / 30.0);
    EXPECT_NEAR(clock.Time(), 0.25, 1e-4);
    EXPECT_NEAR(static_cast<double>(clock.UtcNow().time_since_epoch().count()), 2000, 1);
}

}  // namespace
}  // namespace vantrel
