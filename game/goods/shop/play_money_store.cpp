#include "game/goods/shop/play_money_store.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/storage/preferences.h"
#include "framework/core/feature_resolver.h"
#include "framework/flow/mono_service.h"
#include "framework/popups/popup_service.h"
#include "game/ground/clock/date_time_utils.h"

namespace vantrel {

namespace {

constexpr const char* PendingKey = "PendingPurchases";

}  // namespace

std::vector<StorePurchase> PlayMoneyStore::PendingPurchases() const {
    std::vector<StorePurchase> pending;
    FromJson(_preferences.GetText(PendingKey, "[]"), pending);
    return pending;
}

void PlayMoneyStore::Keep(const std::vector<StorePurchase>& pending) {
    _preferences.SetText(PendingKey, ToJson(pending));
    _preferences.Save();
}

void PlayMoneyStore::ConfirmPendingPurchase(const std::string& order) {
    std::vector<StorePurchase> pending = PendingPurchases();
    if (std::erase_if(pending, [&](const StorePurchase& other) { return other.order == order; }) > 0)
        Keep(pending);
}

void PlayMoneyStore::BuyProductId(const ShopProductData& product, CallBack onComplete) {
    for (const StorePurchase& paid : PendingPurchases()) {
        if (paid.productId != product.googlePlaySku) continue;
        return GetService<MonoService>()->WaitForUpdateFrames(
            1, [paid, onComplete] { onComplete(ResultOf(paid)); });
    }
    const auto pay = [this, productId = product.googlePlaySku, onComplete] {
        const StorePurchase paid{std::to_string(ToUnixMs(DateTimeUtils::GetUtcNow())), productId};
        std::vector<StorePurchase> pending = PendingPurchases();
        pending.push_back(paid);
        Keep(pending);
        onComplete(ResultOf(paid));
    };
    const Items items = GetService<FeatureResolver>()->Resolve<ShopFeature>()->ItemsOf(product);
    auto& question = GetService<PopupService>()->ShowNew<PurchaseConfirmPopupController>(
        PopupDisplayMode::OnTopShowPrevious, product, items, pay);
    question.Closed = [onComplete] {
        Result refusal;
        refusal.SetCanceled("the player would rather not");
        onComplete(refusal);
    };
}

void PurchaseConfirmPopupController::OnViewLoaded() {
    View()->_title->Translate(_product.title);
    View()->_packageView->Show(_items);
    View()->_buyButton->SetButtonText(_product.storePrice);
    Listen(View()->_buyButton, [this] {
        Closed = _onConfirm;
        View()->Close();
    });
}

}  // namespace vantrel
