#include "game/goods/shop/play_money_store.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/storage/preferences.h"
#include "framework/flow/mono_service.h"
#include "framework/popups/popup_service.h"
#include "framework/ui/localized_text.h"
#include "game/ground/clock/date_time_utils.h"

namespace vantrel {

namespace {

constexpr const char* PendingKey = "PendingPurchases";

}  // namespace

void PlayMoneyStore::InitializePurchasing(const std::vector<ProductInfo>&, Done onInitialized) {
    const bool isOpen = Configs()->GetConfig<PlayMoneyStoreConfig>();
    GetService<MonoService>()->WaitForUpdateFrames(1, [isOpen, onInitialized] {
        Report(onInitialized,
               isOpen ? Result() : Result::Failure("Initialize Failed! Reason:NoProductsAvailable"));
    });
}

std::optional<ProductMetadata> PlayMoneyStore::TryGetProductMetadata(const std::string& productId) const {
    const auto* config = Configs()->GetConfig<PlayMoneyStoreConfig>();
    for (const PlayMoneyOffer& offer : config ? config->Offers : std::vector<PlayMoneyOffer>()) {
        if (offer.Key == productId)
            return ProductMetadata{Localized(offer.Title), offer.Price, config->Currency};
    }
    return {};
}

std::vector<StorePurchase> PlayMoneyStore::PendingPurchases() const {
    std::vector<StorePurchase> pending;
    FromSaved(_preferences.GetText(PendingKey, "[]"), pending);
    return pending;
}

bool PlayMoneyStore::Keep(const std::vector<StorePurchase>& pending) {
    _preferences.SetText(PendingKey, ToJson(pending));
    return _preferences.SaveNow();
}

void PlayMoneyStore::ConfirmPendingPurchase(const StorePurchase& purchase) {
    std::vector<StorePurchase> pending = PendingPurchases();
    if (std::erase(pending, purchase) > 0) Keep(pending);
}

void PlayMoneyStore::BuyProductId(const std::string& productId, CallBack onComplete) {
    const auto product = TryGetProductMetadata(productId);
    if (!product)
        return GetService<MonoService>()->WaitForUpdateFrames(
            1, [onComplete] { onComplete(PurchaseResult(PurchaseFailureReason::ProductUnavailable)); });
    const auto pay = [this, productId, onComplete] {
        const StorePurchase paid{std::to_string(ToUnixMs(DateTimeUtils::GetUtcNow())), productId};
        const std::vector<StorePurchase> before = PendingPurchases();
        std::vector<StorePurchase> pending = before;
        pending.push_back(paid);
        if (Keep(pending)) return onComplete(PurchaseResult(paid));
        Keep(before);
        onComplete(PurchaseResult(PurchaseFailureReason::Unknown, "the payment can't be written down"));
    };
    const auto cancel = [onComplete] { onComplete(PurchaseResult(PurchaseFailureReason::UserCancelled)); };
    GetService<PopupService>()->ShowNew<PurchaseConfirmPopupController>(PopupDisplayMode::OnTopShowPrevious,
                                                                        *product, pay, cancel);
}

void PurchaseConfirmPopupController::OnViewLoaded() {
    View()->_title->SetText(_product.localizedTitle);
    View()->_buyButton->SetButtonText(PriceText(_product));
    Listen(View()->_buyButton, [this] {
        Closed = _onConfirm;
        View()->Close();
    });
}

}  // namespace vantrel
