#include "game/level/outcome/egs_progress_view.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"

namespace vantrel {

namespace {

constexpr float CheckTime = 0.2f, FlashTime = 0.6f;

}  // namespace

float GetBarFillAmount(int progress, int target, float maxBarFillAmount) {
    constexpr float half = 0.5f;
    if (progress <= 0) return 0;
    if (progress >= target) return 1;
    const float share = static_cast<float>(progress) / static_cast<float>(target);
    return share <= half ? share : Lerp(half, maxBarFillAmount, (share - half) / half);
}

void EGSProgressView::Initialize(int progress, int target, int update, float nearCompletionPercentage) {
    _target = target;
    _end = std::clamp(progress + update, progress, std::max(progress, target));
    _nearCompletionPercentage = nearCompletionPercentage;
    for (const auto& later : {_checkMark, _goalGlow, _barGlow}) later->SetActive(false);
    _flashText->SetAlpha(0);
    _progressBar->SetFillAmount(GetBarFillAmount(progress, target, _maxBarFillAmount));
    UpdateProgressText(progress);
}

std::string EGSProgressView::TextOf(int progress, int target) const {
    return std::to_string(progress) + " / " + std::to_string(target);
}

void EGSProgressView::UpdateProgressText(int progress) {
    _progress = progress;
    for (const auto& label : {_progressText, _flashText}) label->SetText(TextOf(progress, _target));
    // Not if this level reaches the goal, which leaves no time to wobble.
    const bool isNear =
        _nearCompletionPercentage > 0 && _end < _target &&
        static_cast<float>(progress) >= _nearCompletionPercentage * static_cast<float>(_target);
    if (isNear && !_goal->IsPlaying()) _goal->Play("Wobble");
}

void EGSProgressView::UpdateFillAmount(float amount) {
    _progressBar->SetFillAmount(amount);
    const RectTransform& bar = *_progressBar->Object().Rect();
    _barGlow->Rect()->SetAnchoredPosition({bar.Size().x * amount, 0});
}

void EGSProgressView::FlashText() {
    _flashText->SetAlpha(1);
    Engine().tweens->Fade(*_flashText, 0, FlashTime)->SetEase(Ease::InQuad);
}

void EGSProgressView::PlayProgressAnimation(std::function<void()> onComplete) {
    Tweens& tweens = *Engine().tweens;
    const bool isReached = _end >= _target;
    PlaySound(isReached ? "sfx_unlock" : "sfx_star");
    _barShine->Play("Shine");
    _barGlow->SetActive(true);
    FlashText();
    tweens
        .To(
            this, [this] { return _progressBar->FillAmount(); },
            [this](float amount) { UpdateFillAmount(amount); },
            GetBarFillAmount(_end, _target, _maxBarFillAmount), _animationDuration)
        ->SetDelay(_barFillDelay);
    tweens
        .To(
            this, [this] { return _progress; },
            [this](int progress) {
                if (progress == _progress) return;
                Vibrate(VibrationTarget::EndGameSummaryMild);
                UpdateProgressText(progress);
            },
            _end, _animationDuration)
        ->SetDelay(_barFillDelay)
        ->OnComplete([this, onComplete] {
            Complete();
            if (!_checkMark->IsActive()) return onComplete();
            _checkMark->SetLocalScale(0);
            Engine().tweens->Scale(*_checkMark, 1, CheckTime)->SetEase(Ease::OutBack)->OnComplete(onComplete);
            _goal->Play("Hit");
            Vibrate(VibrationTarget::EndGameSummaryStrong);
        });
}

void EGSProgressView::PlayProgressInstantly() {
    Engine().tweens->KillTarget(*this);
    Engine().tweens->KillTarget(*_checkMark);
    _checkMark->SetLocalScale(1);
    Complete();
}

/// Shows the end of all animations at once, since a popup may show a copy of this.
void EGSProgressView::Complete() {
    _barShine->Pose("Shine", 1);
    _progressBar->SetFillAmount(GetBarFillAmount(_end, _target, _maxBarFillAmount));
    _barGlow->SetActive(false);
    Engine().tweens->KillTarget(*_flashText);
    _flashText->SetAlpha(0);
    UpdateProgressText(_end);
    if (_end < _target) return;
    _progressBar->SetSprite(Engine().assets->FindSprite("bar_fill_green"));
    _checkMark->SetActive(true);
    _goalGlow->SetActive(true);
}

}  // namespace vantrel
