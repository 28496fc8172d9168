#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/rewards/package_view_v2.h"

namespace vantrel {

enum class FreebieState { CanClaim = 0, Claimed = 1, Locked = 2 };

/// One pack of the popup. One that waits for others is free once those were taken; all others cost an
/// advertisement.
class FreebiePackView : public BaseView {
public:
    int _id = 0;
    std::string freebieType;  ///< for those who count
    Items _reward;
    std::vector<int> _requiredClaimedIds;
    Ref<PackageViewV2> _packageView;
    Ref<ExtendedButton> _watchAdButton;
    Ref<SceneObject> _claimedSign, _lockedSign;

    void SetFreebieState(FreebieState state);
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(FreebiePackView, (BaseView),
                         (_id, freebieType, _reward, _requiredClaimedIds, _packageView, _watchAdButton,
                          _claimedSign, _lockedSign),
                         (), ())
};

class FreebiePackController : public SubController<FreebiePackView> {
protected:
    void OnViewLoaded() override;

private:
    void UpdateState();
    void OnClaimClick();
    void Claim();
    void TrackClaim(bool isClaimed) const;

    int _claimAttempt = 0;
};

class FreebiesPopupView : public BasePopupView {
public:
    Ref<TimerTextMesh> _timerText;

    BOOST_DESCRIBE_CLASS(FreebiesPopupView, (BasePopupView), (_timerText), (), ())
};

class FreebiesPopupController : public BasePopupController<FreebiesPopupView> {
public:
    FreebiesPopupController() { DefaultAssetName = "FreebiesPopup"; }

protected:
    void OnViewLoaded() override;

private:
    void UpdateTimer();
};

class FreebiesButtonView : public PastimeIconView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(FreebiesButtonView, (PastimeIconView), (), (), ())
};

}  // namespace vantrel
