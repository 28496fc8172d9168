#include "game/pastimes/zen/zen_zone_info_button.h"

#include "game/level/play/gameplay_feature.h"
#include "game/pastimes/zen/zen_zone_feature.h"

namespace vantrel {

BaseController* ZenZoneInfoButtonView::CreateController(BaseController& parent) {
    return &parent.CreateOver<ZenZoneInfoButtonController>(*this);
}

void ZenZoneInfoButtonController::OnViewLoaded() {
    const auto* gameplay = GetFeature<GameplayFeature>();
    const auto show = [this, gameplay] {
        View()->Object().SetActive(gameplay->CurrentGameType() == GameType::ZenZone);
    };
    Listen(GetFeature<GameplayFeature>()->OnBoardChanged, [show](size_t) { show(); });
    Listen(View()->_zenZoneInfoButton, [this] { GetFeature<ZenZoneFeature>()->ShowInfoPopup({}); });
    show();
}

}  // namespace vantrel
