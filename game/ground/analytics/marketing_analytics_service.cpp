/*
 * Hands each event, advertisement and user on to the providers in the order of their list and
 * leaves the wording to them. `TrackEvent` is the way in for code that has no service at hand: it
 * looks for the running one and drops the event when there is none.
 */
#include "game/ground/analytics/marketing_analytics_service.h"

#include "framework/core/running_services.h"
#include "framework/platform/device_service.h"

namespace vantrel {

void MarketingAnalyticsService::SendEvent(const std::string& name,
                                          IMarketingAnalyticsProvider::Parameters parameters) {
    // Replaces an `app_version` that the caller has given. Without a device service the event goes
    // out as it came.
    if (const auto* device = GetService<DeviceService>()) parameters["app_version"] = device->ClientVersion();
    for (const auto& provider : _providers) provider->SendEvent(name, parameters);
}

void MarketingAnalyticsService::SendAdImpression(const Value::Map& parameters) {
    for (const auto& provider : _providers) provider->SendAdImpression(parameters);
}

void MarketingAnalyticsService::SetUserId(const std::string& userId) {
    for (const auto& provider : _providers) provider->SetUserId(userId);
}

void TrackEvent(MarketingAnalyticsEvent name, IMarketingAnalyticsProvider::Parameters parameters) {
    if (auto* marketing = RunningServices::Find<MarketingAnalyticsService>())
        marketing->SendEvent(name, std::move(parameters));
}

}  // namespace vantrel
