#pragma once

#include "framework/store/purchaser.h"

namespace vantrel {

/// The store of builds that are played on the friends network's own site: players pay there, and the network
/// tells the game's server, which sends the goods by letter. So nothing is ever pending here.
class FacebookWebhookIAPProvider : public IPurchaser {
public:
    void InitializePurchasing(const std::vector<ProductInfo>& catalog, Done onInitialized) override;
    std::optional<ProductMetadata> TryGetProductMetadata(const std::string& productId) const override;
    void BuyProductId(const std::string& productId, CallBack onComplete) override;
    std::vector<StorePurchase> PendingPurchases() const override { return {}; }
    void ConfirmPendingPurchase(const StorePurchase&) override {}
};

}  // namespace vantrel
