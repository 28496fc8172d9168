#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/goods/rewards/reward_cards_view.h"
#include "game/goods/rewards/reward_chips_view.h"

namespace vantrel {

class ChestPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimBtn, _claimDoubleRewardButton;
    Ref<RewardCardsView> _packageView;
    Ref<RewardChipsView> _chips;
    Ref<SceneObject> _premiumBoostGo, _closedChestContainer, _openedChestContainer, _glowChestContainer;

    BOOST_DESCRIBE_CLASS(ChestPopupView, (BasePopupView),
                         (_claimBtn, _claimDoubleRewardButton, _packageView, _chips, _premiumBoostGo,
                          _closedChestContainer, _openedChestContainer, _glowChestContainer),
                         (), ())
};

/// A chest arrives, opens, and shows what is in it.
class ChestPopupController : public BasePopupController<ChestPopupView> {
public:
    ChestPopupController() { DefaultAssetName = "ChestRewardPopup"; }

protected:
    void OnViewLoaded() override;
    void OnInTransitionComplete() override;

private:
    void Open();
    void ShowContents();
    void WatchAndDouble();
    void Claim();
};

}  // namespace vantrel
