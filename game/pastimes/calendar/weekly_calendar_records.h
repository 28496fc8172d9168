#pragma once

#include <vector>

#include "game/ground/items/items.h"
#include "game/player/content/feature_data.h"

namespace vantrel {

struct WeeklyCalendarData {
    int64_t retentionLossTime = 0;
    int day = 0, monthDay = 0, currentWeekIndex = 0, currentMonthIndex = 0;
};
BOOST_DESCRIBE_STRUCT(WeeklyCalendarData, (),
                      (retentionLossTime, day, monthDay, currentWeekIndex, currentMonthIndex))

struct RewardCalendarWeek {
    int week = 0;
    int day = 0;  ///< 1 to 7
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarWeek, (), (week, day, reward))

struct RewardCalendarMonth {
    int month = 0;
    int day = 0;  ///< 1 to 27
    std::vector<ItemGameContent> reward;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarMonth, (), (month, day, reward))

struct RewardCalendarGameContent : BaseGameContentFeature {
    std::vector<RewardCalendarWeek> weekly;
    std::vector<RewardCalendarMonth> monthly;
};
BOOST_DESCRIBE_STRUCT(RewardCalendarGameContent, (BaseGameContentFeature), (weekly, monthly))

/// The calendar's part of the player's record.
struct WeeklyCalendarRecord {
    WeeklyCalendarData weeklyCalendarData;
};
BOOST_DESCRIBE_STRUCT(WeeklyCalendarRecord, (), (weeklyCalendarData))

/// The calendar's part of the server's settings.
struct WeeklyCalendarSettings {
    FeatureData<RewardCalendarGameContent> rewardCalendar;
};
BOOST_DESCRIBE_STRUCT(WeeklyCalendarSettings, (), (rewardCalendar))

}  // namespace vantrel
