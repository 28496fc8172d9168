#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/popups/popup_controller.h"
#include "framework/ui/timer_text_mesh.h"

namespace vantrel {

class LeaderboardPopupView : public BasePopupView {
    BOOST_DESCRIBE_CLASS(LeaderboardPopupView, (BasePopupView), (), (), ())
};

/// The lobby's page with the boards once more, over whatever page the player is at.
class LeaderboardPopupController : public BasePopupController<LeaderboardPopupView> {
public:
    LeaderboardPopupController() { DefaultAssetName = "LeaderboardsPopup"; }

protected:
    void OnViewLoaded() override;
};

/// The button that leads to it. It says how long the week's contest lasts.
class LeaderboardLobbyView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<TimerTextMesh> _timerTextMesh;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(LeaderboardLobbyView, (BaseView), (_button, _timerTextMesh), (), ())
};

class LeaderboardLobbyController : public SubController<LeaderboardLobbyView> {
protected:
    void OnViewLoaded() override;

private:
    void Refresh();
};

}  // namespace vantrel
