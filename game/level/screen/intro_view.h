#pragma once

#include <functional>

#include "engine/animation/animator.h"

namespace vantrel {

/// Greets the player before the first level.
class IntroView : public Component {
public:
    void Show(std::function<void()> onComplete);

private:
    Ref<Animator> _animator;

    BOOST_DESCRIBE_CLASS(IntroView, (Component), (), (), (_animator))
};

}  // namespace vantrel
