/*
 * Works out when windows that return weekly or yearly open and close. Weekly moments are first
 * placed in the Monday-to-Sunday week of the given time, then moved by seven days where a window
 * crosses the end of the week or has passed. Yearly ones are placed in the current year and never
 * moved, which is why `Fault` refuses windows over New Year.
 */
#include "game/ground/clock/time_range.h"

namespace vantrel {

namespace {

using std::chrono::days;
using std::chrono::sys_days;
constexpr days Week{7};

/// Monday is 0.
int WeekIndex(int dayOfWeek) { return (dayOfWeek + 6) % 7; }
// `c_encoding` counts from Sunday as 0, as `DayOfWeek` does, so Sunday becomes 6.
int WeekIndex(sys_days day) { return WeekIndex(static_cast<int>(std::chrono::weekday(day).c_encoding())); }
sys_days DateOf(UtcTime time) { return std::chrono::floor<days>(time); }

UtcTime InYearOf(UtcTime now, int month, int day) {
    using namespace std::chrono;
    const year_month monthOfYear = year_month_day(DateOf(now)).year() / month;
    // The 29th of February of a common year is its last day.
    const year_month_day date = monthOfYear / day;
    return date.ok() ? sys_days(date) : sys_days(monthOfYear / last);
}

}  // namespace

UtcTime DayOfWeekAndHour::GetDateTimeUtc(UtcTime now) const {
    const sys_days today = DateOf(now);
    // The difference may be negative: on Wednesday the 10th, Monday is 0 - 2 days away, the 8th.
    return today + days(WeekIndex(DayOfWeek) - WeekIndex(today)) + std::chrono::hours(Hour) +
           std::chrono::minutes(Minute);
}

UtcTime DayOfWeekAndHour::GetStartDateTimeUtc(const DayOfWeekAndHour& end, UtcTime now) const {
    const int start = WeekIndex(DayOfWeek);
    // Compares days, not hours. For Saturday to Monday, asked on Monday the 8th, this week's
    // Saturday is the 13th, so the start goes back to the 6th. A window within one week is not
    // moved.
    const bool beganLastWeek = WeekIndex(end.DayOfWeek) < start && WeekIndex(DateOf(now)) < start;
    return GetDateTimeUtc(now) - (beganLastWeek ? Week : days(0));
}

UtcTime DayOfWeekAndHour::GetEndDateTimeUtc(UtcTime start) const {
    const UtcTime candidate = GetDateTimeUtc(start);
    // A moment equal to `start` is taken as it is.
    return candidate < start ? candidate + Week : candidate;
}

bool TimeRange::IsActive(UtcTime now) const {
    UtcTime start = StartDay.GetDateTimeUtc(now), end = EndDay.GetDateTimeUtc(now);
    // Friday 18:00 to Monday 6:00, asked on Saturday the 6th: this week has the 5th and the 1st,
    // so the start goes back to 29 December. That end has passed, so both move on, to the 5th and
    // the 8th, and the window is open.
    if (start >= end) start -= Week;
    if (end < now) start += Week, end += Week;
    // Both ends are excluded.
    return start < now && now < end;
}

UtcTime TimeRange::ExpiresAt(UtcTime now) const {
    const UtcTime end = EndDay.GetDateTimeUtc(now);
    return end < now ? end + Week : end;
}

UtcTime TimeRangeDayMonth::Start(UtcTime now) const { return InYearOf(now, StartMonth, StartDay); }
UtcTime TimeRangeDayMonth::ExpiresAt(UtcTime now) const { return InYearOf(now, EndMonth, EndDay); }

std::string TimeRangeDayMonth::Fault() const {
    using namespace std::chrono;
    // A leap year lets the 29th of February pass; `InYearOf` shortens it in other years.
    const year leapYear(2000);
    const year_month_day start = leapYear / StartMonth / StartDay, end = leapYear / EndMonth / EndDay;
    if (!start.ok() || !end.ok()) return "there is no such day";
    // The same day twice is refused as well, since such a window has no length.
    return start < end ? "" : "it ends before it begins: days over New Year need two windows";
}

const TimeRange* TimedEvent::TryGetActiveTimeRange(UtcTime now) const {
    for (const TimeRange& range : ActiveTimeRanges) {
        // Where windows overlap, the first in the list wins. The pointer leads into that list and
        // holds only while it is unchanged.
        if (range.IsActive(now)) return &range;
    }
    return nullptr;
}

}  // namespace vantrel
