#pragma once

#include "engine/animation/tween.h"
#include "framework/ui/base_view.h"
#include "game/goods/rewards/reward_cards_view.h"

namespace vantrel {

class Image;
class Label;

/// A gift on the way through a month: what it holds, and the day that brings it.
class MonthGiftView : public BaseView {
public:
    /// `share` of the whole way is where it stands.
    void Show(int day, float share, const Items& reward, bool isReached);
    void AnimateComplete();
    const RewardCardsView& Reward() const { return *_reward; }

private:
    Ref<Label> _dayLabel;
    Ref<SceneObject> _check;
    Ref<RewardCardsView> _reward;

    BOOST_DESCRIBE_CLASS(MonthGiftView, (BaseView), (), (), (_dayLabel, _check, _reward))
};

/// The bar on which the gifts stand moves on.
TweenPtr GrowMonthProgress(Image& bar, int days, int daysInMonth);

}  // namespace vantrel
