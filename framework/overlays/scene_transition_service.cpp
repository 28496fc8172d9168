/*
 * Takes one scene change through its states: the cover comes in, `Load` replaces the scene, `Exit`
 * sends the cover out, and `Complete` returns to `Idle`. The steps follow each other through the
 * cover's callbacks and a one-frame wait, while `Tell` reports progress to the caller and then to
 * the event's listeners. Without automatic exit the chain rests at `LoadingCompleted` until
 * `StartExitTransition` or `RevertTransition`.
 */
#include "framework/overlays/scene_transition_service.h"

#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/ui/base_view.h"

namespace vantrel {

void SceneTransitionService::LoadScene(int sceneIndex, OnStateChange onStateChange, Options options) {
    // A refusal reports the state of the change under way and leaves that change's callback and
    // options alone.
    if (_transitionState != TransitionState::Idle) {
        if (onStateChange)
            onStateChange({Result::Failure("Another scene is already loading"), _transitionState});
        return;
    }
    _transitionState = TransitionState::TransitionStarted;
    _loadedSceneIndex = sceneIndex;
    _onStateChange = std::move(onStateChange);
    _options = options;
    _isLeaving = false;
    _currentTransition = options.transition;
    if (!_currentTransition) {
        // The caller has no pointer to a cover made here, so `Complete` has to destroy it whatever
        // the options said.
        _options.autoKillLoading = true;
        _currentTransition =
            GetService<ControllerFactory>()->CreateView<BaseView>(Config().DefaultTransition);
    }
    if (_currentTransition) _currentTransition->Object().KeepAcrossScenes();
    if (!_options.startTransition) return Load();
    Tell(TransitionState::TransitionStarted, OnSceneTransitionStarted);
    _currentTransition ? _currentTransition->In([this] { Load(); }) : Load();
}

void SceneTransitionService::Tell(TransitionState state, Event<int>& event, const Result& result) {
    _transitionState = state;
    // Whoever hears of it may ask for the next step at once, and with it for another scene.
    const int scene = _loadedSceneIndex;
    const OnStateChange tell = _onStateChange;
    if (tell) tell({result, state});
    event.Raise(scene);
}

void SceneTransitionService::Load() {
    if (IsDisposed()) return;
    Tell(TransitionState::LoadingStarted, OnSceneLoadingStarted);
    // Without this wait, a revert from a `LoadingCompleted` callback would clear and build a scene
    // inside that callback.
    GetService<MonoService>()->WaitForUpdateFrames(1, [this] {
        if (IsDisposed()) return;
        auto* factory = GetService<ControllerFactory>();
        const auto& scenes = Config().Scenes;
        // A negative number becomes a huge one, so -1 fails the same range check as 7 in a list of
        // two.
        const auto index = static_cast<size_t>(_loadedSceneIndex);
        // The old scene goes even if the new one can't be made. The cover survives because of
        // `KeepAcrossScenes`.
        factory->GetScene().Clear();
        const bool isLoaded = index < scenes.size() && factory->CreateView<BaseView>(scenes[index]);
        const Result result = isLoaded ? Result() : Result::Failure("Loading scene failed!");
        Tell(TransitionState::LoadingCompleted, OnSceneLoadingCompleted, result);
        if (_options.autoStartExitTransition) return isLoaded ? Exit() : Complete(result);
        Debugger::Log(std::string("Next scene was loaded successfully: ") + (isLoaded ? "True" : "False") +
                      " - waiting for manual call to start exit transition!");
    });
}

void SceneTransitionService::Exit() {
    _isLeaving = true;
    _currentTransition ? _currentTransition->Out([this] { Complete({}); }) : Complete({});
}

void SceneTransitionService::Complete(const Result& result) {
    if (IsDisposed()) return;
    if (_options.autoKillLoading && _currentTransition) _currentTransition->DestroyView();
    Tell(TransitionState::TransitionCompleted, OnSceneTransitionCompleted, result);
    _onStateChange = {};
    // `Idle` comes after everyone has been told, so a `LoadScene` called by a listener of the
    // completion is still refused.
    _transitionState = TransitionState::Idle;
}

bool SceneTransitionService::IsWaitingForExit(const std::string& what) const {
    if (_options.autoStartExitTransition)
        Debugger::LogError(what + " can not be called when auto start exit transition is enabled");
    else if (_transitionState != TransitionState::LoadingCompleted)
        Debugger::LogError(what + " can called only on LoadingCompleted state but current state is " +
                           std::string(EnumName(_transitionState)));
    else
        return true;
    return false;
}

void SceneTransitionService::StartExitTransition() {
    if (IsWaitingForExit("Start exit transition")) Exit();
}

void SceneTransitionService::RevertTransition(int sceneIndex, OnStateChange onStateChange) {
    if (!IsWaitingForExit("Revert transition")) return;
    // `LoadScene` would refuse any other state.
    _transitionState = TransitionState::Idle;
    // A leaving cover has to come in again, while a standing one skips that step.
    // `autoKillLoading` keeps its default of true, so `Complete` destroys the reused cover.
    LoadScene(sceneIndex, std::move(onStateChange),
              {.transition = _currentTransition.Get(),
               .startTransition = _isLeaving,
               .autoStartExitTransition = false});
}

void SceneTransitionService::Dispose() {
    // Goes first, so that steps still waiting for a frame or a fade stop at the `IsDisposed`
    // checks in `Load` and `Complete`.
    BaseService::Dispose();
    _onStateChange = {};
    if (_currentTransition) _currentTransition->DestroyView();
}

}  // namespace vantrel
