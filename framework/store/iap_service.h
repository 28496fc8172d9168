#pragma once

#include "engine/base/event.h"
#include "framework/store/payload_storage.h"
#include "framework/store/purchaser.h"

namespace vantrel {

struct IAPConfig : BaseServiceConfig {
    int StoreInitializationTries = 5;  ///< after the first one
    float StoreInitializationTryDelay = 5;
};
BOOST_DESCRIBE_STRUCT(IAPConfig, (BaseServiceConfig), (StoreInitializationTries, StoreInitializationTryDelay))

/// Sells for money through the store. Nobody pays again for what is pending there: who buys it once more gets
/// the payment that was made.
class IAPService : public ConfiguredService<IAPConfig> {
public:
    explicit IAPService(Preferences& preferences) : _payloadStore(preferences) {}

    /// Raised once, when the store is ready or has failed for good.
    Event<const Result&> OnPurchasingInitialized;

    /// Connects to the store, with retries. Only the first call counts.
    void InitializePurchasing(std::vector<ProductInfo> catalog);
    bool IsPurchasingInitialized() const { return _isOpen; }
    /// What the store says about a product. None before the store is ready, or when it does not sell such a
    /// thing.
    std::optional<ProductMetadata> TryGetProductMetadata(const std::string& productId) const;

    /// Lets the player buy. `payload` is kept until the purchase is confirmed, through the end of the game
    /// too. Reports once, in a later frame.
    void BuyProductId(const std::string& productId, const std::string& payload,
                      IPurchaser::CallBack onComplete);
    /// The payments that were not confirmed yet, of this run or of earlier ones.
    std::vector<StorePurchase> PendingPurchases() const;
    std::string PayloadOf(const StorePurchase& purchase) const;
    /// Confirms a purchase whose goods have been delivered: the store then forgets it.
    void ConfirmPendingPurchase(const StorePurchase& purchase);

private:
    void TryInitialize();
    std::optional<StorePurchase> PendingFor(const std::string& productId) const;

    PayloadStorage _payloadStore;
    std::vector<ProductInfo> _catalog;
    bool _isAsked = false, _isOpen = false;
    int _initTries = 0;
};

}  // namespace vantrel
