#include "game/pastimes/rush/coin_rush_collect_view.h"

#include "framework/platform/feedback.h"
#include "game/level/play/gameplay_feature.h"
#include "game/pastimes/rush/coin_rush_feature.h"

namespace vantrel {

BaseController* CoinRushCollectView::CreateController(BaseController& parent) {
    return &parent.CreateOver<CoinRushCollectController>(*this);
}

void CoinRushCollectController::Fly(const ItemKind& kind, int64_t amount, const SceneObject& from,
                                    CurrencyChipView& to) {
    if (amount <= 0) return;
    to.Object().SetActive(true);
    const int count = IconsFor(View()->_flight, amount);
    const auto land = [this, &to, amount, count](int i) {
        to.CurrencyCountingAnimation(amount * (i + 1) / count - amount * i / count, View()->_flight);
        Vibrate(VibrationTarget::CoinCollect);
    };
    SceneObject& icon = to._icon->Object();
    FlyIcons(View()->_flight, icon, from.WorldPosition(), icon.WorldPosition(), count, kind.sound,
             WhileAlive(land), [] {});
}

void CoinRushCollectController::OnViewLoaded() {
    const auto* gameplay = GetFeature<GameplayFeature>();
    const auto begin = [this, gameplay] {
        View()->Object().SetActive(gameplay->CurrentGameType() == GameType::CoinRush);
        for (const auto& chip : {View()->_coins, View()->_clovers, View()->_lives})
            chip->SetCurrencyAmount(0);
        View()->_lives->Object().SetActive(false);
    };
    Listen(GetFeature<GameplayFeature>()->OnLevelStarted, begin);
    Listen(GetFeature<CoinRushFeature>()->OnCollected, [this](const Items& found, SceneObject& place) {
        for (const auto& [type, chip] : {std::pair(ItemType::Coins, View()->_coins),
                                         {ItemType::Clovers, View()->_clovers},
                                         {ItemType::Lives, View()->_lives}}) {
            const ItemKind& kind = KindOf(type);
            Fly(kind, kind.AmountIn(found), place, *chip);
        }
    });
    begin();
}

}  // namespace vantrel
