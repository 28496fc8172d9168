#include "game/goods/ads/no_ads_popup.h"

namespace vantrel {

void NoAdsAvailablePopupController::OnViewLoaded() {
    for (const auto& button : {View()->_closeBtn, View()->_okeyBtn}) {
        _subscriptions.push_back(button->AddListener([this] { View()->Close(); }));
    }
}

}  // namespace vantrel
