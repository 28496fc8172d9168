#pragma once

#include <vector>

#include "engine/base/clock.h"
#include "engine/records/type_of.h"

namespace vantrel {

/// A moment of the week, in UTC. Weeks run from Monday to Sunday.
struct DayOfWeekAndHour {
    int DayOfWeek = 0;  ///< Sunday is 0
    int Hour = 0, Minute = 0;

    /// This moment in the week of `now`; it may have passed.
    UtcTime GetDateTimeUtc(UtcTime now) const;
    /// The start of the window from this moment to `end` that is running, or was the last to run.
    UtcTime GetStartDateTimeUtc(const DayOfWeekAndHour& end, UtcTime now) const;
    /// The first time that this moment comes, from `start` on.
    UtcTime GetEndDateTimeUtc(UtcTime start) const;

    bool operator==(const DayOfWeekAndHour&) const = default;
};
BOOST_DESCRIBE_STRUCT(DayOfWeekAndHour, (), (DayOfWeek, Hour, Minute))

/// A window that opens every week. With the same start and end it never closes.
struct TimeRange {
    DayOfWeekAndHour StartDay, EndDay;

    bool IsAllWeek() const { return StartDay == EndDay; }
    bool IsActive(UtcTime now) const;
    UtcTime ExpiresAt(UtcTime now) const;
};
BOOST_DESCRIBE_STRUCT(TimeRange, (), (StartDay, EndDay))

/// A window that opens every year, up to the beginning of its last day.
struct TimeRangeDayMonth {
    int StartDay = 1, StartMonth = 1, EndDay = 1, EndMonth = 1;

    bool IsActive(UtcTime now) const { return Start(now) < now && now < ExpiresAt(now); }
    UtcTime ExpiresAt(UtcTime now) const;
    /// Why it never comes; empty when it does.
    std::string Fault() const;

private:
    UtcTime Start(UtcTime now) const;
};
BOOST_DESCRIBE_STRUCT(TimeRangeDayMonth, (), (StartDay, StartMonth, EndDay, EndMonth))

struct TimedEvent {
    std::vector<TimeRange> ActiveTimeRanges;

    /// The first window that is open, none otherwise.
    const TimeRange* TryGetActiveTimeRange(UtcTime now) const;
};
BOOST_DESCRIBE_STRUCT(TimedEvent, (), (ActiveTimeRanges))

}  // namespace vantrel
