#include "framework/store/iap_service.h"

#include <algorithm>

#include "engine/text/number_format.h"
#include "framework/core/debugger.h"
#include "framework/core/running_services.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/overlays/system_alerts_service.h"

namespace vantrel {

std::string PriceText(const ProductMetadata& product) {
    return product.isoCurrencyCode + " " + FixedDecimals(product.localizedPrice, 2);
}

void IAPService::InitializePurchasing(std::vector<ProductInfo> catalog) {
    _catalog = std::move(catalog);
    if (IsInitialized() && !std::exchange(_isAsked, true)) TryInitialize();
}

void IAPService::TryInitialize() {
    GetService<IPurchaser>()->InitializePurchasing(_catalog, [this](const Result& result) {
        if (IsDisposed()) return;
        if (result.Failed() && _initTries++ < Config().StoreInitializationTries) {
            GetService<TimerService>()->StartTimer(
                Config().StoreInitializationTryDelay, [this] { TryInitialize(); },
                {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
            return;
        }
        _isOpen = result.Success();
        if (!_isOpen) Debugger::LogError("Initialize Purchasing Failed!", result.ToString());
        OnPurchasingInitialized.Raise(result);
    });
}

std::optional<ProductMetadata> IAPService::TryGetProductMetadata(const std::string& productId) const {
    return _isOpen ? GetService<IPurchaser>()->TryGetProductMetadata(productId) : std::nullopt;
}

void IAPService::BuyProductId(const std::string& productId, const std::string& payload,
                              IPurchaser::CallBack onComplete) {
    // Switched off, it has no services of its own, and the player is told all the same.
    const auto answer = [&onComplete](PurchaseResult result) {
        RunningServices::Find<MonoService>()->WaitForUpdateFrames(
            1, [result = std::move(result), onComplete] { onComplete(result); });
    };
    if (!_isOpen) {
        Debugger::LogError("IAP service is initialized but purchasing is not!");
        RunningServices::Find<SystemAlertsService>()->ShowAlertMessage(
            {"Purchase status", "We’re sorry! We couldn't \n complete your purchase. \n Please try again",
             "Got it", ""});
        return answer(PurchaseResult(PurchaseFailureReason::PurchasingUnavailable,
                                     "Purchase service is not initialised!"));
    }
    if (const auto paid = PendingFor(productId)) return answer(PurchaseResult(*paid));
    if (std::ranges::none_of(_catalog,
                             [&](const ProductInfo& product) { return product.ProductKey == productId; }))
        return answer(
            PurchaseResult(PurchaseFailureReason::Unknown, "Product is not found. ID:" + productId));
    _payloadStore.SavePayload(productId, payload);
    Debugger::Log("Purchasing product asynchronously:" + productId);
    GetService<IPurchaser>()->BuyProductId(
        productId, [this, productId, onComplete](const PurchaseResult& result) {
            const bool isPaidAlready = result.FailureReason == PurchaseFailureReason::DuplicateTransaction;
            const auto paid = result.Failed() && isPaidAlready ? PendingFor(productId) : std::nullopt;
            onComplete(paid ? PurchaseResult(*paid) : result);
        });
}

std::vector<StorePurchase> IAPService::PendingPurchases() const {
    return _isOpen ? GetService<IPurchaser>()->PendingPurchases() : std::vector<StorePurchase>();
}

std::optional<StorePurchase> IAPService::PendingFor(const std::string& productId) const {
    for (const StorePurchase& paid : PendingPurchases()) {
        if (paid.productId == productId) return paid;
    }
    return {};
}

std::string IAPService::PayloadOf(const StorePurchase& purchase) const {
    return _payloadStore.GetPayload(purchase.productId);
}

void IAPService::ConfirmPendingPurchase(const StorePurchase& purchase) {
    _payloadStore.DeletePayload(purchase.productId);
    GetService<IPurchaser>()->ConfirmPendingPurchase(purchase);
}

}  // namespace vantrel
