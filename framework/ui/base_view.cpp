#include "framework/ui/base_view.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/base/log.h"

namespace vantrel {

void BaseView::StartTransition(TransitionType type, std::function<void()> onComplete) {
    std::vector<Ref<Transition>> transitions;
    if (!Object().IsGone()) {
        if (_transition) transitions.push_back(_transition);
        if (!_transition) {
            for (Transition* own : Object().GetAll<Transition>()) transitions.push_back(*own);
        }
        // A view may name one that is its own anyway. Started twice, the first start would never end.
        for (const auto& transition : _subTransitions) {
            if (!Contains(transitions, transition)) transitions.push_back(transition);
        }
        std::erase_if(transitions, [](const auto& transition) { return !transition; });
    }
    if (transitions.empty()) {
        if (onComplete) onComplete();
        return;
    }
    _onTransitionComplete = std::move(onComplete);
    const auto left = std::make_shared<size_t>(transitions.size());
    const auto ended = [self = Ref(this), left, number = ++_transitionNumber] {
        if (--*left > 0 || !self || self->_transitionNumber != number) return;
        if (const auto callback = std::exchange(self->_onTransitionComplete, {})) callback();
    };
    for (const auto& transition : transitions) {
        if (transition) transition->StartTransition(type, ended);
    }
}

void BaseView::SetState(int stateIndex, Done onComplete) {
    const int count = static_cast<int>(_viewStates.size());
    if (stateIndex < 0 || stateIndex >= count) {
        return Report(onComplete, Result::Failure("State index: " + std::to_string(stateIndex) +
                                                  " is out of range: " + std::to_string(count)));
    }
    EnableStates(false);
    if (const auto& state = _viewStates[static_cast<size_t>(stateIndex)]) state->SetActive(true);
    Report(onComplete, Result());
}

void BaseView::EnableStates(bool active) {
    for (const auto& state : _viewStates) {
        if (state)
            state->SetActive(active);
        else
            LogError("BaseView.EnableStates, the view has null states", Object().Name());
    }
}

void BaseView::DestroyView() {
    if (Object().IsGone()) return;
    std::vector<std::function<void()>> waiting;  // also for the views in this one, which go with it
    for (BaseView* view : Object().GetAllBelow<BaseView>()) {
        ++view->_transitionNumber;
        if (view->_onTransitionComplete) waiting.push_back(std::exchange(view->_onTransitionComplete, {}));
    }
    Object().Destroy();
    for (const auto& callback : waiting) callback();
}

}  // namespace vantrel
