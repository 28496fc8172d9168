#pragma once

#include "engine/animation/animator.h"
#include "framework/ui/base_view.h"
#include "game/pastimes/cookie/callout_bubble.h"

namespace vantrel {

enum class CatAnimations { Idle = 0, Lose = 1, Win = 2, WinBig = 3 };
BOOST_DESCRIBE_ENUM(CatAnimations, Idle, Lose, Win, WinBig)

/// The cat that guards the fortune cookies, and has something to say to all that happens. It is glad for the
/// player, and gladder for itself.
class FortuneCookieCat : public BaseView {
public:
    void Say(const std::vector<std::string>& callouts, CatAnimations mood);

    // Keys of the texts:
    std::vector<std::string> _introCallouts, _firstPickCallouts, _pickCallouts, _goldenCallouts, _winCallouts,
        _specialWinCallouts, _loseCallouts, _continueCallouts, _endCallouts;

private:
    Ref<Animator> _animator;
    Ref<CalloutBubble> _bubble;

    BOOST_DESCRIBE_CLASS(FortuneCookieCat, (BaseView),
                         (_introCallouts, _firstPickCallouts, _pickCallouts, _goldenCallouts, _winCallouts,
                          _specialWinCallouts, _loseCallouts, _continueCallouts, _endCallouts),
                         (), (_animator, _bubble))
};

}  // namespace vantrel
