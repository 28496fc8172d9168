#include "game/pastimes/calendar/reward_calendar.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

using namespace std::chrono;

const sys_days FirstDay = 2025y / March / 1;

TEST(RewardCalendarTest, BringsOneRewardADayAndForgivesNoMissingDay) {
    WeeklyCalendarData data;
    const UtcTime lateEvening = FirstDay + hours(23) + minutes(59);
    RewardCalendar::RestartIfLost(data, lateEvening);
    ASSERT_TRUE(RewardCalendar::CanClaim(data, lateEvening)) << "a new player has one waiting";
    RewardCalendar::AdvanceDay(data, lateEvening);
    EXPECT_FALSE(RewardCalendar::CanClaim(data, lateEvening));
    EXPECT_FALSE(RewardCalendar::CanClaim(data, FirstDay + days(1))) << "exactly a day is left";
    EXPECT_TRUE(RewardCalendar::CanClaim(data, FirstDay + days(1) + milliseconds(1)));

    RewardCalendar::RestartIfLost(data, FirstDay + hours(47));
    EXPECT_EQ(data.day, 1);
    const UtcTime tooLate = FirstDay + days(2) + seconds(1);
    RewardCalendar::RestartIfLost(data, tooLate);
    EXPECT_EQ(data.day, 0);
    EXPECT_EQ(data.monthDay, 0);
    EXPECT_TRUE(RewardCalendar::CanClaim(data, tooLate))
        << "the first day waits, however often the player looks at it";
}

TEST(RewardCalendarTest, TakesTheSetsOfTheServerInTurn) {
    const auto coins = [](int amount) {
        return std::vector<ItemGameContent>{
            {.amount = amount, .type = "coin", .variant = {}, .skin = {}, .contents = {}}};
    };
    RewardCalendarGameContent content;
    // Three weeks: only where the number changes does a new one begin.
    content.weekly = {{5, 1, coins(10)}, {5, 7, coins(70)}, {9, 1, coins(11)}, {5, 1, coins(12)}};
    content.monthly = {{1, 7, coins(1)}, {1, 27, coins(2)}};
    WeeklyCalendarData data;
    const auto firstDay = [&] { return TotalOf(RewardCalendar::WeekReward(content, data, 1)->_coins); };
    for (const int expected : {10, 11, 12, 10}) {
        EXPECT_EQ(firstDay(), expected) << "week " << data.currentWeekIndex;
        for (int day = 0; day < RewardCalendar::WeekDays; ++day) RewardCalendar::AdvanceDay(data, FirstDay);
    }
    EXPECT_EQ(data.currentMonthIndex, 1);
    EXPECT_EQ(data.monthDay, 1);
    EXPECT_EQ(RewardCalendar::MonthRewards(content, data).size(), 2u)
        << "a single month is always the current one";
    EXPECT_FALSE(RewardCalendar::WeekReward({}, data, 1));
    content.monthly[0].reward[0].type = "wateringCan";
    EXPECT_EQ(RewardCalendar::MonthRewards(content, data).size(), 1u) << "only a newer game has that";
}

}  // namespace
}  // namespace vantrel
