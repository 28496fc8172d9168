#include "standin/schedule.h"

#include <gtest/gtest.h>

#include "engine/records/json.h"

namespace vantrel {
namespace {

TEST(ScheduleTest, FeaturesComeAndGoWithTheWeek) {
    constexpr int64_t hour = 3'600'000, monday = 1'766'361'600'000;  // December 22nd, 2025
    Value feature;
    ASSERT_TRUE(
        FromJson(R"({"data":{"active":true,"tiers":[1]},"cycle":{"days":7,"pauseHours":6}})", feature));
    const struct {
        int64_t now, next;
        bool isActive;
    } cases[] = {{monday - 1, monday, false},
                 {monday, monday + 162 * hour, true},
                 {monday + 162 * hour - 1, monday + 162 * hour, true},
                 {monday + 162 * hour, monday + 168 * hour, false}};
    for (const auto& [now, next, isActive] : cases) {
        const Value sent = Scheduled(feature, now);
        EXPECT_EQ(sent.Find("nextUpdateAt")->Number(), static_cast<double>(next)) << now;
        EXPECT_EQ(sent.Find("data")->Find("active")->IsTrue(), isActive) << now;
        EXPECT_TRUE(sent.Find("data")->Find("tiers"));
    }
    feature["cycle"]["startDay"] = 2;
    EXPECT_EQ(Scheduled(feature, monday).Find("nextUpdateAt")->Number(),
              static_cast<double>(monday + 42 * hour));
    const Value steady(Value::Map{{"data", 1}, {"nextUpdateAt", Value()}});
    EXPECT_EQ(Scheduled(steady, monday), steady);
}

}  // namespace
}  // namespace vantrel
