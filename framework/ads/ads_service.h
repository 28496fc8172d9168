#pragma once

#include <map>
#include <string>

#include "framework/ads/ad_network.h"
#include "framework/analytics/analytics_events.h"

namespace vantrel {

class Input;

struct AdsServiceConfig : BaseServiceConfig {
    int _minLevel = 15;
    int _everyNthLevel = 1;  ///< from the first one on; 0 for that one only, -1 for all

    static constexpr FieldNote fieldNotes[] = {{.field = "_everyNthLevel", .least = -1}};
};
BOOST_DESCRIBE_STRUCT(AdsServiceConfig, (BaseServiceConfig), (_minLevel, _everyNthLevel))

/// Keeps an advertisement of each type at hand, and shows it. What it is shown for, and how often, is for the
/// game to know.
///
/// While it is switched off, or has not started yet, whoever asks for an advertisement goes on as if it had
/// been watched.
class AdsService : public BaseService {
public:
    /// Without `input`, as in small tests, it relies on the network to tell the end of each advertisement.
    explicit AdsService(const Input* input = nullptr) : _input(input) {}

    Event<const AdImpressionData&> OnAdImpressionPaid;

    /// Starts the network and begins to load, once. What fails to load is retried with exponential backoff:
    /// after 2 seconds, 4, 8 and so on, up to 64.
    void InitializeSDK(const std::string& userId, bool hasUserConsent);
    /// Switches advertisements off or on, for the rest of this run.
    void SetActive(bool active) { _isActive = active; }
    bool IsAdsDisabled() const { return !_isStarted || !_isActive; }

    bool IsReady(AdType type) const;
    /// Whether players of this level are offered any advertisements.
    bool CanShowAdOnLevel(int level) const;
    /// Shows an advertisement and reports once. A rewarded one succeeds when it was watched to its end, any
    /// other whenever it has left the screen, and a banner at once. `caller` names the place for those who
    /// count.
    void ShowAd(AdType type, const std::string& caller, Done onComplete);
    /// Hides the banner; other advertisements can't be hidden.
    void HideAd(AdType type);
    /// Tells testers how each type stands.
    void ShowAdsDebugger() const;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    enum class AdState { None, Loading, Ready, Showing };
    BOOST_DESCRIBE_NESTED_ENUM(AdState, None, Loading, Ready, Showing)
    struct Ad {
        AdState state = AdState::None;
        int failedLoads = 0;
        float seconds = 0;         ///< that it has been shown, in the game's time
        IAdNetwork::OnClosed end;  ///< set while it is shown
    };

    void LoadAd(AdType type);
    void LoadFailed(AdType type, const std::string& error);
    void GoOnBehindLostAds(float seconds);
    void Closed(AdType type, AdEnd end, const std::string& error, const Done& onComplete);
    void Emit(EventName name, EventCategory category, AdType type, Value::Map properties = {}) const;

    const Input* const _input;
    std::map<AdType, Ad> _ads;
    bool _isActive = true, _isAsked = false, _isStarted = false;
};

}  // namespace vantrel
