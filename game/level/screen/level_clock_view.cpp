#include "game/level/screen/level_clock_view.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"

namespace vantrel {

namespace {

constexpr int64_t RunningOutSeconds = 10, LastSeconds = 5;
constexpr Color LastSecondsColor{1, 0.12f, 0.14f, 1}, TimeColor{1, 0.87f, 0.42f, 1};
constexpr float BarTime = 0.2f, BarDelay = 0.35f;

}  // namespace

void LevelClockView::OnUpdate() {
    const int64_t left = _timer->SecondsLeft();
    if (left == _shown) return;
    const int64_t won = left - _shown;
    const bool hasBegun = _shown == 0;
    _shown = left;
    if (hasBegun) _total = left;
    _total = std::max(_total, left);
    ShowSeconds(left);
    if (!hasBegun && won > 0) ShowAdded(won);
}

void LevelClockView::ShowSeconds(int64_t seconds) {
    const bool isLast = seconds > 0 && seconds <= LastSeconds;
    _timerText->SetColor(isLast ? LastSecondsColor : TimeColor);
    if (isLast) {
        PlaySound("sfx_tick");
        Engine().tweens->PunchScale(_timerText->Object(), {0.25f, 0.25f}, 0.4f, 2);
    }
    ShowRunningOut(seconds > 0 && seconds <= RunningOutSeconds);
    MoveBar(*_addTimeSlider, BarTime, 0);
    MoveBar(*_countdownSlider, BarTime, 0);
}

void LevelClockView::ShowAdded(int64_t seconds) {
    MoveBar(*_countdownSlider, BarTime, BarDelay);
    _timerAddTimeText->SetText("+" + std::to_string(seconds));
    _timerAddTimeText->Object().Get<Animator>()->Play("AddTime");
    _wave->Play("Ring");
    PlaySound("sfx_time_added");
}

void LevelClockView::ShowRunningOut(bool isRunningOut) {
    _alarm->SetActive(isRunningOut);
    _timeBoostersAnimator->SetBool("RunningOut", isRunningOut);
}

void LevelClockView::MoveBar(Image& bar, float seconds, float delay) {
    Engine().tweens->KillTarget(bar);
    Engine()
        .tweens
        ->To(
            &bar, [&bar] { return bar.FillAmount(); }, [&bar](float fill) { bar.SetFillAmount(fill); },
            static_cast<float>(_shown) / static_cast<float>(_total), seconds)
        ->SetDelay(delay);
}

}  // namespace vantrel
