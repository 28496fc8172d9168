#include "game/player/wing.h"

#include "framework/client/parts.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/player/reports/bi_analytics_service.h"

namespace vantrel {

void OpenReports(Parts& parts) { parts.AddService<IBIAnalyticsService, BIAnalyticsService>(7); }

}  // namespace vantrel
