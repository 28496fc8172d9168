#include "game/level/screen/level_clock_view.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/core/running_services.h"
#include "framework/flow/timer_formatter.h"
#include "framework/flow/timer_service.h"
#include "framework/platform/feedback.h"

namespace vantrel {

namespace {

constexpr float RunningOutSeconds = 10, LastSeconds = 5;
constexpr Color LastSecondsColor{1, 0.12f, 0.14f, 1}, TimeColor{1, 0.87f, 0.42f, 1};
constexpr float BarTime = 0.2f;

std::string Minutes(int seconds) {
    TimerFormatter format;
    format.AutoTrim = true;
    format.MinUnitsAmount = 2;
    return format.FormatTime(seconds);
}

}  // namespace

void LevelClockView::Prepare(int seconds, bool isInMinutes) {
    StopTime();
    _isInMinutes = isInMinutes;
    _total = std::max(seconds, 1);
    _timerText->SetColor(TimeColor);
    ShowSeconds(seconds);
}

void LevelClockView::Run(std::function<void()> onTimerEnd) {
    _onTimerEnd = std::move(onTimerEnd);
    Start(static_cast<float>(_shown));
}

void LevelClockView::Start(float seconds) {
    TimerService* timers = RunningServices::Find<TimerService>();
    if (!timers) return;
    TimerService::StopTimer(_timer);
    TimerService::Options options;
    options.timeMode = TimerService::TimeMode::RealTime;
    const auto end = [this] {
        ShowSeconds(0);  // much of the time may have passed while the game was away
        _onTimerEnd();
    };
    _timer = timers->StartTimer(seconds, end, std::move(options));
}

void LevelClockView::AskAgain() {
    constexpr float moment = 0.001f;
    Start(moment);
}

void LevelClockView::StopTime() { TimerService::StopTimer(std::exchange(_timer, nullptr)); }

bool LevelClockView::IsRunning() const { return _timer && _timer->IsActive(); }

void LevelClockView::AddTime(int seconds) {
    if (!IsRunning()) return;
    Start(_timer->SecondsLeft() + static_cast<float>(seconds));
    _timerAddTimeText->SetText("+" + std::to_string(seconds));
    _timerAddTimeText->Object().Get<Animator>()->Play("AddTime");
    _wave->Play("Ring");
    PlaySound("sfx_time_added");
}

void LevelClockView::OnUpdate() {
    const bool isRunning = IsRunning();
    const float left = isRunning ? _timer->SecondsLeft() : 0;
    const bool isRunningOut = isRunning && left <= RunningOutSeconds;
    _alarm->SetActive(isRunningOut);
    _timeBoostersAnimator->SetBool("RunningOut", isRunningOut);
    if (!isRunning) return;
    const bool isLast = left <= LastSeconds;
    _timerText->SetColor(isLast ? LastSecondsColor : TimeColor);
    const int seconds = static_cast<int>(std::lround(left));
    if (seconds == _shown) return;
    ShowSeconds(seconds);
    if (!isLast || seconds == 0) return;
    PlaySound("sfx_tick");
    Engine().tweens->PunchScale(_timerText->Object(), {0.25f, 0.25f}, 0.4f, 2);
}

void LevelClockView::ShowSeconds(int seconds) {
    const bool isWon = seconds > _shown;
    _shown = seconds;
    _total = std::max(_total, seconds);
    _timerText->SetText(_isInMinutes ? Minutes(seconds) : std::to_string(seconds));
    MoveBar(*_addTimeSlider, 0);
    MoveBar(*_countdownSlider, isWon ? _delay : 0);
}

void LevelClockView::MoveBar(Image& bar, float delay) {
    Engine().tweens->KillTarget(bar);
    Engine()
        .tweens
        ->To(
            &bar, [&bar] { return bar.FillAmount(); }, [&bar](float fill) { bar.SetFillAmount(fill); },
            static_cast<float>(_shown) / static_cast<float>(_total), BarTime)
        ->SetDelay(delay);
}

}  // namespace vantrel
