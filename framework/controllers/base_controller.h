#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/base/listener.h"
#include "engine/base/ref.h"
#include "framework/controllers/controller_container.h"
#include "framework/core/command.h"
#include "framework/core/config_resolver.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "framework/flow/operations_queue.h"
#include "framework/ui/tweens_collection.h"

namespace vantrel {

class ControllerFactory;
class FSMState;
class LoadingScreenController;

/// The behaviour behind a screen, a popup, or a piece of one.
///
/// Controllers form a tree: whatever a controller has made goes when it goes, its tweens, queues and
/// subscriptions too. A controller that is disposed lives until the frame is over, since it may be its own
/// button that closed it.
class BaseController : public Tracked, public Listener {
public:
    ~BaseController() override = default;

    /// Builds the controller. The report may come within the call or any time later.
    void Initialize(Done operationComplete = {});
    /// Ends the controller. One that was never initialised has nothing to give up.
    void Dispose();
    bool IsInitialized() const { return _isInitialized; }
    bool IsDisposed() const { return _isDisposed; }

    BaseController* Parent() const { return _parent; }
    FSMState* ParentState() const { return _parentState; }
    /// How long the state's controllers may take to come or go.
    int MaxTransitionTimeMS() const { return _maxTransitionTimeMS; }
    ControllerContainer& Container() { return _container; }

    /// Makes a child, which is not yet initialised.
    template <class T, class... Args>
    T& Create(Args&&... args) {
        auto controller = std::make_shared<T>(std::forward<Args>(args)...);
        AddController(controller);
        return *controller;
    }
    /// Makes a child for a view that is there already; the view ends with it.
    template <class T, class TView>
    T& CreateOver(TView& view) {
        T& controller = Create<T>();
        controller.Initialize(view, true);
        return controller;
    }
    void AddController(const std::shared_ptr<BaseController>& controller);

    /// Lets the whole tree come or go together. Each controller does either once, unless it says otherwise.
    void StartAutoInTransition(Done onComplete);
    void StartAutoOutTransition(Done onComplete);

    // For those who own a controller:
    void InjectDependencies(ControllerFactory& factory) { _factory = &factory; }
    void SetParentState(FSMState* state, int maxTransitionTimeMS) {
        _parentState = state;
        _maxTransitionTimeMS = maxTransitionTimeMS;
    }
    /// Keeps a disposed controller while its own functions may still be running.
    void DeleteAfterFrame(std::shared_ptr<BaseController> self) const;

protected:
    BaseController() = default;

    virtual void OnInitialize(Done operationComplete) { Report(operationComplete, Result()); }
    virtual void OnDispose() {}
    virtual void StartAutoIn(Done onComplete) { Report(onComplete, Result()); }
    virtual void StartAutoOut(Done onComplete) { Report(onComplete, Result()); }
    virtual bool AllowInAndOutManyTimes() const { return false; }

    template <class T>
    T* GetService() const {
        ServiceResolver* services = Services();
        return services ? services->Resolve<T>() : nullptr;
    }
    template <class T>
    T* GetFeature() const {
        FeatureResolver* features = Features();
        return features ? features->Resolve<T>() : nullptr;
    }
    template <class T>
    const T* GetConfig() const {
        ConfigResolver* configs = Configs();
        return configs ? configs->GetConfig<T>() : nullptr;
    }
    template <class T>
    std::shared_ptr<T> GetCommand() const {
        return GetService<CommandFactory>()->template CreateCommand<T>();
    }
    ControllerFactory* Factory() const { return _factory; }

    /// Wraps a callback that is to come to nothing once the controller is disposed.
    template <class F>
    auto WhileAlive(F callback) {
        return [self = Ref<BaseController>(this), callback = std::move(callback)](auto&&... args) {
            if (self && !self->IsDisposed()) callback(std::forward<decltype(args)>(args)...);
        };
    }

    /// Makes a queue that is cancelled with the controller.
    OperationsQueue::Ptr CreateOperationQueue(bool enableLogs = false);

    /// Covers the screen while the player has to wait; short waits show nothing. It ends with the controller.
    void ShowLoadingScreen(bool showBlockerBg = true, bool showLoadingImg = true);
    void HideLoadingScreen();
    /// Makes another loading screen, as a child. None when nobody can make it.
    std::shared_ptr<LoadingScreenController> CreateLoadingScreen(bool dontDestroyOnLoad);

    bool AutoViewTransitionIn = true, AutoViewTransitionOut = true, AutoViewTransition = true;
    TweensCollection _tweenCollection;
    bool _isInitialized = false;

private:
    ServiceResolver* Services() const;
    FeatureResolver* Features() const;
    ConfigResolver* Configs() const;
    void StartAutoTransition(bool& isAllowed, void (BaseController::*own)(Done),
                             void (BaseController::*ofChild)(Done), const char* name, Done onComplete);

    ControllerFactory* _factory = nullptr;
    BaseController* _parent = nullptr;
    FSMState* _parentState = nullptr;
    int _maxTransitionTimeMS = 0;
    ControllerContainer _container;
    std::vector<std::weak_ptr<OperationsQueue>> _operationQueues;
    std::shared_ptr<LoadingScreenController> _loadingScreenController;
    bool _isDisposed = false;
};

}  // namespace vantrel
