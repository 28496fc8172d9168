#include "game/level/screen/intro_view.h"

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"

namespace vantrel {

void IntroView::Show(std::function<void()> onComplete) {
    _onComplete = std::move(onComplete);
    Object().SetActive(true);
    _animator->Play("Intro");
    _animator->OnEnd([this] { End(); });
}

void IntroView::OnPointerDown(const PointerEvent&) {
    constexpr float seconds = 0.2f;
    if (!_onComplete) return;  // it goes already
    _animator->OnEnd({});
    _animator->Stop();
    Engine().tweens->Fade(*_canvasGroup, 0, seconds)->OnComplete([this] { End(); });
    OnAnimationComplete();
}

void IntroView::OnAnimationComplete() {
    if (const auto onComplete = std::exchange(_onComplete, {})) onComplete();
}

void IntroView::End() {
    Object().SetActive(false);
    OnAnimationComplete();
}

}  // namespace vantrel
