#include "game/goods/shop/no_ads_lobby_button.h"

#include "game/goods/ads/ads_feature.h"
#include "game/goods/shop/shop_feature.h"

namespace vantrel {

BaseController* NoAdsBundleView::CreateController(BaseController& parent) {
    return &parent.CreateOver<NoAdsBundleController>(*this);
}

void NoAdsBundleController::OnViewLoaded() {
    Listen(GetFeature<AdsFeature>()->OnNoAdsTimeUpdated, [this] { UpdateState(); });
    UpdateState();
}

void NoAdsBundleController::UpdateState() {
    const int64_t secondsLeft = GetFeature<AdsFeature>()->RemoveAdsEndTime();
    SceneObject& sign = View()->Object();
    sign.SetActive(secondsLeft > 0);
    if (secondsLeft > 0) View()->_cooldownTimer->SetTime(secondsLeft, [&sign] { sign.SetActive(false); });
}

BaseController* NoAdsLobbyButton::CreateController(BaseController& parent) {
    return &parent.CreateOver<NoAdsLobbyButtonController>(*this);
}

void NoAdsLobbyButtonController::OnViewLoaded() {
    NoAdsBundleController::OnViewLoaded();
    Listen(static_cast<NoAdsLobbyButton*>(View())->_button, [this, ads = GetFeature<AdsFeature>()] {
        if (ads->SellsPeace())
            GetFeature<ShopFeature>()->ShowOffer(ads->Config().RemoveAdsProductId, "NoAdsPopup");
    });
}

}  // namespace vantrel
