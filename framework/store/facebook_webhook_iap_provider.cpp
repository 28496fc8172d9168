#include "framework/store/facebook_webhook_iap_provider.h"

#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/social/facebook_service.h"

namespace vantrel {

void FacebookWebhookIAPProvider::InitializePurchasing(const std::vector<ProductInfo>&, Done onInitialized) {
    const bool isThere = GetService<FacebookService>();
    if (!isThere)
        Debugger::LogError("Trying to initialize Facebook Webhook purchases without FacebookService?");
    GetService<MonoService>()->WaitForUpdateFrames(1, [isThere, onInitialized] {
        Report(onInitialized,
               isThere ? Result()
                       : Result::Failure(
                             "Tried to initialize Facebook Webhook purchases without FacebookService"));
    });
}

std::optional<ProductMetadata> FacebookWebhookIAPProvider::TryGetProductMetadata(const std::string&) const {
    Debugger::LogError("Not implemented for Facebook Platform!");
    return {};
}

void FacebookWebhookIAPProvider::BuyProductId(const std::string& productId, CallBack onComplete) {
    GetService<FacebookService>()->Purchase(productId, {}, [productId, onComplete](const Result& paid) {
        if (paid.Success()) return onComplete(PurchaseResult(StorePurchase{{}, productId}));
        if (paid.Canceled()) return onComplete(PurchaseResult(PurchaseFailureReason::UserCancelled));
        const std::string error = paid.Messages().empty() ? "" : paid.Messages().front();
        onComplete(PurchaseResult(
            PurchaseFailureReason::Unknown,
            "Facebook purchase failed. ErrorCode " + std::to_string(paid.ErrorCode()) + " " + error));
    });
}

}  // namespace vantrel
