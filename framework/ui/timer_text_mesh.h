#pragma once

#include <functional>
#include <memory>

#include "engine/text/label.h"
#include "framework/flow/timer_formatter.h"
#include "framework/ui/base_view.h"

namespace vantrel {

class Timer;

/// Shows a countdown, second by second in real time, with the letters of the player's language.
class TimerTextMesh : public BaseView {
public:
    /// Stops the countdown here, since a label that was never awake is not told that it goes.
    ~TimerTextMesh() override { StopTime(); }

    /// Begins a countdown in place of the one before, whose end is then told to nobody. With nothing left it
    /// ends inside the call.
    void SetTime(int64_t secondsLeft, std::function<void()> onTimerEnd = {});
    void StopTime();

private:
    void Show(int64_t secondsLeft);

    Ref<Label> _textComponent;
    Ref<SceneObject> _lastDay;  ///< makes the clock stand out on the last day
    TimerFormatter _timerFormatter;
    std::shared_ptr<Timer> _timer;

public:
    static constexpr FieldNote fieldNotes[] = {{"_textComponent", MayBeUnset}, {"_lastDay", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(TimerTextMesh, (BaseView), (), (), (_textComponent, _lastDay, _timerFormatter))
};

}  // namespace vantrel
