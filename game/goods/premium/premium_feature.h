#pragma once

#include <string_view>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"

namespace vantrel {

/// The premium pass: bought once, it is the player's for good. Others ask for it whenever they give more to
/// those who have it.
class PremiumFeature : public BaseFeature {
public:
    Event<> OnPremiumPurchased;

    /// What the shop calls it.
    static constexpr std::string_view ProductId = "garden_pass";

    bool WasPurchased() const;
    /// The shop tells it while the player gets what has been paid for.
    void OnPremiumPurchaseComplete();
};

}  // namespace vantrel
