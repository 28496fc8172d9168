#include "game/goods/shop/offer_popup.h"

#include "engine/ui/canvas.h"
#include "game/goods/shop/shop_feature.h"

namespace vantrel {

void OfferPopupController::OnPostLoadAssets(Done callback) {
    const bool isThere = GetFeature<ShopFeature>()->TryGetProduct(_productId);
    Report(callback, isThere ? Result() : Result::Failure("there is no " + _productId + " in the shop"));
}

void OfferPopupController::OnViewLoaded() {
    Listen(View()->_buyButton, [this] { Buy(); });
    const ShopProductData* product = GetFeature<ShopFeature>()->TryGetProduct(_productId);
    View()->_buyButton->Object().SetActive(product);
    if (product) View()->_priceText->SetText(GetFeature<ShopFeature>()->PriceOf(*product));
}

void OfferPopupController::Buy() {
    auto* shop = GetFeature<ShopFeature>();
    const ShopProductData& product = *shop->TryGetProduct(_productId);
    if (product.IsCoinsPrice()) return shop->Buy(product) ? View()->Close() : shop->ShowShop();
    shop->Purchase(_productId, WhileAlive([this](const Result& result) {
                       if (result.Failed()) return;
                       View()->Object().Get<Canvas>()->SetEnabled(false);  // or it would spring up once more
                       View()->Close();
                   }));
}

}  // namespace vantrel
