#pragma once

#include <vector>

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "framework/controllers/sub_controller.h"
#include "framework/platform/sound_player.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class ZenBoostPopupView : public BasePopupView {
public:
    std::vector<Ref<Animator>> _puAnimators;  ///< an icon for each power-up, in their order
    std::vector<Ref<Image>> _pies;            ///< the petal of each
    Ref<SoundPlayer> _soundPlayer;            ///< a sound for each number of them

    float PowerupsStartDelay = 0.05f;
    float DelayBetweenPowerupAnimations = 0.16f;  ///< as they come, and as they fly
    float _pieFadeDuration = 0.4f;
    float PowerupsFlyDelay = 0.25f;  ///< more, to look at the last one
    float PowerupFlyDuration = 0.45f;
    Ease PowerupFlyCurve = Ease::InOutCubic;

    static constexpr FieldNote fieldNotes[] = {{.field = "_puAnimators", .least = 3},
                                               {.field = "_pies", .least = 3}};

    BOOST_DESCRIBE_CLASS(ZenBoostPopupView, (BasePopupView),
                         (_puAnimators, _pies, _soundPlayer, PowerupsStartDelay,
                          DelayBetweenPowerupAnimations, _pieFadeDuration, PowerupsFlyDelay,
                          PowerupFlyDuration, PowerupFlyCurve),
                         (), ())
};

/// Hands over the earned power-ups at the beginning of a level: they appear one by one and fly to their
/// buttons.
class ZenBoostPopupController : public BasePopupController<ZenBoostPopupView> {
public:
    ZenBoostPopupController() { DefaultAssetName = "ZenBoostPopup"; }

protected:
    void OnViewLoaded() override;
    void OnPreClose() override;

private:
    void PlayPowerupFlyAnimation(int powerUp);

    int _progress = 0, _granted = 0;
};

class ZenBoostInfoPopup : public BasePopupView {
public:
    std::vector<Ref<SceneObject>> _tiers;  ///< what marks a power-up as earned

    BOOST_DESCRIBE_CLASS(ZenBoostInfoPopup, (BasePopupView), (_tiers), (), ())
};

class ZenBoostInfoPopupController : public BasePopupController<ZenBoostInfoPopup> {
public:
    ZenBoostInfoPopupController() { DefaultAssetName = "ZenBoostInfoPopup"; }

protected:
    void OnViewLoaded() override;
};

class ZenBoostProgressView : public BaseView {
public:
    std::vector<Ref<SceneObject>> _progressPies;
    Ref<ExtendedButton> _button;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(ZenBoostProgressView, (BaseView), (_progressPies, _button), (), ())
};

/// Shows in the lobby a petal for each power-up that the next level begins with.
class ZenBoostProgressController : public SubController<ZenBoostProgressView> {
protected:
    void OnViewLoaded() override;

private:
    void Refresh();
};

}  // namespace vantrel
