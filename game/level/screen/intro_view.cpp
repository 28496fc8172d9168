#include "game/level/screen/intro_view.h"

#include "engine/scene/scene_object.h"

namespace vantrel {

void IntroView::Show(std::function<void()> onComplete) {
    Object().SetActive(true);
    _animator->Play("Intro");
    _animator->OnEnd([this, onComplete = std::move(onComplete)] {
        Object().SetActive(false);
        onComplete();
    });
}

}  // namespace vantrel
