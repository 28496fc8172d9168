#pragma once

#include <functional>

#include "engine/animation/animator.h"
#include "engine/input/pointer_handler.h"
#include "engine/render/draw_groups.h"

namespace vantrel {

/// Greets the player before the first level, until he has seen it or touches it.
class IntroView : public Component, public IPressHandler {
public:
    void Show(std::function<void()> onComplete);

    void OnPointerDown(const PointerEvent&) override;

private:
    void OnAnimationComplete();

    Ref<Animator> _animator;
    Ref<CanvasGroup> _canvasGroup;
    std::function<void()> _onComplete;

    BOOST_DESCRIBE_CLASS(IntroView, (Component), (), (), (_animator, _canvasGroup))
};

}  // namespace vantrel
