/*
 * Closes the popup from either of its buttons, and shows the lobby sign while time without
 * advertisements is left, until an update or the sign's own timer hides it.
 */
#include "game/ads/no_ads_popup.h"

#include "game/ads/ads_feature.h"

namespace vantrel {

void NoAdsAvailablePopupController::OnViewLoaded() {
    for (const auto& button : {View()->_closeBtn, View()->_okeyBtn}) {
        _subscriptions.push_back(button->AddListener([this] { View()->Close(); }));
    }
}

BaseController* NoAdsLobbyButton::CreateController(BaseController& parent) {
    return &parent.CreateOver<NoAdsLobbyButtonController>(*this);
}

void NoAdsLobbyButtonController::OnViewLoaded() {
    _subscriptions.push_back(GetFeature<AdsFeature>()->OnNoAdsTimeUpdated.Add([this] { UpdateState(); }));
    // Sets the first state by hand, since the subscription only brings later changes.
    UpdateState();
}

void NoAdsLobbyButtonController::UpdateState() {
    const int64_t secondsLeft = GetFeature<AdsFeature>()->NoAdsSecondsLeft();
    SceneObject& sign = View()->Object();
    sign.SetActive(secondsLeft > 0);
    if (secondsLeft > 0) View()->_cooldownTimer->SetTime(secondsLeft, [&sign] { sign.SetActive(false); });
}

}  // namespace vantrel
