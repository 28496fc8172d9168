/*
 * Starts the game's clock with a time server that does not answer, then moves the device's date by
 * a week. The time must go on by the seconds that were stepped, be the same for early handlers in
 * a frame, and remain when the game is gone.
 */
#include "game/ground/clock/date_time_utils.h"

#include <gtest/gtest.h>

#include "test_support/core_services.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

TEST(DateTimeUtilsTest, DoesNotFollowThePlayersClock) {
    const LogRecorder log;
    const UtcTime start = std::chrono::sys_days(std::chrono::days(20'000));
    {
        CoreServices core;
        core.clock.SetUtc(start);
        UtcTime seen;
        // Subscribed before `Init` adds its own update, so it may read the time before `_now` is
        // renewed.
        const Subscription early = core.hub.OnUpdate.Add([&](float) { seen = DateTimeUtils::GetUtcNow(); });
        int answers = 0;
        DateTimeUtils::Init(core.hub, "127.0.0.1", 9,
                            [&](const Result& result) { answers += result.Success(); });
        EXPECT_EQ(answers, 0);
        core.Step(3);  // nobody answers
        // The silence of the server is reported as a success too.
        EXPECT_EQ(answers, 1);

        core.clock.SetUtc(start + std::chrono::days(7));
        core.Step(90);
        // 3 and 90 seconds were stepped; the seven days don't count.
        EXPECT_EQ(DateTimeUtils::GetUtcNow(), start + std::chrono::seconds(93));
        EXPECT_EQ(seen, DateTimeUtils::GetUtcNow()) << "at any place in the frame";
        EXPECT_EQ(DateTimeUtils::SecondsLeft(ToUnixMs(start)), -93);
        // 60 seconds and one millisecond are left, which rounds up to 61.
        EXPECT_EQ(DateTimeUtils::SecondsLeft(DateTimeUtils::GenerateRelativeTimestamp(60) + 1), 61);
    }
    // The running clock went with the hub, so the answer is the time of its last update.
    EXPECT_EQ(DateTimeUtils::GetUtcNow(), start + std::chrono::seconds(93));  // outlives the game
}

}  // namespace
}  // namespace vantrel
