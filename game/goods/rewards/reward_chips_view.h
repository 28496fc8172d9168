#pragma once

#include "game/goods/rewards/currency_chip_view.h"
#include "game/ground/items/items.h"

namespace vantrel {

/// The player's coins and clovers over a popup that brings more of them.
class RewardChipsView : public BaseView {
public:
    void Show(int64_t coins, int64_t clovers);
    /// What there is of both in the reward flies here. `onComplete` comes with the last one, also when there
    /// is nothing to fly.
    void Collect(const Items& reward, SceneObject& coins, SceneObject& clovers,
                 std::function<void()> onComplete);

private:
    Ref<CurrencyChipView> _coins, _clovers;

    BOOST_DESCRIBE_CLASS(RewardChipsView, (BaseView), (), (), (_coins, _clovers))
};

}  // namespace vantrel
