#include "game/pastimes/daily/daily_challenge.h"

#include <algorithm>

namespace vantrel::DailyChallenge {

namespace {

int Number(std::chrono::day day) { return static_cast<int>(static_cast<unsigned>(day)); }
int Number(std::chrono::month month) { return static_cast<int>(static_cast<unsigned>(month)); }

/// The name under which the record keeps a month's milestones.
std::string MonthName(Day day) {
    return "year_" + std::to_string(static_cast<int>(day.year())) + "_month_" +
           std::to_string(Number(day.month()));
}

}  // namespace

std::string GetLevelNameForDate(Day day) {
    return "DailyChallengeLevel_" + std::to_string(Number(day.day())) + "_" +
           std::to_string(Number(day.month())) + "_" + std::to_string(static_cast<int>(day.year()));
}

std::string UsualLevelName(const DailyChallengeData& data, Day day) {
    if (data.isNewbieCompleted) return "DailyChallengeLevel_" + std::to_string(Number(day.day()));
    return "NewbieDailyChallengeLevel_" + std::to_string(std::max(data.newbieLevelIndex, 1));
}

void CompleteNewbieLevel(DailyChallengeData& data) {
    if (data.isNewbieCompleted) return;
    data.newbieLevelIndex = std::max(data.newbieLevelIndex, 1) + 1;
    data.isNewbieCompleted = data.newbieLevelIndex > NewbieLevels;
}

int DaysInMonth(Day day) { return Number((day.year() / day.month() / std::chrono::last).day()); }

DayViewButtonState GetDayState(const DailyChallengeData& data, Day day, Day today) {
    const auto* level =
        const_cast<DailyChallengeData&>(data).dailyChallengeLevelDictionary.Find(GetLevelNameForDate(day));
    if (level && level->completed) return DayViewButtonState::Completed;
    return day > today ? DayViewButtonState::Inactive : DayViewButtonState::Available;
}

int CompletedDays(const DailyChallengeData& data, Day month) {
    int completed = 0;
    for (int i = 1; i <= DaysInMonth(month); ++i) {
        const Day day = month.year() / month.month() / i;
        completed += GetDayState(data, day, day) == DayViewButtonState::Completed;
    }
    return completed;
}

bool AllDaysCompleted(const DailyChallengeData& data, Day today) {
    for (int i = 1; i <= Number(today.day()); ++i) {
        if (GetDayState(data, today.year() / today.month() / i, today) != DayViewButtonState::Completed)
            return false;
    }
    return true;
}

std::array<Day, WeekDays> WeekOf(Day day) {
    const std::chrono::sys_days date(day);
    const auto monday = date - (std::chrono::weekday(date) - std::chrono::Monday);
    std::array<Day, WeekDays> week;
    for (int i = 0; i < WeekDays; ++i) week[static_cast<size_t>(i)] = monday + std::chrono::days(i);
    return week;
}

bool IsWeekCompleted(const DailyChallengeData& data, Day day) {
    return std::ranges::all_of(WeekOf(day), [&data](Day other) {
        return GetDayState(data, other, other) == DayViewButtonState::Completed;
    });
}

int MilestoneDays(int milestone, Day month) {
    return milestone < MilestonesCount - 1 ? 7 * (milestone + 1) : DaysInMonth(month);
}

bool IsPaid(const DailyChallengeData& data, Milestone milestone) {
    const auto* month =
        const_cast<DailyChallengeData&>(data).dailyChallengeMilestoneDatas.Find(MonthName(milestone.month));
    const auto number = static_cast<size_t>(milestone.number);
    return month && number < month->completeMilestones.size() && month->completeMilestones[number].isSet;
}

void MarkAsPaid(DailyChallengeData& data, Milestone milestone) {
    auto& paid = data.dailyChallengeMilestoneDatas[MonthName(milestone.month)].completeMilestones;
    paid.resize(MilestonesCount);
    paid[static_cast<size_t>(milestone.number)].isSet = true;
}

std::optional<Milestone> NextToPay(const DailyChallengeData& data, Day today) {
    const Day thisMonth = today.year() / today.month() / 1;
    for (const Day month : {thisMonth - std::chrono::months(1), thisMonth}) {
        const int completed = CompletedDays(data, month);
        for (int i = 0; i < MilestonesCount; ++i) {
            if (completed >= MilestoneDays(i, month) && !IsPaid(data, {month, i})) return Milestone{month, i};
        }
    }
    return {};
}

Items GetMilestoneReward(const DailyChallengeGameContent& content, const DailyChallengeConfig& config,
                         int milestone) {
    const auto index = static_cast<size_t>(milestone);
    const Items own = index < config._milestonesReward.size() ? config._milestonesReward[index] : Items();
    return index < content.milestones.size() ? KnownOr(content.milestones[index].reward, own) : own;
}

Items GetAchievedReward(DailyChallengeLevelData& level, const DailyChallengeGameContent& content, int board) {
    Items rewards;
    for (; level.achievedSubLevel < board; ++level.achievedSubLevel) {
        const auto next = static_cast<size_t>(level.achievedSubLevel + 1);
        if (next < content.subLevels.size())
            rewards = rewards + FromGameContentItems(content.subLevels[next].reward);
    }
    return rewards;
}

}  // namespace vantrel::DailyChallenge
