#pragma once

#include "game/goods/rewards/base_reward_popup.h"

namespace vantrel {

class SceneRewardPopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimButton, _claimDoubleRewardButton;
    Ref<RewardCardsView> _packageView;

    BOOST_DESCRIBE_CLASS(SceneRewardPopupView, (BasePopupView),
                         (_claimButton, _claimDoubleRewardButton, _packageView), (), ())
};

/// A garden is complete, and this is what it brings. Whichever way it closes, the reward is paid.
class SceneRewardPopupController : public BaseRewardPopupController<SceneRewardPopupView> {
public:
    SceneRewardPopupController() { DefaultAssetName = "SceneRewardPopup"; }

protected:
    Items Reward() const override;
    std::function<void()> Payment() override;
    bool IsDoubledByPass() const override;
    std::string Film() const override;
    std::function<void()> Doubling() const override;
    void OnPreClose() override;
};

}  // namespace vantrel
