#include "framework/ui/timer_text_mesh.h"

#include <cmath>

#include "framework/core/running_services.h"
#include "framework/flow/timer_service.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

void TimerTextMesh::SetTime(int64_t secondsLeft, std::function<void()> onTimerEnd) {
    StopTime();
    Show(secondsLeft);
    if (secondsLeft <= 0) {
        if (onTimerEnd) onTimerEnd();  // which may set the next time
        return;
    }
    TimerService* timers = RunningServices::Find<TimerService>();
    if (!timers) return;
    TimerService::Options options;
    options.timeMode = TimerService::TimeMode::RealTime;
    options.mode = TimerService::Mode::PerSecondUpdate;
    options.onTick = [this](float left) {
        // A tick comes with the first frame after a full second, a little late.
        Show(std::lround(left));
    };
    // Whoever is destroyed in this very frame is gone, but still holds the timer.
    const auto onEnd = [self = Ref(this), onTimerEnd = std::move(onTimerEnd)] {
        if (self && onTimerEnd) onTimerEnd();
    };
    _timer = timers->StartTimer(static_cast<float>(secondsLeft), onEnd, std::move(options));
}

void TimerTextMesh::StopTime() { TimerService::StopTimer(std::exchange(_timer, nullptr)); }

void TimerTextMesh::Show(int64_t secondsLeft) {
    if (!_textComponent) _textComponent = Object().GetBelow<Label>();
    if (!_textComponent) return;
    TimerFormatter format = _timerFormatter;
    if (!format.UseCustomSuffix) {
        format.UseCustomSuffix = true;
        format.DelimiterDays = "d";
        format.DelimiterHours = "h";
        format.DelimiterMinutes = "m";
        format.DelimiterSeconds = "s";
    }
    for (std::string* letter : {&format.DelimiterDays, &format.DelimiterHours, &format.DelimiterMinutes,
                                &format.DelimiterSeconds}) {
        if (!letter->empty()) *letter = Localized(*letter);
    }
    constexpr int64_t day = 24 * 60 * 60, endless = 10'000 * day;  // a server may say that there is no end
    _textComponent->SetText(secondsLeft < endless ? format.FormatTime(secondsLeft) : "∞");
    if (_lastDay) _lastDay->SetActive(secondsLeft <= day);
}

}  // namespace vantrel
