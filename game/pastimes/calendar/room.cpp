#include "game/pastimes/wing.h"

#include "framework/client/parts.h"
#include "game/pastimes/calendar/weekly_calendar_feature.h"
#include "game/pastimes/calendar/weekly_calendar_popup.h"

namespace vantrel {

void OpenCalendar(Parts& parts) {
    parts.AddFeature<WeeklyCalendarFeature>(24);
    parts.AddComponents<WeeklyCalendarDayView, MonthGiftView, MonthProgressView, WeeklyCalendarPopupView>();
}

}  // namespace vantrel
