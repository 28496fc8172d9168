#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/image.h"
#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/timer_text_mesh.h"

namespace vantrel {

class LiveEventFeature;

/// An event's button in the lobby, as long as there is something to win in it. Each event has a class of its
/// own, which says whose button it is.
class EventLobbyButtonView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<TimerTextMesh> _timerTextMesh;
    Ref<Image> _icon, _progressBar;
    Ref<Image> _iconGlow, _progressBarGlow;  ///< while something arrives
    Ref<Animator> _itemJumpAnim;
    Ref<Label> _gainedTxt;
    Ref<SceneObject> notificationMark;  ///< something waits in the event's popup
    float _animStartDelay = 0.3f;

    BOOST_DESCRIBE_CLASS(EventLobbyButtonView, (BaseView),
                         (_button, _timerTextMesh, _icon, _progressBar, _iconGlow, _progressBarGlow,
                          _itemJumpAnim, _gainedTxt, notificationMark, _animStartDelay),
                         (), ())
};

class EventLobbyButtonController : public SubController<EventLobbyButtonView> {
protected:
    virtual LiveEventFeature* FindEvent() const = 0;
    void OnViewLoaded() override;

private:
    void UpdateState();
    void DisplayFeatureProgress();
    /// Shows what was won since the player has last seen the button, when nothing else is to be seen.
    void AwaitAttention();
    void ShowGain();

    LiveEventFeature* _feature = nullptr;
};

template <class TFeature>
class LobbyButtonOf : public EventLobbyButtonController {
protected:
    LiveEventFeature* FindEvent() const override { return GetFeature<TFeature>(); }
};

}  // namespace vantrel
