#include "framework/states/fsm.h"

#include "framework/core/client_config.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/overlays/scene_transition_service.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/overlays/toaster_service.h"
#include "framework/overlays/ui_blocker.h"
#include "framework/popups/popup_service.h"

namespace vantrel {

namespace {

/// Frames between two steps of a transition, so that the costly first frames of each lie apart.
int DelayFrames(const ClientConfig& config) {
    return config.SkipStateOutTransition ? 0 : config.StateDelayFrames;
}

}  // namespace

FSM::FSM() = default;
FSM::~FSM() = default;

void FSM::Initialize() {
    if (auto* back = Services()->Find<BackHandleService>()) back->Register(*this, BackHandlePriority::FSM);
}

void FSM::AddState(std::unique_ptr<FSMState> state) {
    const int id = state->StateId();
    if (!_states.emplace(id, std::move(state)).second)
        Debugger::LogError("there are two states " + std::to_string(id));
}

void FSM::SetInitialState(int stateId) {
    const auto found = _states.find(stateId);
    if (found == _states.end())
        return Debugger::LogError("there is no initial state " + std::to_string(stateId));
    if (!_uiBlocker) {
        _uiBlocker =
            UiBlockerController::CreateUiBlocker(*Factory(), SortingLayer::System, -1, true, "FSM Blocker");
        if (_uiBlocker) {
            _uiBlocker->GetBaseView()->Object().KeepAcrossScenes();
            _uiBlocker->EnableBlocker(false);
        }
    }
    _current = found->second.get();
    ++_stateNumber;
    TellPopups(true);
    OnStateChange.Raise(*_current);
    _current->StartState([](const Result& result) {
        if (result.Failed()) Debugger::LogError("Initial state initialization has failed", result.ToString());
    });
}

void FSM::PerformTransition(int transitionId) {
    if (!_current) return;
    if (_isArriving) {
        _requestedMeanwhile = transitionId;
        return;
    }
    if (IsTransitionActive()) {
        return Debugger::LogError(
            "[FSM] Transition T1 is already active while trying to perform T2, Current state is S",
            "T1 : " + std::to_string(_activeTransition) + ", T2: " + std::to_string(transitionId) +
                ", S: " + std::to_string(_current->StateId()));
    }
    const int nextId = _current->TryGetNextState(transitionId);
    if (nextId < 0) return;
    _activeTransition = transitionId;
    if (_uiBlocker) _uiBlocker->EnableBlocker(true);
    auto* popups = GetService<PopupService>();
    if (popups) popups->ChangeBlockState(true);
    _from = _current->StateId();
    _to = nextId;
    const auto found = _states.find(nextId);
    if (found == _states.end()) {
        EmitTransition(EventCategory::failed);
        Debugger::LogError("Perform transition failed: there is no state " + std::to_string(nextId));
        return MoveToFallbackState();
    }
    FSMState& next = *found->second;
    const auto start = [this, &next](const Result&) {
        EmitTransition(EventCategory::intent);
        StartTransitionTo(next, false);
    };
    if (!popups || !next.ClosePopupsOnEnter()) return start({});
    popups->CloseAllPopups(PopupCloseCommand::CloseIfActive, start);
}

void FSM::StartTransitionTo(FSMState& next, bool isFallback) {
    Debugger::Log("Perform transition from: " + _current->StateIdName() + " to: " + next.StateIdName());
    _previousState = _current;
    const ClientConfig& config = Configs()->ClientConfig();
    if (config.SkipStateOutTransition) return Leave(next, isFallback);
    const int delay = DelayFrames(config);
    std::shared_ptr<Timer> timeout;
    if (const auto* scenes = ScenesFor(next)) {
        timeout = GetService<TimerService>()->StartTimerMs(
            scenes->TransitionTimeoutMS(), [] { Debugger::LogError("Scene transition timed out!"); });
    }
    WaitFrames(delay, [this, delay, timeout, &next, isFallback] {
        _current->StartTransition(
            TransitionType::Out, [this, delay, timeout, &next, isFallback](const Result&) {
                TimerService::StopTimer(timeout);
                WaitFrames(delay, [this, &next, isFallback] { Leave(next, isFallback); });
            });
    });
}

SceneTransitionService* FSM::ScenesFor(const FSMState& state) const {
    auto* scenes = state.BoundSceneIndex() >= 0 ? GetService<SceneTransitionService>() : nullptr;
    return scenes && scenes->IsInitialized() ? scenes : nullptr;
}

/// The last state goes and the next one begins under the cover, which opens once the next one stands.
void FSM::ChangeScene(SceneTransitionService& scenes, FSMState& next, bool isFallback) {
    const auto end = [this, &next, isFallback,
                      hasEnded = std::make_shared<bool>(false)](const Result& result) {
        if (!std::exchange(*hasEnded, true)) Started(next, isFallback, result);
    };
    const auto stateChanged = [this, &scenes, &next, end](const ResultOf<TransitionState>& state) {
        if (state.Success() && state.Data == TransitionState::LoadingStarted) return _current->ExitState();
        // Whatever follows may ask for another scene, so the service has to come to its end first.
        WaitFrames(1, [&scenes, &next, end, state] {
            if (state.Failed()) {
                Result result = state;
                result.AddMessage("State transition failed during scene transition");
                end(result);
            } else if (state.Data == TransitionState::TransitionCompleted) {
                end(state);
            } else if (state.Data == TransitionState::LoadingCompleted) {
                next.StartState([&scenes, end](const Result& result) {
                    result.Success() ? scenes.StartExitTransition() : end(result);
                });
            }
        });
    };
    // After a failure the cover may still be there.
    if (scenes.State() == TransitionState::LoadingCompleted)
        scenes.RevertTransition(next.BoundSceneIndex(), stateChanged);
    else
        scenes.LoadScene(next.BoundSceneIndex(), stateChanged, {.autoStartExitTransition = false});
}

/// Opens the cover, which a failure leaves closed.
void FSM::OpenCover() {
    auto* scenes = Services()->Find<SceneTransitionService>();
    if (scenes && scenes->State() == TransitionState::LoadingCompleted) scenes->StartExitTransition();
}

void FSM::WaitFrames(int frames, std::function<void()> callback) {
    auto* mono = frames > 0 ? GetService<MonoService>() : nullptr;
    mono ? mono->WaitForUpdateFrames(frames, std::move(callback)) : callback();
}

void FSM::Leave(FSMState& next, bool isFallback) {
    if (auto* scenes = ScenesFor(next)) return ChangeScene(*scenes, next, isFallback);
    _current->ExitState();
    const int delay = DelayFrames(Configs()->ClientConfig());
    WaitFrames(delay, [this, delay, &next, isFallback] {
        next.StartState([this, delay, &next, isFallback](const Result& result) {
            WaitFrames(delay, [this, &next, isFallback, result] { Started(next, isFallback, result); });
        });
    });
}

void FSM::Started(FSMState& next, bool isFallback, const Result& result) {
    if (!Services()) return;  // the game has ended meanwhile
    if (result.Failed()) {
        Debugger::LogError("[FSM] Perform transition failed",
                           "StateIdName: " + next.StateIdName() + " result: " + result.ToString());
        EmitTransition(EventCategory::failed);
        next.ExitState();  // what it had already built
        return MoveToFallbackState();
    }
    _current = &next;
    _isArriving = true;
    ++_stateNumber;
    _performedStates.push_back(&next);
    TellPopups(false);
    next.StartTransition(TransitionType::In,
                         [this, isFallback](const Result& inResult) { Arrived(isFallback, inResult); });
}

void FSM::Arrived(bool isFallback, const Result& result) {
    if (!Services()) return;
    OpenCover();
    TellPopups(true);
    OnStateChange.Raise(*_current);
    // Whatever fails from now on must not leave the player behind the blocker.
    Guard("arrival in the state " + _current->StateIdName(), [&] { _current->SetStateAsReady(result); });
    _activeTransition = -1;
    _isArriving = false;
    EmitTransition(EventCategory::completed);
    if (_uiBlocker) _uiBlocker->EnableBlocker(false);
    if (isFallback) {
        _current->DestroyCachedViews();  // whoever was to show them has failed
        const auto closed = [name = _current->StateIdName()](const Result& answer) {
            Debugger::LogError("Try transition to fallback state: " + name +
                               " finished successfully with error code: " +
                               std::to_string(answer.ErrorCode()) + " result: " + answer.ToString());
        };
        if (auto* alerts = GetService<SystemAlertsService>()) alerts->ShowGenericAlert(closed);
    }
    // Only now, so that everybody hears of the two states in their order.
    if (const int transition = std::exchange(_requestedMeanwhile, -1); transition >= 0)
        PerformTransition(transition);
}

void FSM::MoveToFallbackState() {
    FSMState* candidate = nullptr;
    while (!_performedStates.empty()) {
        candidate = _performedStates.back();
        _performedStates.pop_back();
        if (candidate->StateId() != _previousState->StateId() && candidate->IsFallback()) break;
    }
    if (candidate) {
        Debugger::LogError("Try transition to fallback state: " + candidate->StateIdName() + " from: " +
                           _current->StateIdName() + " previous: " + _previousState->StateIdName());
        return StartTransitionTo(*candidate, true);
    }
    _activeTransition = -1;
    OpenCover();
    const std::string reason = "Couldn't find a fallback state - restarting app";
    Debugger::LogError(reason, "StateIdName " + _current->StateIdName());
    const auto restart = [this, reason](const Result&) {
        if (Restart) Restart(reason);
    };
    auto* alerts = GetService<SystemAlertsService>();
    alerts ? alerts->ShowAlertMessage({}, restart) : restart({});
}

void FSM::TellPopups(bool stands) {
    if (auto* toasters = Services()->Find<ToasterService>(); toasters && stands)
        toasters->OnStateChange(_current->StateId(), _current->IsBlockingPopups());
    auto* popups = Services()->Find<PopupService>();
    if (!popups) return;
    popups->SetCurrentState(
        {_current->StateId(), _current->IsBlockingPopups(), _current->TriggerPopupsAutomatically()});
    if (stands) popups->OnStateChange();
}

void FSM::EmitTransition(EventCategory category) {
    auto* analytics = Services()->Find<IAnalyticsService>();
    if (!analytics) return;
    analytics->Emit(EventName::state_transition, category,
                    {{"from", Value(int64_t{_from})}, {"to", Value(int64_t{_to})}});
}

BackHandleResult FSM::OnBackButtonPressed() {
    if (!_current) return BackHandleResult::Skipped;
    // On the way and behind a popup the key counts as little as a touch: what it asks for would come later.
    const auto* popups = Services()->Find<PopupService>();
    const bool isCovered = popups && popups->IsOnStage();
    if (!IsTransitionActive() && !isCovered) _current->HandleBackButton();
    return BackHandleResult::Handled;
}

void FSM::DisposeStates() {
    for (const auto& [id, state] : _states) state->DisposeControllers();
}

void FSM::Dispose() {
    if (auto* back = Services() ? Services()->Find<BackHandleService>() : nullptr) back->Unregister(*this);
    OnStateChange.Clear();
    if (_uiBlocker) std::exchange(_uiBlocker, nullptr)->Dispose();
    _performedStates.clear();
    _current = nullptr;
    _states.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
