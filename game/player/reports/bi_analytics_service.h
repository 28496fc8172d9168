#pragma once

#include "game/ground/analytics/bi_analytics_events.h"

namespace vantrel {

class Preferences;

/// Brings the game's events, and every press of a button, into the analytics, and remembers when the game was
/// installed.
class BIAnalyticsService : public IBIAnalyticsService {
public:
    explicit BIAnalyticsService(Preferences& preferences) : _preferences(preferences) {}

    void Emit(BIAnalyticsEvent name, EventCategory category, Value::Map properties = {}) override;
    void AddCurrencyProperties(CurrencyFlowType flow, const Items& items,
                               Value::Map& properties) const override;

protected:
    void Initialize() override;

private:
    Preferences& _preferences;
};

}  // namespace vantrel
