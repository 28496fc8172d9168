#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/records/type_of.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

struct ProductInfo {
    std::string ProductKey;  ///< by which the store knows it
    bool IsConsumable = true;
};

/// What the store says of a product, in the player's language and money.
struct ProductMetadata {
    std::string localizedTitle;
    double localizedPrice = 0;
    std::string isoCurrencyCode;
};
/// The price as a text: "EUR 1.99".
std::string PriceText(const ProductMetadata& product);

enum class PurchaseFailureReason {
    PurchasingUnavailable = 0,
    ExistingPurchasePending = 1,
    ProductUnavailable = 2,
    SignatureInvalid = 3,
    UserCancelled = 4,
    PaymentDeclined = 5,
    DuplicateTransaction = 6,  ///< it is paid for already, and still pending
    Unknown = 7
};
BOOST_DESCRIBE_ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
                    SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)

/// A payment that the store has taken.
struct StorePurchase {
    std::string order;  ///< its number at the store; it may hold several products, and some stores give none
    std::string productId;

    bool operator==(const StorePurchase&) const = default;
};
BOOST_DESCRIBE_STRUCT(StorePurchase, (), (order, productId))

struct PurchaseResult : ResultOf<StorePurchase> {
    explicit PurchaseResult(StorePurchase purchase) : ResultOf(std::move(purchase)) {}
    explicit PurchaseResult(PurchaseFailureReason reason, std::string message = {})
        : ResultOf(Result::Failure(std::move(message))), FailureReason(reason) {}

    PurchaseFailureReason FailureReason = PurchaseFailureReason::Unknown;
};

/// A store in which players pay. It knows keys and prices, and nothing of what is sold. A payment stays
/// pending there, whatever becomes of the game meanwhile, until it is confirmed.
class IPurchaser : public BaseService {
public:
    using CallBack = std::function<void(const PurchaseResult&)>;

    /// Opens the store. All else has to wait for its success. After a failure it may be asked again.
    virtual void InitializePurchasing(const std::vector<ProductInfo>& catalog, Done onInitialized) = 0;
    virtual std::optional<ProductMetadata> TryGetProductMetadata(const std::string& productId) const = 0;
    /// Lets the player pay. Reports once, in a later frame.
    virtual void BuyProductId(const std::string& productId, CallBack onComplete) = 0;
    virtual std::vector<StorePurchase> PendingPurchases() const = 0;
    virtual void ConfirmPendingPurchase(const StorePurchase& purchase) = 0;
};

}  // namespace vantrel
