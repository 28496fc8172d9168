#include "game/pastimes/zen/zen_zone_popups.h"

#include "game/level/outcome/game_over_feature.h"
#include "game/pastimes/zen/zen_zone_feature.h"

namespace vantrel {

BaseController* ZenZoneIconView::CreateController(BaseController& parent) {
    return &parent.CreateOver<IconOf<ZenZoneFeature>>(*this);
}

void ZenZoneOverPopupController::OnViewLoaded() {
    auto* feature = GetFeature<ZenZoneFeature>();
    const auto again = [this, feature] {
        Closed = [feature] { feature->Restart(); };
        View()->Close();
    };
    Listen(View()->_againButton, again);
    Listen(View()->_watchAdButton,
           [this, feature, again] { feature->OnZenZoneRestartWatchAdClick(WhileAlive(again)); });
    Listen(View()->_homeButton, [this] {
        Closed = [ending = GetFeature<GameOverFeature>()] { ending->GoHomeScreen(); };
        View()->Close();
    });
}

void ZenZoneInfoPopupController::OnViewLoaded() {
    View()->_packageView->Show(GetFeature<ZenZoneFeature>()->Reward());
}

}  // namespace vantrel
