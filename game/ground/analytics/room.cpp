#include "game/ground/wing.h"

#include "framework/attribution/apps_flyer_service.h"
#include "framework/client/parts.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/analytics/progress_manager.h"

namespace vantrel {

void OpenAnalytics(Parts& parts) {
    parts.AddService<MarketingAnalyticsService>(8, [](Runtime&, const ServiceResolver& services) {
        MarketingAnalyticsService::Providers providers;
        providers.push_back(
            std::make_unique<AppsFlyerAnalyticsProvider>(services.Find<AppsFlyerService>()->Tracking()));
        providers.push_back(
            std::make_unique<FirebaseAnalyticsProvider>(std::make_unique<LoggedTracking>("Marketing")));
        return std::make_shared<MarketingAnalyticsService>(std::move(providers));
    });
    parts.AddService<IProgressManager, LoggedProgress>(11);
}

}  // namespace vantrel
