#pragma once

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"

namespace vantrel {

/// The premium pass: bought once, it is the player's for good. Others ask for it whenever they give more to
/// those who have it.
class PremiumFeature : public BaseFeature {
public:
    Event<> OnPremiumPurchased;

    bool WasPurchased() const;
    /// Whoever sells the pass reports here how the purchase ended.
    void OnPremiumPurchaseComplete(const Result& result);
};

}  // namespace vantrel
