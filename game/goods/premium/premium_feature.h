#pragma once

#include <string>

#include "engine/base/event.h"
#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/ground/debug/tester_commands.h"

namespace vantrel {

struct PremiumFeatureConfig : BaseFeatureConfig {
    std::string ProductId;
};
BOOST_DESCRIBE_STRUCT(PremiumFeatureConfig, (BaseFeatureConfig), (ProductId))

/// The premium pass: bought once, it is the player's for good. Others ask for it whenever they give more to
/// those who have it.
class PremiumFeature : public BaseFeature, public ITesterCommands {
public:
    Event<> OnPremiumPurchased;

    /// The id of the pass among the shop's products.
    std::string ProductId() const;

    bool WasPurchased() const;
    /// Gives the player the pass, while they get what has been paid for. The shop calls it.
    void OnPremiumPurchaseComplete();
    void ResetPremium();
    std::vector<TesterCommand> Commands() override;
};

}  // namespace vantrel
