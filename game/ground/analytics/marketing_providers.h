#pragma once

#include <map>
#include <memory>
#include <string>

#include "framework/attribution/tracking_sdk.h"

namespace vantrel {

/// Says the game's events in the words of one outside service.
class IMarketingAnalyticsProvider {
public:
    using Parameters = std::map<std::string, std::string>;

    virtual ~IMarketingAnalyticsProvider() = default;
    virtual void SendEvent(const std::string& eventName, const Parameters& parameters) = 0;
    /// Reports what an advertisement has earned. Only for those that add it up.
    virtual void SendAdImpression(const Value::Map&) {}
    virtual void SetUserId(const std::string& userId) = 0;
};

/// Tells who has brought the player what the player does. It has a purchase of its own kind, which carries
/// the price and nothing else.
class AppsFlyerAnalyticsProvider : public IMarketingAnalyticsProvider {
public:
    explicit AppsFlyerAnalyticsProvider(std::shared_ptr<ITrackingSdk> sdk) : _sdk(std::move(sdk)) {}
    void SendEvent(const std::string& eventName, const Parameters& parameters) override;
    void SetUserId(const std::string& userId) override { _sdk->SetUserId(userId); }

private:
    const std::shared_ptr<ITrackingSdk> _sdk;
};

/// Counts what all players do; who they are is none of its business. What comes before it is ready is lost.
class FirebaseAnalyticsProvider : public IMarketingAnalyticsProvider {
public:
    explicit FirebaseAnalyticsProvider(std::shared_ptr<ITrackingSdk> sdk) : _sdk(std::move(sdk)) {}
    void SendEvent(const std::string& eventName, const Parameters& parameters) override;
    void SendAdImpression(const Value::Map& parameters) override;
    void SetUserId(const std::string&) override {}

private:
    const std::shared_ptr<ITrackingSdk> _sdk;
};

}  // namespace vantrel
