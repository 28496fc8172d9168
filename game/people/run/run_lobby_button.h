#pragma once

#include "framework/controllers/base_view_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_label.h"

namespace vantrel {

/// The dragonfly race's button in the lobby: says that a free try waits, else how long this race lasts.
class SamuraiBlitzLobbyView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<TimerTextLabel> _timerTextMesh;
    Ref<SceneObject> _freeGroup;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(SamuraiBlitzLobbyView, (BaseView), (_button, _timerTextMesh, _freeGroup), (), ())
};

class SamuraiBlitzLobbyController : public BaseViewController<SamuraiBlitzLobbyView> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}

private:
    void Refresh();
};

/// The stopwatch above the board during a run.
class RunStopwatchView : public BaseView {
public:
    Ref<Label> _time;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(RunStopwatchView, (BaseView), (_time), (), ())
};

class RunStopwatchController : public BaseViewController<RunStopwatchView> {
protected:
    void OnViewLoaded() override;
    void InitializeAutoInTransition() override {}
};

}  // namespace vantrel
