#pragma once

#include <functional>
#include <string>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

struct ShopProductData;

/// A payment that the store has taken.
struct StorePurchase {
    std::string order;      ///< its number, in digits
    std::string productId;  ///< by which the store knows what was bought
};
BOOST_DESCRIBE_STRUCT(StorePurchase, (), (order, productId))

/// Sells for money through a store. A payment stays pending there, whatever becomes of the game meanwhile,
/// until the game confirms that the goods are on their way.
class IAPService : public BaseService {
public:
    using CallBack = std::function<void(const ResultOf<StorePurchase>&)>;

    /// Lets the player pay. Reports once, in a later frame; canceled when they would rather not. Nobody pays
    /// again for what is pending.
    virtual void BuyProductId(const ShopProductData& product, CallBack onComplete) = 0;
    virtual std::vector<StorePurchase> PendingPurchases() const = 0;
    virtual void ConfirmPendingPurchase(const std::string& order) = 0;
};

}  // namespace vantrel
