#include "game/goods/sales/sale_popup.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "game/goods/sales/sale_feature.h"
#include "game/goods/shop/shop_feature.h"
#include "game/goods/shop/shop_records.h"

namespace vantrel {

SalePopupController::SalePopupController(BaseSaleFeature& sale)
    : OfferPopupController(sale.Config()->ProductId, {sale.Config()->SalePopupPrefab, "SalePopup"}),
      _saleFeature(sale) {}

void SalePopupController::OnPostLoadAssets(Done callback) {
    Report(callback, _saleFeature.IsAvailable() ? Result() : Result::Failure("the sale is over"));
}

void SalePopupController::OnViewLoaded() {
    OfferPopupController::OnViewLoaded();
    Listen(_saleFeature.OnStateUpdated, [this] {
        if (!_saleFeature.IsAvailable()) View()->Close();
    });
    auto& view = static_cast<SalePopupView&>(*View());
    const auto secondsLeft = _saleFeature.GetExpiresAtTime();
    view._timer->Object().SetActive(secondsLeft.has_value());
    if (secondsLeft) view._timer->SetTime(*secondsLeft);
    view._limitText->Translate("Only {0} left for you", {std::to_string(_saleFeature.PurchasesLeft())});
    const auto* shop = GetFeature<ShopFeature>();
    const ShopProductData* product = shop->TryGetProduct(_saleFeature.Config()->ProductId);
    view._package->Show(product ? shop->ItemsOf(*product) : Items());
    const auto& bought = GetFeature<UserStateFeature>()->Part<ShopRecord>().notFirstTimePurchasePackIds;
    view._extra->SetActive(!Contains(bought, _saleFeature.Config()->ProductId));
}

BaseController* SalesLobbyButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<SalesLobbyButtonController>(*this);
}

void SalesLobbyButtonController::OnViewLoaded() {
    for (BaseSaleFeature* sale : AllSales(*GetService<FeatureResolver>()))
        Listen(sale->OnStateUpdated, [this] { UpdateState(); });
    Listen(View()->_button, [this] {
        for (BaseSaleFeature* sale : AllSales(*GetService<FeatureResolver>())) {
            if (sale->IsAvailable()) sale->ShowSalePopup();
        }
    });
    UpdateState();
}

void SalesLobbyButtonController::UpdateState() {
    const auto sales = AllSales(*GetService<FeatureResolver>());
    const auto sale = std::ranges::find_if(sales, [](const auto* other) { return other->IsAvailable(); });
    View()->Object().SetActive(sale != sales.end());
    if (sale == sales.end()) return;
    const auto secondsLeft = (*sale)->GetExpiresAtTime();
    View()->_timerText->Object().SetActive(secondsLeft.has_value());
    if (secondsLeft) View()->_timerText->SetTime(*secondsLeft);
}

}  // namespace vantrel
