#pragma once

#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_label.h"

namespace vantrel {

/// The daily challenge's button in the lobby: opens the calendar, and says whether a free try waits or how
/// long the next one takes.
class DailyChallengeLobbyView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<SceneObject> _freeLabel, _completedTick;
    Ref<TimerTextLabel> _timer;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(DailyChallengeLobbyView, (BaseView), (_button, _freeLabel, _completedTick, _timer),
                         (), ())
};

class DailyChallengeLobbyViewController : public BaseViewController<DailyChallengeLobbyView> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void SetupView();
};

}  // namespace vantrel
