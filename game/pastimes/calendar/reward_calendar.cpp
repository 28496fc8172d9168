#include "game/pastimes/calendar/reward_calendar.h"

#include "framework/flow/time_utils.h"

namespace vantrel::RewardCalendar {

namespace {

using std::chrono::hours;

/// Sets stand one after the other and begin where their number changes. Gives the one whose turn it is.
template <class TDay>
std::vector<TDay> CurrentSet(const std::vector<TDay>& days, int TDay::*number, int completedSets) {
    std::vector<std::vector<TDay>> sets;
    for (const TDay& day : days) {
        if (sets.empty() || sets.back().back().*number != day.*number) sets.emplace_back();
        sets.back().push_back(day);
    }
    return sets.empty() ? std::vector<TDay>() : sets[static_cast<size_t>(completedSets) % sets.size()];
}

UtcTime LossTime(const WeeklyCalendarData& data) {
    return UtcTime(std::chrono::milliseconds(data.retentionLossTime));
}

}  // namespace

bool CanClaim(const WeeklyCalendarData& data, UtcTime now) { return LossTime(data) - now < hours(24); }

void RestartIfLost(WeeklyCalendarData& data, UtcTime now) {
    if (data.retentionLossTime == 0 || now <= LossTime(data)) return;
    data.day = data.monthDay = 0;
    data.retentionLossTime = 0;
}

void AdvanceDay(WeeklyCalendarData& data, UtcTime now) {
    if (++data.day >= WeekDays) {
        data.day = 0;
        ++data.currentWeekIndex;
    }
    if (++data.monthDay >= MonthDays) {
        data.monthDay = 0;
        ++data.currentMonthIndex;
    }
    data.retentionLossTime = ToUnixMs(std::chrono::floor<std::chrono::days>(now) + hours(RetentionLossHours));
}

std::optional<Items> WeekReward(const RewardCalendarGameContent& content, const WeeklyCalendarData& data,
                                int day) {
    for (const RewardCalendarWeek& entry :
         CurrentSet(content.weekly, &RewardCalendarWeek::week, data.currentWeekIndex)) {
        if (entry.day == day && CanBeGiven(entry.reward)) return FromGameContentItems(entry.reward);
    }
    return {};
}

std::vector<RewardCalendarMonth> MonthRewards(const RewardCalendarGameContent& content,
                                              const WeeklyCalendarData& data) {
    auto days = CurrentSet(content.monthly, &RewardCalendarMonth::month, data.currentMonthIndex);
    std::erase_if(days, [](const RewardCalendarMonth& entry) { return !CanBeGiven(entry.reward); });
    return days;
}

}  // namespace vantrel::RewardCalendar
