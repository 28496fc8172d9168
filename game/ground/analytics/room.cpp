/*
 * Registers the analytics services and ties the marketing events to their two receivers.
 * `FirebaseTracking` links two of these services: it logs as its base does, but takes its
 * readiness from `FirebaseService`. As long as that one waits, as it does for Amazon, the Firebase
 * provider drops what it is given.
 */
#include "framework/attribution/apps_flyer_service.h"
#include "framework/client/parts.h"
#include "game/ground/analytics/firebase_service.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/ground/analytics/progress_manager.h"
#include "game/ground/wing.h"

namespace vantrel {

namespace {

class FirebaseTracking : public LoggedTracking {
public:
    explicit FirebaseTracking(const ServiceResolver& services)
        : LoggedTracking("Marketing"), _services(services) {}

    bool IsReady() const override {
        // Looked up at each call, so a change of status counts at once. A service that is not
        // found counts as not ready.
        const auto* firebase = _services.Find<FirebaseService>();
        return firebase && firebase->Status() == FireBaseInitializationStatus::Success;
    }

private:
    // Kept by reference: the resolver must outlive the tracking.
    const ServiceResolver& _services;
};

}  // namespace

void OpenAnalytics(Parts& parts) {
    parts.AddService<FirebaseService>(4);
    parts.AddService<MarketingAnalyticsService>(8, [](Runtime&, const ServiceResolver& services) {
        MarketingAnalyticsService::Providers providers;
        // Uses the found service directly, so `AppsFlyerService` must be available when this
        // factory runs.
        providers.push_back(
            std::make_unique<AppsFlyerAnalyticsProvider>(services.Find<AppsFlyerService>()->Tracking()));
        providers.push_back(
            std::make_unique<FirebaseAnalyticsProvider>(std::make_unique<FirebaseTracking>(services)));
        return std::make_shared<MarketingAnalyticsService>(std::move(providers));
    });
    // Registered under the interface, so callers need not know that a log stands behind it.
    parts.AddService<IProgressManager, LoggedProgress>(11);
}

}  // namespace vantrel
