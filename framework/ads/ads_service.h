#pragma once

#include <map>
#include <string>

#include "framework/ads/ad_network.h"
#include "framework/analytics/analytics_events.h"

namespace vantrel {

/// Keeps an advertisement of each type at hand, and shows it. What it is shown for, and how often, is for the
/// game to know.
class AdsService : public BaseService {
public:
    /// Begins to load. One that fails is tried again after 2 seconds, 4, 8 and so on, up to 64.
    void Start();
    bool IsReady(AdType type) const;
    /// Reports once. A rewarded one succeeds when it was watched to its end, any other whenever it has left
    /// the screen. `caller` names the place for those who count.
    void ShowAd(AdType type, const std::string& caller, Done onComplete);

    void Dispose() override;

private:
    enum class AdState { None, Loading, Ready, Showing };
    struct Ad {
        AdState state = AdState::None;
        int failedLoads = 0;
    };

    void Load(AdType type);
    void Emit(EventName name, EventCategory category, AdType type, Value::Map properties = {}) const;

    std::map<AdType, Ad> _ads;
};

}  // namespace vantrel
