#pragma once

#include <map>
#include <memory>
#include <vector>

#include "framework/analytics/analytics_events.h"
#include "framework/core/base_service.h"
#include "framework/platform/back_handle_service.h"
#include "framework/states/fsm_state.h"

namespace vantrel {

class SceneTransitionService;
class UiBlockerController;

/// The application's states, of which one is current, and the ways between them.
///
/// On the way nothing can be touched and no popup comes up. When the next state fails, an earlier one takes
/// its place; when there is none, the player is told and the game starts anew.
class FSM : public BaseService, public IBackHandleFeatureListener {
public:
    FSM();
    ~FSM() override;

    /// Raised with the new state once it stands.
    Event<FSMState&> OnStateChange;

    FSMState* CurrentState() const { return _current; }
    template <class TState>
    bool IsIn(TState stateId) const {
        return _current && _current->Is(stateId);
    }
    /// How many states have been entered.
    int StateNumber() const { return _stateNumber; }

    void AddState(std::unique_ptr<FSMState> state);
    /// Deletes a state, which can't be the current one, nor one to which a failure may lead back.
    template <class TState>
    void DeleteState(TState stateId) {
        _states.erase(static_cast<int>(stateId));
    }
    template <class TState>
    void SetInitialState(TState stateId) {
        SetInitialState(static_cast<int>(stateId));
    }
    /// Leads to another state. Refused while the current one is being left. Who must know when the next state
    /// stands listens to `OnStateChange`.
    template <class TTransition>
    void PerformTransition(TTransition transitionId) {
        PerformTransition(static_cast<int>(transitionId));
    }
    bool IsTransitionActive() const { return _activeTransition >= 0; }
    /// The states of the last transition, -1 before the first.
    int From() const { return _from; }
    int To() const { return _to; }

    BackHandleResult OnBackButtonPressed() override;
    void DisposeStates();
    void Dispose() override;

    ControllerFactory* Factory() const { return GetService<ControllerFactory>(); }

    FSMState::CachedViews ViewsOfAllStates;

    /// What to do when no state can be entered; the client restarts.
    std::function<void(const std::string& reason)> Restart;

protected:
    void Initialize() override;

private:
    void SetInitialState(int stateId);
    void PerformTransition(int transitionId);
    void StartTransitionTo(FSMState& next, bool isFallback);
    void Leave(FSMState& next, bool isFallback);
    void ChangeScene(SceneTransitionService& scenes, FSMState& next, bool isFallback);
    /// The service that loads the state's scene. None for a state that stands in any scene.
    SceneTransitionService* ScenesFor(const FSMState& state) const;
    void OpenCover();
    void Started(FSMState& next, bool isFallback, const Result& result);
    void Arrived(bool isFallback, const Result& result);
    void MoveToFallbackState();
    void EmitTransition(EventCategory category);
    void TellPopups(bool stands);
    void WaitFrames(int frames, std::function<void()> callback);

    std::map<int, std::unique_ptr<FSMState>> _states;
    std::vector<FSMState*> _performedStates;  ///< those entered by a completed transition, the latest last
    FSMState *_current = nullptr, *_previousState = nullptr;
    std::shared_ptr<UiBlockerController> _uiBlocker;
    int _activeTransition = -1;
    bool _isArriving = false;      ///< the next state is current, but not everybody has heard of it
    int _requestedMeanwhile = -1;  ///< a transition asked for in that time
    int _from = -1, _to = -1, _stateNumber = 0;
};

/// The one state machine of the running game.
class ClientFSM : public FSM {};

}  // namespace vantrel
