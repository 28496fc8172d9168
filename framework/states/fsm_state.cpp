/*
 * Carries one state through its life: `StartState` builds it, `StartTransition` lets its
 * controllers come or go, and `ExitState` takes it apart. Outcomes travel back through the `Done`
 * callbacks that the caller hands in. Late answers are sorted out by a shared transition number:
 * `StartTransition` and `ForgetTransition` raise it, and a callback that holds an older one does
 * nothing.
 */
#include "framework/states/fsm_state.h"

#include "engine/base/clock.h"
#include "framework/controllers/loading_screen.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/time_utils.h"
#include "framework/flow/timer_service.h"
#include "framework/states/fsm.h"

namespace vantrel {

FSMState::~FSMState() = default;

// The factory is looked up once, here, and `CreateController` and `GetService` go through it. The
// machine must therefore be able to reach its services before a state is initialised.
void FSMState::Init(int stateId, std::string name, FSM& fsm, bool isFallback, bool isBlockingPopups,
                    int maxTransitionTimeMS) {
    _stateId = stateId;
    _stateIdName = std::move(name);
    _fsm = &fsm;
    _factory = fsm.Factory();
    _isFallback = isFallback;
    _isBlockingPopups = isBlockingPopups;
    _maxTransitionTimeMS = maxTransitionTimeMS;
}

// The first entry stays. A second one for the same transition changes nothing and is only logged.
void FSMState::AddTransition(int transitionId, int stateId) {
    if (!_transitionStateMap.emplace(transitionId, stateId).second)
        Debugger::LogError(_stateIdName + " has two transitions " + std::to_string(transitionId));
}

void FSMState::HandleBackButton() { Debugger::Log("State does not support back button"); }

int FSMState::TryGetNextState(int transitionId) const {
    const auto found = _transitionStateMap.find(transitionId);
    if (found != _transitionStateMap.end()) return found->second;
    Debugger::LogError("[Service][FSM][State] failed to find next state by transition",
                       "transition " + std::to_string(transitionId) + ", state " + _stateIdName);
    return -1;
}

FSMState::CachedViews& FSMState::Cached() const { return _fsm->ViewsOfAllStates; }

void FSMState::DestroyCachedViews() {
    // The map is emptied before the first view goes, so whatever runs during the destruction finds
    // no entry for a view that is on its way out.
    for (const auto& [type, view] : std::exchange(Cached(), {})) {
        if (view) view->DestroyView();
    }
}

void FSMState::StartState(Done onComplete) {
    // Set before anything is built, so that a state which fails halfway is still taken apart by
    // `ExitState`.
    _isEntered = true;
    // A state that fails to say anything must not hold up the game for ever.
    auto hasReported = std::make_shared<bool>(false);
    // All copies of this callback share the flag and the first report wins. A state that reports
    // and then throws does not answer twice.
    const auto report = [hasReported, onComplete, name = _stateIdName,
                         time = Stopwatch()](const Result& result) {
        if (std::exchange(*hasReported, true)) return;
        Debugger::Log("State initialized: " + name +
                      " Time MS: " + std::to_string(time.ElapsedMilliseconds()));
        Report(onComplete, result);
    };
    if (!Guard("start of the state " + _stateIdName, [&] { OnStateEnter(report); })) {
        report(Result::Failure("the state " + _stateIdName + " could not be built"));
    }
}

void FSMState::ExitState() {
    if (!std::exchange(_isEntered, false)) return;  // a way back leads once more out of a state that was left
    ForgetTransition();
    // The controllers still exist while `OnStateExit` runs. An exception in it is caught, so they
    // are disposed of even then.
    Guard("end of the state " + _stateIdName, [this] { OnStateExit(); });
    _container.Dispose();
}

// Unlike `ExitState`, this does not call `OnStateExit`.
void FSMState::DisposeControllers() {
    ForgetTransition();
    _container.Dispose();
}

void FSMState::ForgetTransition() {
    TryDisposeLoadingScreen();
    TimerService::StopTimer(std::exchange(_transitionTimeoutTimer, nullptr));
    // Both the timeout and the end of the queue compare their number with this one, so whoever
    // waited for the abandoned transition gets no answer.
    ++_transitionNumber;
}

void FSMState::StartTransition(TransitionType type, Done onComplete) {
    auto* timers = GetService<TimerService>();
    if (!_loadingScreen) {
        if (auto* screens = GetService<LoadingScreenService>())
            _loadingScreen = screens->CreateLoadingScreen();
    }
    if (_loadingScreen) _loadingScreen->ShowLoadingScreen(false, false);
    const int number = ++_transitionNumber;
    const std::string what = _stateIdName + (type == TransitionType::In ? " type: In" : " type: Out");
    if (timers) {
        const Clock& clock = GetService<MonoService>()->GetClock();
        const auto timedOut = [this, number, what, &clock, start = clock.Time(), watch = Stopwatch()] {
            if (number != _transitionNumber) return;
            // The loading screen goes, but the number stays as it is, so the queue can still
            // finish later and report to `onComplete`.
            TryDisposeLoadingScreen();
            Debugger::LogError("State out transition timed out for state:",
                               what + " watchTime: " + std::to_string(watch.ElapsedMilliseconds()) +
                                   " timeOutDuration " + std::to_string(clock.Time() - start));
        };
        _transitionTimeoutTimer = timers->StartTimerMs(_maxTransitionTimeMS, timedOut);
    }
    const auto queue = OperationsQueue::Create(timers);
    for (const auto& controller : _container.Children()) {
        queue->And("controller", [controller, type](Done done) {
            type == TransitionType::In ? controller->StartAutoInTransition(std::move(done))
                                       : controller->StartAutoOutTransition(std::move(done));
        });
    }
    // What the controllers report is dropped: one that fails to move does not keep the state from
    // going on.
    queue->Finally([this, number, what, onComplete](const Result&) {
        if (number != _transitionNumber) return;
        Debugger::Log("State out transition completed for state: " + what);
        TryDisposeLoadingScreen();
        TimerService::StopTimer(std::exchange(_transitionTimeoutTimer, nullptr));
        Report(onComplete, Result());
    });
    queue->Run("Start state transition: " + what);
}

void FSMState::TryDisposeLoadingScreen() {
    // The member is cleared before the call, so after a timeout the end of the queue finds nothing
    // left to hide.
    if (_loadingScreen) std::exchange(_loadingScreen, nullptr)->HideLoadingScreen(true);
}

}  // namespace vantrel
