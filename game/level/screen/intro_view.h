#pragma once

#include <functional>

#include "engine/animation/animator.h"
#include "engine/input/pointer_handler.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/named_calls.h"

namespace vantrel {

/// Greets the player before the first level. Play goes on as soon as it begins to leave, by itself or at a
/// touch.
class IntroView : public Component, public IPressHandler, public INamedCalls {
public:
    void Show(std::function<void()> onComplete);

    void OnPointerDown(const PointerEvent&) override;
    /// Its clip says when it has been seen.
    std::vector<NamedMethod> NamedMethods() override {
        return {{"OnAnimationComplete", [this] { OnAnimationComplete(); }}};
    }

private:
    void OnAnimationComplete();
    void End();

    Ref<Animator> _animator;
    Ref<CanvasGroup> _canvasGroup;
    std::function<void()> _onComplete;

    BOOST_DESCRIBE_CLASS(IntroView, (Component), (), (), (_animator, _canvasGroup))
};

}  // namespace vantrel
