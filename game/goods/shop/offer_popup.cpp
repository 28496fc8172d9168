#include "game/goods/shop/offer_popup.h"

#include "game/goods/ads/ads_feature.h"
#include "game/goods/rewards/reward_text.h"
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
    if (product)
        View()->_priceText->SetText(product->IsCoinsPrice() ? ShortAmount(product->price)
                                                            : product->storePrice);
}

void OfferPopupController::Buy() {
    auto* shop = GetFeature<ShopFeature>();
    const ShopProductData& product = *shop->TryGetProduct(_productId);
    if (product.IsCoinsPrice()) return shop->Buy(product) ? View()->Close() : shop->ShowShop();
    View()->_buyButton->SetInteractable(false);
    shop->Purchase(_productId, WhileAlive([this](const Result& result) {
                       View()->_buyButton->SetInteractable(true);
                       if (result.Success()) View()->Close();
                   }));
}

BaseController* NoAdsLobbyButton::CreateController(BaseController& parent) {
    return &parent.CreateOver<NoAdsLobbyButtonController>(*this);
}

void NoAdsLobbyButtonController::OnViewLoaded() {
    Listen(GetFeature<AdsFeature>()->OnNoAdsTimeUpdated, [this] { UpdateState(); });
    Listen(View()->_button, [this] { GetFeature<ShopFeature>()->ShowOffer("quiet_day", "NoAdsPopup"); });
    UpdateState();
}

void NoAdsLobbyButtonController::UpdateState() {
    const int64_t secondsLeft = GetFeature<AdsFeature>()->NoAdsSecondsLeft();
    SceneObject& sign = View()->Object();
    sign.SetActive(secondsLeft > 0);
    if (secondsLeft > 0) View()->_cooldownTimer->SetTime(secondsLeft, [&sign] { sign.SetActive(false); });
}

}  // namespace vantrel
