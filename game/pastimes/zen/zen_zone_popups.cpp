#include "game/pastimes/zen/zen_zone_popups.h"

#include "game/level/play/gameplay_feature.h"
#include "game/pastimes/zen/components.h"
#include "game/pastimes/zen/zen_zone_feature.h"

namespace vantrel {

void AddZenComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(), {&ClassOf<ZenZoneOverPopupView>(), &ClassOf<ZenZoneIconView>()});
}

BaseController* ZenZoneIconView::CreateController(BaseController& parent) {
    return &parent.CreateOver<IconOf<ZenZoneFeature>>(*this);
}

void ZenZoneOverPopupController::OnViewLoaded() {
    auto* feature = GetFeature<ZenZoneFeature>();
    const auto again = [this, feature] {
        Closed = [feature] { feature->Restart(); };
        View()->Close();
    };
    _subscriptions.push_back(View()->_againButton->AddListener(again));
    _subscriptions.push_back(View()->_watchAdButton->AddListener(
        [this, feature, again] { feature->OnZenZoneRestartWatchAdClick(WhileAlive(again)); }));
    _subscriptions.push_back(View()->_homeButton->AddListener([this] {
        Closed = [gameplay = GetFeature<GameplayFeature>()] { gameplay->Leave(); };
        View()->Close();
    }));
}

}  // namespace vantrel
