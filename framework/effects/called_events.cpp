/*
 * Calls listeners after waits, with empty tweens as timers. In a sequence, Run takes a new number
 * and Begin goes through the steps: start listeners, wait, completion listeners, then the next
 * index. Listeners may stop, restart or destroy the component, so its state is checked again after
 * such calls.
 */
#include "framework/effects/called_events.h"

#include "engine/scene/scene.h"
#include "framework/core/debugger.h"

namespace vantrel {

/// Waits in game time.
static TweenPtr Wait(const Component& component, float seconds, std::function<void()> callback) {
    return component.Engine().tweens->Start(&component, seconds, {}, {})->OnComplete(std::move(callback));
}

static std::string PathOf(const SceneObject& object) {
    return (object.Parent() ? PathOf(*object.Parent()) + " / " : "") + object.Name();
}

void SequenceDelay::Run() {
    if (IsGone()) return;
    if (_isRunning) {
        Debugger::LogError("SequenceDelay: " + PathOf(Object()) +
                           " calls Run when previous routine is still running");
    }
    _isRunning = true;
    const Ref self = this;
    const int run = ++_run;
    CallListeners(_events.OnSequenceRun);
    if (self && _isRunning) Begin(0, run);
}

void SequenceDelay::Begin(size_t index, int run) {
    const Ref self = this;
    if (index == _delays.size()) {
        if (run == _run) _isRunning = false, _wait = nullptr;
        return CallListeners(_events.OnSequenceComplete);
    }
    CallListeners(_delays[index].OnStart);
    // Only the latest run obeys _isRunning. One overtaken by a second Run goes on to its own end
    // beside it.
    if (!self || (run == _run && !_isRunning)) return;
    const TweenPtr wait = Wait(*this, _delays[index].Delay, [this, self, index, run] {
        CallListeners(_delays[index].OnComplete);
        if (self && (run != _run || _isRunning)) Begin(index + 1, run);
    });
    // Stop kills just the wait kept here, so an overtaken run must not put its own in place of the
    // latest one's.
    if (run == _run) _wait = wait;
}

void SequenceDelay::Stop() {
    if (!std::exchange(_isRunning, false)) return;
    if (const TweenPtr wait = std::exchange(_wait, nullptr)) wait->Kill();
    CallListeners(_events.OnSequenceStop);
}

void SequenceDelay::OnDestroy() {
    if (_wait) _wait->Kill();
}

void EventsWithDelay::TriggerWithDelay(float seconds) {
    if (!IsGone()) _delay = Wait(*this, seconds, [this] { CallListeners(OnEvent); });
}

void EventsWithDelay::StopDelay() {
    if (const TweenPtr delay = std::exchange(_delay, nullptr)) delay->Kill();
}

}  // namespace vantrel
