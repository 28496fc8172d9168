#include "game/ground/wing.h"

#include "framework/client/parts.h"
#include "game/ground/analytics/marketing_analytics_service.h"

namespace vantrel {

void OpenAnalytics(Parts& parts) { parts.AddService<MarketingAnalyticsService>(8); }

}  // namespace vantrel
