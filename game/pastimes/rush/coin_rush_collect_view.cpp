#include "game/pastimes/rush/coin_rush_collect_view.h"

#include "game/level/play/gameplay_feature.h"
#include "game/pastimes/rush/coin_rush_feature.h"

namespace vantrel {

BaseController* CoinRushCollectView::CreateController(BaseController& parent) {
    return &parent.CreateOver<CoinRushCollectController>(*this);
}

void CoinRushCollectController::OnViewLoaded() {
    const auto* gameplay = GetFeature<GameplayFeature>();
    const auto begin = [this, gameplay] {
        View()->Object().SetActive(gameplay->CurrentGameType() == GameType::CoinRush);
        View()->_chips->Show(0, 0);
    };
    Listen(GetFeature<GameplayFeature>()->OnLevelStarted, begin);
    Listen(GetFeature<CoinRushFeature>()->OnCollected, [this](const Items& found, SceneObject& place) {
        View()->_chips->Collect(found, place, place, [] {});
    });
    begin();
}

}  // namespace vantrel
