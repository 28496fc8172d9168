#include "game/shell/start/pre_loader_view.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"

namespace vantrel {

void PreLoaderView::DisplayQuote(const std::string& key) {
    if (!key.empty()) _quoteText->Translate(key);
}

void PreLoaderView::DisplayRelativeLoadingProgress(float progress, std::function<void()> onFilled) {
    _lastProgress += progress;
    _tweens.KillTweensForTarget(*_progressBarFillImage);
    Image& bar = *_progressBarFillImage;
    _tweens
        .Register(Engine().tweens->To<float>(
            &bar, [&bar] { return bar.FillAmount(); }, [&bar](float amount) { bar.SetFillAmount(amount); },
            std::min(_lastProgress / 100, 1.0f), _animationTime))
        ->OnComplete([this, onFilled] {
            if (_lastProgress >= 100 && onFilled) onFilled();
        });
}

void PreLoaderView::Leave() {
    _canvasGroup->SetInteractable(false);
    Engine().tweens->Fade(*_canvasGroup, 0, _exitTransitionDuration)->OnComplete([this] { DestroyView(); });
}

}  // namespace vantrel
