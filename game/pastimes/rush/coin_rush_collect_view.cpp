#include "game/pastimes/rush/coin_rush_collect_view.h"

#include "framework/platform/feedback.h"
#include "game/level/play/gameplay_feature.h"
#include "game/pastimes/rush/coin_rush_feature.h"

namespace vantrel {

BaseController* CoinRushCollectView::CreateController(BaseController& parent) {
    return &parent.CreateOver<CoinRushCollectController>(*this);
}

void CoinRushCollectController::Fly(int64_t amount, const SceneObject& from, CurrencyChipView& to) {
    const int count = IconsFor(View()->_flight, amount);
    const auto land = [this, &to, amount, count](int i) {
        to.CurrencyCountingAnimation(amount * (i + 1) / count - amount * i / count, View()->_flight);
        Vibrate(VibrationTarget::CoinCollect);
    };
    SceneObject& icon = to._icon->Object();
    const char* sound = &to == View()->_coins.Get() ? "sfx_coin" : "sfx_clover";
    FlyIcons(View()->_flight, icon, from.WorldPosition(), icon.WorldPosition(), count, sound,
             WhileAlive(land), [] {});
}

void CoinRushCollectController::OnViewLoaded() {
    const auto* gameplay = GetFeature<GameplayFeature>();
    const auto begin = [this, gameplay] {
        View()->Object().SetActive(gameplay->CurrentGameType() == GameType::CoinRush);
        for (const auto& chip : {View()->_coins, View()->_clovers}) chip->SetCurrencyAmount(0);
    };
    Listen(GetFeature<GameplayFeature>()->OnLevelStarted, begin);
    Listen(GetFeature<CoinRushFeature>()->OnCollected, [this](const Items& found, SceneObject& place) {
        Fly(TotalOf(found._coins), place, *View()->_coins);
        Fly(TotalOf(found._clovers), place, *View()->_clovers);
    });
    begin();
}

}  // namespace vantrel
