#pragma once

#include "engine/animation/animator.h"
#include "engine/text/label.h"
#include "engine/ui/image.h"
#include "framework/ui/timer_text_label.h"

namespace vantrel {

/// Makes the countdown below it seen and heard: a bar that runs down, the last seconds in red, and a wave
/// when time is won. It needs nobody's word: it watches the countdown.
class LevelClockView : public Component {
public:
    void OnUpdate() override;

private:
    void ShowSeconds(int64_t seconds);
    void ShowAdded(int64_t seconds);
    void ShowRunningOut(bool isRunningOut);
    void MoveBar(Image& bar, float seconds, float delay);

    Ref<TimerTextLabel> _timer;
    Ref<Label> _timerText, _timerAddTimeText;
    Ref<Image> _countdownSlider, _addTimeSlider;  ///< the second one runs ahead when time is won
    Ref<Animator> _wave;
    Ref<SceneObject> _alarm;              ///< red at the edges of the screen while time runs out
    Ref<Animator> _timeBoostersAnimator;  ///< what to do about it
    int64_t _shown = 0, _total = 1;

    BOOST_DESCRIBE_CLASS(LevelClockView, (Component), (), (),
                         (_timer, _timerText, _timerAddTimeText, _countdownSlider, _addTimeSlider, _wave,
                          _alarm, _timeBoostersAnimator))
};

}  // namespace vantrel
