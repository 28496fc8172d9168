#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "game/goods/notices/pastime_icon.h"

namespace vantrel {

/// Invites to the crown taps: how many taps the player has, and the way to more.
class PlayTapIntoItChallengePopupView : public BasePopupView {
public:
    Ref<ExtendedButton> _playButton, _getCrownsButton;
    Ref<Label> _tapsAmount;

    BOOST_DESCRIBE_CLASS(PlayTapIntoItChallengePopupView, (BasePopupView),
                         (_playButton, _getCrownsButton, _tapsAmount), (), ())
};

class PlayTapIntoItChallengePopupController : public BasePopupController<PlayTapIntoItChallengePopupView> {
public:
    PlayTapIntoItChallengePopupController() { DefaultAssetName = "PlayTapIntoItChallengePopup"; }

protected:
    void OnViewLoaded() override;
};

class TapIntoItChallengeLobbyView : public PastimeIconView {
public:
    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(TapIntoItChallengeLobbyView, (PastimeIconView), (), (), ())
};

/// Counts the crowns that are left, below the rack.
class CrownsCounterView : public BaseView {
public:
    Ref<Label> _amount;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(CrownsCounterView, (BaseView), (_amount), (), ())
};

class CrownsCounterController : public SubController<CrownsCounterView> {
protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
