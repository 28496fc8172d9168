#pragma once

#include <optional>
#include <vector>

#include "engine/base/clock.h"
#include "game/pastimes/calendar/weekly_calendar_records.h"

namespace vantrel {

/// The rules of the calendar that thanks players for coming back. A week of 7 days and a month of 27 run side
/// by side; the server may send several of each, which follow one another. Days are those of UTC.
namespace RewardCalendar {

constexpr int WeekDays = 7, MonthDays = 27, RetentionLossHours = 48;

/// Whether the next day has not been claimed, and its time has come.
bool CanClaim(const WeeklyCalendarData& data, UtcTime now);
/// Begins both tracks anew when a whole day went by without a claim.
void RestartIfLost(WeeklyCalendarData& data, UtcTime now);
/// Moves both tracks on by one day.
void AdvanceDay(WeeklyCalendarData& data, UtcTime now);

/// The reward of a day from 1 to 7 in the player's current week. None when that is not said, or only a newer
/// game knows it.
std::optional<Items> WeekReward(const RewardCalendarGameContent& content, const WeeklyCalendarData& data,
                                int day);
/// The days of the player's current month that bring something on top, as far as the game knows it.
std::vector<RewardCalendarMonth> MonthRewards(const RewardCalendarGameContent& content,
                                              const WeeklyCalendarData& data);

}  // namespace RewardCalendar

}  // namespace vantrel
