#pragma once

#include "engine/animation/animator.h"
#include "framework/controllers/sub_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/timer_text_mesh.h"

namespace vantrel {

/// What a pastime's button in the lobby shows.
struct PastimeSign {
    bool isShown = false;
    std::string text = {};    ///< a key of the texts, none for no tag
    int64_t secondsLeft = 0;  ///< 0 for no countdown
    int64_t count = 0;        ///< 0 for none
    bool isDone = false;      ///< nothing is left to do for the time being
    bool isWaiting = false;   ///< there is something new to play
};

/// A pastime, which is a small event with a button in the lobby.
class IPastime {
public:
    virtual ~IPastime() = default;

    /// Raised when the sign has changed.
    Event<> OnStateUpdated;
    virtual PastimeSign Sign() const = 0;
    virtual void OnLobbyIconClick() = 0;
};

/// A pastime's button. Each pastime has a class of its own, which says whose button it is.
class PastimeIconView : public BaseView {
public:
    Ref<ExtendedButton> _button;
    Ref<TimerTextMesh> _timerText;
    Ref<ExtendedText> _text;
    Ref<SceneObject> _textTag, _countTag;
    Ref<Label> _count;
    Ref<SceneObject> _completedTick;   ///< some are never done
    Ref<Animator> _iconAnimationIdle;  ///< while something waits

    static constexpr FieldNote fieldNotes[] = {{"_completedTick", MayBeUnset},
                                               {"_iconAnimationIdle", MayBeUnset}};
    BOOST_DESCRIBE_CLASS(PastimeIconView, (BaseView),
                         (_button, _timerText, _text, _textTag, _countTag, _count, _completedTick,
                          _iconAnimationIdle),
                         (), ())
};

class PastimeIconController : public SubController<PastimeIconView> {
protected:
    virtual IPastime* FindPastime() const = 0;
    void OnViewLoaded() override;
    /// Called while the player can see the sign.
    virtual void OnSignShown() {}

private:
    void UpdateState();
};

template <class TFeature>
class IconOf : public PastimeIconController {
protected:
    IPastime* FindPastime() const override { return GetFeature<TFeature>(); }
};

}  // namespace vantrel
