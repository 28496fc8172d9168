/*
 * Passes game events on to the analytics service if one is running, and otherwise drops them. The
 * shorter calls build on the full TrackEvent, with completed as their category.
 */
#include "game/ground/analytics/bi_analytics_events.h"

#include "framework/core/running_services.h"

namespace vantrel {

void TrackEvent(BIAnalyticsEvent name, EventCategory category, Value::Map properties) {
    if (auto* analytics = RunningServices::Find<IBIAnalyticsService>())
        analytics->Emit(name, category, std::move(properties));
}

void TrackEvent(BIAnalyticsEvent name, Value::Map properties) {
    TrackEvent(name, EventCategory::completed, std::move(properties));
}

void TrackFlow(BIAnalyticsEvent name, CurrencyFlowType flow, const Items& items, Value::Map properties) {
    // The amounts go into this call's own copy of the properties, and must be there before it is
    // moved into the event.
    AddFlow(flow, items, properties);
    TrackEvent(name, std::move(properties));
}

void AddFlow(CurrencyFlowType flow, const Items& items, Value::Map& properties) {
    if (const auto* analytics = RunningServices::Find<IBIAnalyticsService>())
        analytics->AddCurrencyProperties(flow, items, properties);
}

int64_t LastGameId() {
    const auto* analytics = RunningServices::Find<IBIAnalyticsService>();
    return analytics ? analytics->GameId : 0;
}

}  // namespace vantrel
