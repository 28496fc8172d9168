#include "game/ground/analytics/bi_analytics_events.h"

#include "framework/core/running_services.h"

namespace vantrel {

void Tell(BIAnalyticsEvent name, EventCategory category, Value::Map properties) {
    if (auto* analytics = RunningServices::Find<IBIAnalyticsService>())
        analytics->Emit(name, category, std::move(properties));
}

void Tell(BIAnalyticsEvent name, Value::Map properties) {
    Tell(name, EventCategory::completed, std::move(properties));
}

void TellFlow(BIAnalyticsEvent name, CurrencyFlowType flow, const Items& items, Value::Map properties) {
    AddFlow(flow, items, properties);
    Tell(name, std::move(properties));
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
