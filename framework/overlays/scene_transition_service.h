#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class BaseView;

struct SceneServiceConfig : BaseCommonServiceConfig {
    std::string DefaultTransition = "ReloadScreen";  ///< the view file of the cover
    int TransitionTimeoutMS = 5000;                  ///< for those who wait for it
    std::vector<std::string> Scenes;                 ///< view files; a scene's number is its place here
};
BOOST_DESCRIBE_STRUCT(SceneServiceConfig, (BaseCommonServiceConfig),
                      (DefaultTransition, TransitionTimeoutMS, Scenes))

enum class TransitionState {
    Idle = 0,
    TransitionStarted = 1,
    LoadingStarted = 2,
    LoadingCompleted = 3,
    TransitionCompleted = 4
};
BOOST_DESCRIBE_ENUM(TransitionState, Idle, TransitionStarted, LoadingStarted, LoadingCompleted,
                    TransitionCompleted)

/// Puts another scene in the place of the one that stands, behind a cover: any view that comes and goes by
/// its transitions. One at a time.
class SceneTransitionService : public ConfiguredService<SceneServiceConfig> {
public:
    using OnStateChange = std::function<void(const ResultOf<TransitionState>&)>;

    struct Options {
        BaseView* transition = nullptr;       ///< a cover made from the configured file when there is none
        bool startTransition = true;          ///< or the cover is there already
        bool autoStartExitTransition = true;  ///< or it stays until `StartExitTransition`
        bool autoKillLoading = true;          ///< the cover ends with the load; one of our own always does
    };

    /// Raised with the scene's number, in this order.
    Event<int> OnSceneTransitionStarted, OnSceneLoadingStarted, OnSceneLoadingCompleted,
        OnSceneTransitionCompleted;

    int TransitionTimeoutMS() const { return Config().TransitionTimeoutMS; }
    TransitionState State() const { return _transitionState; }

    void LoadScene(int sceneIndex, OnStateChange onStateChange, Options options);
    void StartExitTransition();
    /// Loads another scene instead, under the same cover, which stays again. One that leaves comes back.
    void RevertTransition(int sceneIndex, OnStateChange onStateChange);

    void Dispose() override;

private:
    void Tell(TransitionState state, Event<int>& event, const Result& result = {});
    void Load();
    void Exit();
    void Complete(const Result& result);
    /// Whether the caller may decide now what becomes of the cover; an error in the log if not.
    bool IsWaitingForExit(const std::string& what) const;

    TransitionState _transitionState = TransitionState::Idle;
    int _loadedSceneIndex = 0;
    bool _isLeaving = false;  ///< the cover
    Options _options;
    OnStateChange _onStateChange;
    Ref<BaseView> _currentTransition;
};

}  // namespace vantrel
