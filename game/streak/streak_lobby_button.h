#pragma once

#include "engine/ui/image.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_label.h"

namespace vantrel {

class BaseStreakFeature;

/// The way to one of the streak events, as long as there is something to win in it.
class StreakLobbyButtonView : public BaseView {
public:
    bool _isDragon = false;
    Ref<ExtendedButton> _button;
    Ref<TimerTextLabel> _timer;
    Ref<Image> _progressBar;
    Ref<Label> _collectedWinsTxt;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(StreakLobbyButtonView, (BaseView),
                         (_isDragon, _button, _timer, _progressBar, _collectedWinsTxt), (), ())
};

class StreakLobbyButtonController : public BaseViewController<StreakLobbyButtonView> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void Refresh();
    /// Shows what was won since the player has last seen the button.
    void ShowProgress();

    BaseStreakFeature* _feature = nullptr;
};

}  // namespace vantrel
