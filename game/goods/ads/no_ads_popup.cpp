#include "game/goods/ads/no_ads_popup.h"

namespace vantrel {

void NoAdsAvailablePopupController::OnViewLoaded() {
    for (const auto& button : {View()->_closeBtn, View()->_okeyBtn}) {
        Listen(button, [this] { View()->Close(); });
    }
}

}  // namespace vantrel
