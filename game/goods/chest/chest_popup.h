#pragma once

#include "game/goods/rewards/base_reward_popup.h"

namespace vantrel {

class ChestPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimBtn, _claimDoubleRewardButton;
    Ref<PackageViewV2> _packageView;
    Ref<SceneObject> _premiumBoostGo, _closedChestContainer, _openedChestContainer, _glowChestContainer;
    Ref<Drawable> _flash;
    // How the chest comes from the card on which the player has seen it.
    float _jumpTime = 0.4f, _jumpHeight = 300;
    Ease _jumpEasing = Ease::OutQuad;

    BOOST_DESCRIBE_CLASS(ChestPopupView, (BasePopupView),
                         (_claimBtn, _claimDoubleRewardButton, _packageView, _premiumBoostGo,
                          _closedChestContainer, _openedChestContainer, _glowChestContainer, _flash,
                          _jumpTime, _jumpHeight, _jumpEasing),
                         (), ())
};

/// Lets a chest arrive and open, and hands over what is in it.
class ChestPopupController : public BaseRewardPopupController<ChestPopupView> {
public:
    ChestPopupController() {
        DefaultAssetName = "ChestRewardPopup";
        ComesOnce = true;
    }

protected:
    Items Reward() const override;
    std::function<void()> Payment() override;
    bool IsDoubledByPass() const override;
    std::string DoublingAd() const override;
    std::function<void()> Doubling() const override;

    void OnViewLoaded() override;
    void OnInTransitionComplete() override;

private:
    void Arrive();
    void Open();
};

}  // namespace vantrel
