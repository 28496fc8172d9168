#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/reward_cards_view.h"

namespace vantrel {

class SceneRewardPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimDoubleRewardButton;
    Ref<RewardCardsView> _packageView;

    BOOST_DESCRIBE_CLASS(SceneRewardPopupView, (BasePopupView), (_claimDoubleRewardButton, _packageView), (),
                         ())
};

/// A garden is complete, and this is what it brings. Whichever way it closes, the reward is paid.
class SceneRewardPopupController : public BasePopupController<SceneRewardPopupView> {
public:
    explicit SceneRewardPopupController(Items reward) : _reward(std::move(reward)) {
        DefaultAssetName = "SceneRewardPopup";
    }

protected:
    void OnViewLoaded() override;
    void OnPreClose() override;

private:
    void WatchAndDouble();

    Items _reward;
};

}  // namespace vantrel
