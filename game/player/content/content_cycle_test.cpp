#include "game/player/content/content_cycle.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

TEST(ContentCycleTest, ACycleOnlyFollowsAnEarlierOne) {
    constexpr int64_t now = 1'800'000'000'000, day = 86'400'000;
    const struct {
        const char* what;
        int64_t storedEnd;
        bool hasNextBegun;
    } cases[] = {{"a new player", 0, true},
                 {"the last one is over", now - day, true},
                 {"still the same", now, false},
                 {"the server has corrected it a little", now - 50'000, false},
                 {"the date was a year ahead", now + 365 * day, false}};
    for (const auto& [what, storedEnd, hasNextBegun] : cases) {
        int64_t end = storedEnd;
        EXPECT_EQ(ContentCycle::HasNextBegun(end, now), hasNextBegun) << what;
        EXPECT_EQ(end, now) << what;
    }
}

}  // namespace
}  // namespace vantrel
