#pragma once

#include <vector>

#include "framework/controllers/piece_controller.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

class ZenBoostPopupView : public BasePopupView {
public:
    std::vector<Ref<SceneObject>> _puAnimators;  ///< an icon for each power-up, in their order

    BOOST_DESCRIBE_CLASS(ZenBoostPopupView, (BasePopupView), (_puAnimators), (), ())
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
class ZenBoostProgressController : public PieceController<ZenBoostProgressView> {
protected:
    void OnViewLoaded() override;

private:
    void Refresh();
};

}  // namespace vantrel
