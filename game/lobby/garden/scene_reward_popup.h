#pragma once

#include "framework/ui/localized_text.h"
#include "game/goods/rewards/base_reward_popup.h"

namespace vantrel {

class SceneCompletePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _claimButton, _claimDoubleRewardButton;
    Ref<PackageViewV2> _packageView;
    Ref<SceneObject> _premiumBoostGo, _frame;
    Ref<SceneObject> _news, tilesContainer;  ///< the pictures that come with the next garden
    Ref<Drawable> _newsTitle;                ///< above them

    BOOST_DESCRIBE_CLASS(SceneCompletePopupView, (BasePopupView),
                         (_claimButton, _claimDoubleRewardButton, _packageView, _premiumBoostGo, _frame,
                          _news, tilesContainer, _newsTitle),
                         (), ())
};

/// Lets new pictures of tiles fly to the next level. It brings that button along, since a garden hides the
/// lobby's own, to which the reward's power-ups would fly.
class SceneRewardTileCanvasView : public BaseView {
public:
    /// Begins. The title goes with the last of the tiles.
    void RunTilesAnimation(SceneObject& tiles, Drawable& title, int level, std::function<void()> onComplete);

private:
    void ScaleUpAndDown();

    Ref<SceneObject> _playButton;
    Ref<ExtendedText> _playText;

    BOOST_DESCRIBE_CLASS(SceneRewardTileCanvasView, (BaseView), (), (), (_playButton, _playText))
};

/// Hands over the reward for a complete garden. It is paid whichever way the popup closes.
class SceneRewardPopupController : public BaseRewardPopupController<SceneCompletePopupView> {
public:
    SceneRewardPopupController() { DefaultAssetName = "SceneRewardPopup"; }

protected:
    Items Reward() const override;
    std::function<void()> Payment() override;
    bool IsDoubledByPass() const override;
    std::string DoublingAd() const override;
    std::function<void()> Doubling() const override;
    void OnViewLoaded() override;
    void OnClaimClick() override;
    void OnCurrencyAnimFinished() override;
    void OnPreClose() override;

private:
    int _flights = 0;  ///< of which the popup awaits the last
};

}  // namespace vantrel
