#pragma once

#include <functional>
#include <memory>

#include "engine/text/label.h"
#include "framework/flow/timer_formatter.h"
#include "framework/ui/base_view.h"

namespace vantrel {

class Timer;

/// Shows a countdown, second by second in real time.
class TimerTextMesh : public BaseView {
public:
    /// Not when it is told that it goes, since one that was never awake is told nothing.
    ~TimerTextMesh() override { StopTime(); }

    /// In place of the countdown before, whose end is then told to nobody. With nothing left it ends inside
    /// the call.
    void SetTime(int64_t secondsLeft, std::function<void()> onTimerEnd = {});
    void StopTime();
    /// 0 when none is running.
    int64_t SecondsLeft() const;

private:
    void Show(int64_t secondsLeft);

    Ref<Label> _textComponent;
    TimerFormatter _timerFormatter;
    std::shared_ptr<Timer> _timer;

public:
    static constexpr FieldNote fieldNotes[] = {{"_textComponent", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(TimerTextMesh, (BaseView), (), (), (_textComponent, _timerFormatter))
};

}  // namespace vantrel
