#include "game/shell/start/pre_loader_view.h"

#include "engine/animation/tweens.h"
#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "framework/core/running_services.h"

namespace vantrel {

void PreLoaderView::OnStart() {
    if (auto* back = RunningServices::Find<BackHandleService>())
        back->Register(*this, BackHandlePriority::Popup);
}

void PreLoaderView::OnDestroy() {
    if (auto* back = RunningServices::Find<BackHandleService>()) back->Unregister(*this);
    BaseView::OnDestroy();
}

void PreLoaderView::DisplayQuote(const std::string& key) {
    if (!key.empty()) _quoteText->Translate(key);
}

void PreLoaderView::DisplayRelativeLoadingProgress(float progress) {
    _lastProgress = std::min(_lastProgress + progress, 100.0f);
    FillBar();
}

void PreLoaderView::ContinueFrom(const PreLoaderView& other) {
    _lastProgress = other._lastProgress;
    _progressBarFillImage->SetFillAmount(other._progressBarFillImage->FillAmount());
    _developersTools->SetActive(other._developersTools->IsActive());
    FillBar();
}

TweenPtr PreLoaderView::FillBar() {
    _tweens.KillTweensForTarget(*_progressBarFillImage);
    Image& bar = *_progressBarFillImage;
    return _tweens.Register(Engine().tweens->To<float>(
        &bar, [&bar] { return bar.FillAmount(); }, [&bar](float amount) { bar.SetFillAmount(amount); },
        _lastProgress / 100, _animationTime));
}

void PreLoaderView::Leave(std::function<void()> onGone) {
    _canvasGroup->SetInteractable(false);
    _lastProgress = 100;
    FillBar()->OnComplete([this, onGone = std::move(onGone)] {
        Engine().tweens->Fade(*_canvasGroup, 0, _exitTransitionDuration)->OnComplete([this, onGone] {
            // An impatient player may be tapping on this view, and does not mean what appears behind it.
            Engine().input->Debounce(GetScene());
            if (onGone) onGone();
            DestroyView();
        });
    });
}

}  // namespace vantrel
