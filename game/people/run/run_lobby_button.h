#pragma once

#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"

namespace vantrel {

/// The dragonfly race's button in the lobby: says that a free try waits, else how long this race lasts.
class SamuraiBlitzLobbyView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<TimerTextMesh> _timerTextMesh;
    Ref<SceneObject> _freeGroup;

    BaseController* CreateController(BaseController& parent) override;

    BOOST_DESCRIBE_CLASS(SamuraiBlitzLobbyView, (BaseView), (_button, _timerTextMesh, _freeGroup), (), ())
};

class SamuraiBlitzLobbyController : public SubController<SamuraiBlitzLobbyView> {
protected:
    void OnViewLoaded() override;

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

class RunStopwatchController : public SubController<RunStopwatchView> {
protected:
    void OnViewLoaded() override;
};

}  // namespace vantrel
