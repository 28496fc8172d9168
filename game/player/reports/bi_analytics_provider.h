#pragma once

#include "framework/analytics/analytics_provider.h"
#include "framework/core/service_resolver.h"

namespace vantrel {

class Preferences;

/// Posts events to the game's server in the player's name, and knows what the player has reached and owns.
class BIAnalyticsProvider : public IAnalyticsProvider {
public:
    BIAnalyticsProvider(const ServiceResolver& services, const Preferences& preferences)
        : _services(services), _preferences(preferences) {}

    /// Only once somebody is signed in.
    bool IsReady() const override;
    void Send(std::span<const Value> events, Done done) override;
    Value GetProperty(std::string_view key) const override;

private:
    const ServiceResolver& _services;
    const Preferences& _preferences;
};

}  // namespace vantrel
