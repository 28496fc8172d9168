/*
 * Checks the weekly and yearly windows against fixed dates, most of them in a January that begins
 * on a Monday, so that day 8 is a Monday again and day 14 a Sunday. The cases lie close to the
 * edges and on both sides of the turn of the week.
 */
#include "game/ground/clock/time_range.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

using namespace std::chrono;

constexpr int Sunday = 0, Monday = 1, Tuesday = 2, Thursday = 4, Friday = 5, Saturday = 6;

/// 1 January 2024 was a Monday.
UtcTime At(int dayOfJanuary, int hour = 12, int minute = 0) {
    return sys_days(2024y / January / dayOfJanuary) + hours(hour) + minutes(minute);
}

TEST(TimeRangeTest, OpensEveryWeek) {
    const TimeRange weekend{{Friday, 18, 0}, {Monday, 6, 0}};
    // Saturday, Sunday and the last minute on Monday are inside; a minute after the end, Wednesday
    // and the last minute before Friday's start are not.
    const struct {
        UtcTime now;
        bool isActive;
    } cases[] = {{At(6), true},        {At(7), true},  {At(8, 5, 59), true},
                 {At(8, 6, 1), false}, {At(3), false}, {At(5, 17, 59), false}};
    for (const auto& [now, isActive] : cases) EXPECT_EQ(weekend.IsActive(now), isActive);
    // Monday the 1st has passed by Wednesday the 3rd, so the next end is on the 8th.
    EXPECT_EQ(weekend.ExpiresAt(At(3)), At(8, 6));

    const TimeRange always{{Tuesday, 10, 0}, {Tuesday, 10, 0}};
    EXPECT_TRUE(always.IsAllWeek());
    // An hour before and an hour after the shared moment, to try both sides of the turn.
    EXPECT_TRUE(always.IsActive(At(2, 9)));
    EXPECT_TRUE(always.IsActive(At(2, 11)));
}

TEST(TimeRangeTest, FindsStartAndEndOfAWindow) {
    const DayOfWeekAndHour start{Saturday, 12, 0}, end{Monday, 12, 0};
    EXPECT_EQ(start.GetStartDateTimeUtc(end, At(8)), At(6));    // Monday
    // The window is closed by now, and its last start is still the answer.
    EXPECT_EQ(start.GetStartDateTimeUtc(end, At(10)), At(6));   // Wednesday
    EXPECT_EQ(start.GetStartDateTimeUtc(end, At(14)), At(13));  // Sunday
    const DayOfWeekAndHour tuesday{Tuesday, 12, 0}, thursday{Thursday, 12, 0};
    // Tuesday to Thursday stays within the week, so Monday gets the start that is to come.
    EXPECT_EQ(tuesday.GetStartDateTimeUtc(thursday, At(8)), At(9));
    EXPECT_EQ(end.GetEndDateTimeUtc(At(8)), At(8));
    // One minute late, and the next Monday is a week away.
    EXPECT_EQ(end.GetEndDateTimeUtc(At(8, 12, 1)), At(15));
    // Sunday ends the week that Monday the 1st began, so it is the 7th and not the day before.
    EXPECT_EQ((DayOfWeekAndHour{Sunday, 0, 0}.GetDateTimeUtc(At(1))), At(7, 0));
}

TEST(TimeRangeTest, OpensEveryYear) {
    // Day before month: from 1 March to 1 April.
    const TimeRangeDayMonth march{1, 3, 1, 4};
    EXPECT_TRUE(march.IsActive(sys_days(2024y / March / 31) + hours(23)));
    // The window closes as its last day begins, so one minute into it is too late.
    EXPECT_FALSE(march.IsActive(sys_days(2024y / April / 1) + minutes(1)));
    const TimeRangeDayMonth february{1, 2, 29, 2};
    EXPECT_EQ(february.ExpiresAt(sys_days(2023y / February / 10)), UtcTime(sys_days(2023y / February / 28)));
}

}  // namespace
}  // namespace vantrel
