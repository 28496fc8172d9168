#pragma once

#include <map>
#include <memory>
#include <string>
#include <typeindex>

#include "framework/controllers/controller_factory.h"
#include "framework/core/enum_names.h"
#include "framework/ui/base_view.h"

namespace vantrel {

class FSM;
class LoadingScreenController;
class Timer;

/// One state of the application: signing in, the lobby, a level. What it makes when it is entered goes when
/// it is left.
class FSMState {
public:
    virtual ~FSMState();

    /// `maxTransitionTimeMS`: a state that takes longer to come or go is reported, and waited for all the
    /// same.
    template <class TEnum>
    void Init(TEnum stateId, FSM& fsm, bool isFallback, bool isBlockingPopups, int maxTransitionTimeMS) {
        Init(static_cast<int>(stateId), std::string(EnumName(stateId)), fsm, isFallback, isBlockingPopups,
             maxTransitionTimeMS);
    }
    template <class TTransition, class TState>
    void AddTransition(TTransition transitionId, TState stateId) {
        AddTransition(static_cast<int>(transitionId), static_cast<int>(stateId));
    }
    template <class TTransition>
    void DeleteTransition(TTransition transitionId) {
        _transitionStateMap.erase(static_cast<int>(transitionId));
    }
    /// Gives the state a scene of its own, which is loaded behind a cover on the way to it.
    template <class TScene>
    void BindScene(TScene scene) {
        _boundSceneIndex = static_cast<int>(scene);
    }
    int BoundSceneIndex() const { return _boundSceneIndex; }  ///< -1 for none
    /// The state to which a transition leads. -1, with an error in the log, for one that this state does not
    /// know.
    int TryGetNextState(int transitionId) const;

    int StateId() const { return _stateId; }
    template <class TState>
    bool Is(TState stateId) const {
        return _stateId == static_cast<int>(stateId);
    }
    const std::string& StateIdName() const { return _stateIdName; }
    bool IsFallback() const { return _isFallback; }
    bool IsBlockingPopups() const { return _isBlockingPopups; }
    virtual bool TriggerPopupsAutomatically() const { return true; }
    virtual bool ClosePopupsOnEnter() const { return true; }
    /// Whether the game may start anew by itself without a loss for the player, as soon as the stage is free.
    virtual bool CanBeInterrupted() const { return true; }
    virtual void HandleBackButton();
    ControllerContainer& Container() { return _container; }

    template <class T, class... Args>
    T& CreateController(Args&&... args) {
        auto controller = _factory->Create<T>(std::forward<Args>(args)...);
        controller->SetParentState(this, _maxTransitionTimeMS);
        _container.Add(controller);
        return *controller;
    }

    // Views that outlive the state that has made them. All states see them, until somebody destroys them or
    // the way on has failed.

    using CachedViews = std::map<std::type_index, Ref<BaseView>>;
    /// Keeps a view for later states. The first one of its kind stays.
    template <class T>
    void CacheView(T& view) {
        Cached().emplace(typeid(T), view);
    }
    /// A view that an earlier state has kept. None when there is none.
    template <class T>
    T* CachedView() const {
        const auto found = Cached().find(typeid(T));
        return found == Cached().end() ? nullptr : static_cast<T*>(found->second.Get());
    }
    /// Stops keeping a view, which is then its owner's again.
    template <class T>
    void RemoveCacheView() {
        Cached().erase(typeid(T));
    }
    void DestroyCachedViews();

    // For the state machine:
    void StartState(Done onComplete);
    void ExitState();
    /// Ends all controllers at the end of the game: nobody hears of a transition that was on its way.
    void DisposeControllers();
    /// Lets all controllers of the state come or go together. It always ends in success.
    void StartTransition(TransitionType type, Done onComplete);
    void SetStateAsReady(const Result& result) { OnStateReady(result); }

protected:
    /// Builds the state, and reports when it stands.
    virtual void OnStateEnter(Done onComplete) = 0;
    virtual void OnStateReady(const Result&) {}
    virtual void OnStateExit() {}

    template <class T>
    T* GetService() const {
        return _factory->ServicesForControllers()->Resolve<T>();
    }
    template <class T>
    T* GetFeature() const {
        return _factory->FeaturesForControllers()->Resolve<T>();
    }
    ControllerFactory& Factory() const { return *_factory; }
    FSM& Fsm() const { return *_fsm; }

private:
    void Init(int stateId, std::string name, FSM& fsm, bool isFallback, bool isBlockingPopups,
              int maxTransitionTimeMS);
    void AddTransition(int transitionId, int stateId);
    CachedViews& Cached() const;
    void TryDisposeLoadingScreen();
    void ForgetTransition();

    FSM* _fsm = nullptr;
    ControllerFactory* _factory = nullptr;
    int _stateId = -1;
    std::string _stateIdName;
    std::map<int, int> _transitionStateMap;
    bool _isFallback = false, _isBlockingPopups = false;
    int _maxTransitionTimeMS = 0, _boundSceneIndex = -1;
    ControllerContainer _container;
    std::shared_ptr<LoadingScreenController> _loadingScreen;
    std::shared_ptr<Timer> _transitionTimeoutTimer;
    int _transitionNumber = 0;
    bool _isEntered = false;
};

}  // namespace vantrel
