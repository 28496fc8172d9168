/*
 * Shows two balances and sends a reward's coins and clovers to them, reporting once when both
 * flights are over.
 */
#include "game/goods/rewards/reward_chips_view.h"

namespace vantrel {

void RewardChipsView::Show(int64_t coins, int64_t clovers) {
    _coins->Show(coins);
    _clovers->Show(clovers);
}

void RewardChipsView::Collect(const Items& reward, SceneObject& coins, SceneObject& clovers,
                              std::function<void()> onComplete) {
    // The count lives on the heap because each flight gets its own copy of this callback.
    const auto landed = [left = std::make_shared<int>(2), onComplete] {
        if (--*left == 0) onComplete();
    };
    FlyCurrency(coins, *_coins, TotalOf(reward._coins), landed);
    FlyCurrency(clovers, *_clovers, TotalOf(reward._clovers), landed);
}

}  // namespace vantrel
