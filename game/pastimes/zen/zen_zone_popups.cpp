#include "game/pastimes/zen/zen_zone_popups.h"

#include "game/pastimes/zen/zen_zone_feature.h"

namespace vantrel {

BaseController* ZenZoneIconView::CreateController(BaseController& parent) {
    return &parent.CreateOver<IconOf<ZenZoneFeature>>(*this);
}

void ZenZoneInfoPopupController::OnViewLoaded() {
    View()->_packageView->Show(GetFeature<ZenZoneFeature>()->Reward());
}

}  // namespace vantrel
