#pragma once

#include <functional>
#include <memory>

#include "engine/animation/animator.h"
#include "engine/text/label.h"
#include "engine/ui/image.h"

namespace vantrel {

class Timer;

/// The countdown of a level that must be won in time, with all that makes it seen and heard: a bar that runs
/// down, the last seconds in red, and a wave when time is won. It runs in real time, to the frame, so that
/// nobody loses part of a second to it.
class LevelClockView : public Component {
public:
    ~LevelClockView() override { StopTime(); }

    /// Shows the time, which stands still until `Run`.
    void Prepare(int seconds, bool isInMinutes);
    void Run(std::function<void()> onTimerEnd);
    /// Adds to the time that is really left; nothing when the clock does not run.
    void AddTime(int seconds);
    /// Says once more, in the next frame, that the time is up, unless some has come by then.
    void AskAgain();
    void StopTime();
    bool IsRunning() const;

    void OnUpdate() override;

private:
    void Start(float seconds);
    void ShowSeconds(int seconds);
    void MoveBar(Image& bar, float delay);

    Ref<Label> _timerText, _timerAddTimeText;
    Ref<Image> _countdownSlider, _addTimeSlider;  ///< the second one runs ahead when time is won
    Ref<Animator> _wave;
    Ref<SceneObject> _alarm;              ///< red at the edges of the screen while time runs out
    Ref<Animator> _timeBoostersAnimator;  ///< what to do about it
    float _delay = 0.35f;                 ///< of the bar behind the one that runs ahead
    std::shared_ptr<Timer> _timer;
    std::function<void()> _onTimerEnd;
    int _shown = 0, _total = 1;
    bool _isInMinutes = false;

    BOOST_DESCRIBE_CLASS(LevelClockView, (Component), (), (),
                         (_timerText, _timerAddTimeText, _countdownSlider, _addTimeSlider, _wave, _alarm,
                          _timeBoostersAnimator, _delay))
};

}  // namespace vantrel
