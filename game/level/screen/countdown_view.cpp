#include "game/level/screen/countdown_view.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"

namespace vantrel {

void CountdownView::PlayCountdownAnimation(bool isCoinRush, std::function<void()> onComplete) {
    Stop();
    Tweens& tweens = *Engine().tweens;
    SceneObject& look = isCoinRush ? *_coinRushCountDown : *_defaultCountDown;
    for (const auto& other : {_defaultCountDown, _coinRushCountDown}) other->SetActive(other.Get() == &look);
    Object().SetActive(true);
    _canvasGroup->SetAlpha(1);
    float time = _intervalText;
    for (const auto& image : look.Children()) {
        image->SetActive(false);
        const bool isLast = image == look.Children().back();
        tweens.DelayedCall(this, time, [this, &image = *image, isLast] {
            ShowImage(image);
            PlaySound(isLast ? "sfx_countdown_go" : "sfx_countdown_tick");
        });
        time += _intervalNumber;
    }
    tweens.DelayedCall(this, time, [this, &tweens, onComplete = std::move(onComplete)] {
        tweens.Fade(*_canvasGroup, 0, _fadeTime)->OnComplete([this, onComplete] {
            Object().SetActive(false);
            onComplete();
        });
    });
}

void CountdownView::Stop() {
    Engine().tweens->KillTarget(*this);
    Engine().tweens->KillTarget(*_canvasGroup);
    Object().SetActive(false);
}

void CountdownView::ShowImage(SceneObject& image) {
    image.SetActive(true);
    image.SetLocalScale(1);
    auto& group = *image.Get<CanvasGroup>();
    group.SetAlpha(1);
    Engine().tweens->Scale(image, _targetScale, _intervalNumber)->SetEase(_easing);
    Engine().tweens->Fade(group, 0, _intervalNumber)->SetEase(Ease::InQuad);
}

}  // namespace vantrel
