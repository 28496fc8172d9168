#include "game/level/play/power_up_hint_view.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"

namespace vantrel {

void PowerUpHintTooltipView::Show(bool isRequired) {
    if (isRequired == _isActive) return;
    _isActive = isRequired;
    Fade(isRequired ? 1 : 0);
    if (isRequired) Engine().tweens->DelayedCall(this, _fadeTime + _hideDelay, [this] { Show(false); });
}

void PowerUpHintTooltipView::HideImmediately() {
    Engine().tweens->KillTarget(*this);
    Engine().tweens->KillTarget(*_canvasGroup);
    _canvasGroup->SetAlpha(0);
    _isActive = false;
}

void PowerUpHintTooltipView::Fade(float alpha) {
    Engine().tweens->KillTarget(*this);
    Engine().tweens->KillTarget(*_canvasGroup);
    Engine().tweens->Fade(*_canvasGroup, alpha, _fadeTime);
}

}  // namespace vantrel
