#pragma once

#include <functional>
#include <vector>

#include "engine/scene/links.h"
#include "framework/core/result.h"
#include "framework/ui/transition.h"

namespace vantrel {

class BaseController;

/// The face of a controller: a screen, a popup, or a piece of one. It holds what the controller shows and
/// listens to.
///
/// It comes and goes with its own transition and all sub-transitions together. Transitions on the same object
/// are its own without being named.
class BaseView : public Component {
public:
    /// Lets the view come. Calls back inside the call when nothing moves, or when the view is destroyed.
    void In(std::function<void()> onComplete = {}) {
        StartTransition(TransitionType::In, std::move(onComplete));
    }
    void Out(std::function<void()> onComplete = {}) {
        StartTransition(TransitionType::Out, std::move(onComplete));
    }
    void StartTransition(TransitionType type, std::function<void()> onComplete);

    /// Shows one of the view's states and hides the others.
    void SetState(int stateIndex, Done onComplete = {});
    /// Shows the next state. The first call shows the first one; there is no way round.
    void MoveToNextState(Done onComplete = {}) { SetState(_currentState++, std::move(onComplete)); }
    void EnableStates(bool active);
    bool HasStates() const { return !_viewStates.empty(); }

    /// Whether whoever has texts and actions by name may fill its context fields; see `InjectContext`.
    bool EnableContext() const { return _enableContext; }

    /// Destroys the view, and then tells whoever still waits for a transition.
    void DestroyView();

    /// The object that controllers place and move.
    SceneObject& ViewTarget() const { return _viewTarget ? *_viewTarget : Object(); }

    /// Makes the controller of a view that lies in another one and has one of its own; the parent's
    /// controller asks for it once the parent's view is there.
    virtual BaseController* CreateController(BaseController&) { return nullptr; }

    void OnDestroy() override { _tweens.KillAllTweens(); }

protected:
    TweensCollection _tweens;

private:
    Ref<SceneObject> _viewTarget;
    Ref<Transition> _transition;
    std::vector<Ref<Transition>> _subTransitions;
    std::vector<Ref<SceneObject>> _viewStates;
    bool _enableContext = false;
    int _currentState = 0;
    int _transitionNumber = 0;  ///< a late end of an earlier one counts for nothing
    std::function<void()> _onTransitionComplete;

public:
    static constexpr FieldNote fieldNotes[] = {{"_viewTarget", MayBeUnset}, {"_transition", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(BaseView, (Component), (), (),
                         (_viewTarget, _transition, _subTransitions, _viewStates, _enableContext))
};

}  // namespace vantrel
