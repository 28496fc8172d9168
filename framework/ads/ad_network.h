#pragma once

#include <boost/describe/enum.hpp>
#include <functional>
#include <string>

#include "engine/base/event.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

enum class AdType {
    Interstitial = 0,  ///< comes by itself
    Rewarded = 1,      ///< pays whoever watches it to its end
    Banner = 2         ///< lies at the lower edge until it is hidden
};
BOOST_DESCRIBE_ENUM(AdType, Interstitial, Rewarded, Banner)

/// What somebody has paid for an advertisement that was seen.
struct AdImpressionData {
    std::string NetworkName, AdUnitIdentifier, AdFormat;
    double Revenue = 0;  ///< in US dollars
};

enum class AdEnd { Watched, ClosedEarly, NotDisplayed };

/// Who brings the advertisements. It holds one of each type at a time.
class IAdNetwork : public BaseService {
public:
    using OnClosed = std::function<void(AdEnd end, const std::string& error)>;

    Event<const AdImpressionData&> OnAdImpressionPaid;

    /// Starts the network. Nothing else is asked before it has reported. `userId` is empty for somebody new.
    virtual void Start(const std::string& userId, bool hasUserConsent, std::function<void()> onStarted) = 0;
    virtual void Load(AdType type, Done onLoaded) = 0;
    /// Covers the game with the advertisement that is loaded, which is used up then. Reports when the game
    /// can be seen again. The game goes on without that when it is touched, once 15 seconds of its own time
    /// are over.
    virtual void Show(AdType type, OnClosed onClosed) = 0;
    /// Shows or hides the banner. It covers nothing that one plays with, and is never used up.
    virtual void ShowBanner(bool isShown) = 0;
};

}  // namespace vantrel
