#include "framework/controllers/base_controller.h"

#include "framework/controllers/controller_factory.h"
#include "framework/controllers/loading_screen.h"
#include "framework/core/class_name.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

ServiceResolver* BaseController::Services() const {
    return _factory ? _factory->ServicesForControllers() : nullptr;
}
FeatureResolver* BaseController::Features() const {
    return _factory ? _factory->FeaturesForControllers() : nullptr;
}

ConfigResolver* BaseController::Configs() const {
    return _factory ? _factory->ConfigsForControllers() : nullptr;
}

void BaseController::Initialize(Done operationComplete) {
    if (_isInitialized) return Debugger::LogError("Controller is already initialized", ClassName(*this));
    _isInitialized = true;  // whoever is told within the call may dispose it
    OnInitialize(std::move(operationComplete));
}

void BaseController::Dispose() {
    if (_isDisposed || !_isInitialized) return;
    _isDisposed = true;
    OnDispose();
    _container.Dispose();
    _tweenCollection.KillAllTweens();
    for (const auto& queue : _operationQueues) {
        if (const auto running = queue.lock()) running->Cancel();
    }
    StopListening();
}

void BaseController::AddController(const std::shared_ptr<BaseController>& controller) {
    if (_factory) controller->InjectDependencies(*_factory);
    controller->_parent = this;
    controller->SetParentState(_parentState, _maxTransitionTimeMS);
    _container.Add(controller);
}

void BaseController::DeleteAfterFrame(std::shared_ptr<BaseController> self) const {
    ServiceResolver* services = Services();
    MonoService* mono = services ? services->Find<MonoService>() : nullptr;
    if (mono) mono->WaitForUpdateFrames(1, [self = std::move(self)] {});
}

OperationsQueue::Ptr BaseController::CreateOperationQueue(bool enableLogs) {
    auto queue = OperationsQueue::Create(GetService<TimerService>(), enableLogs);
    std::erase_if(_operationQueues, [](const auto& known) { return known.expired(); });
    _operationQueues.push_back(queue);
    return queue;
}

std::shared_ptr<LoadingScreenController> BaseController::CreateLoadingScreen(bool dontDestroyOnLoad) {
    auto* screens = GetService<LoadingScreenService>();
    const auto screen = screens ? screens->CreateLoadingScreen(dontDestroyOnLoad) : nullptr;
    if (screen) AddController(screen);
    return screen;
}

void BaseController::ShowLoadingScreen(bool showBlockerBg, bool showLoadingImg) {
    if (!_loadingScreenController) _loadingScreenController = CreateLoadingScreen(false);
    if (_loadingScreenController) _loadingScreenController->ShowLoadingScreen(showBlockerBg, showLoadingImg);
}

void BaseController::HideLoadingScreen() {
    if (!_loadingScreenController)
        return Debugger::LogError("There is no opened loading screen by this controller", ClassName(*this));
    _loadingScreenController->HideLoadingScreen(false);  // it serves again the next time
}

void BaseController::StartAutoTransition(bool& isAllowed, void (BaseController::*own)(Done),
                                         void (BaseController::*ofChild)(Done), const char* name,
                                         Done onComplete) {
    if (!isAllowed) return Report(onComplete, Result());
    isAllowed = AllowInAndOutManyTimes();
    const auto queue = CreateOperationQueue();
    if (AutoViewTransition) queue->And("view", [this, own](Done done) { (this->*own)(std::move(done)); });
    for (const auto& child : _container.Children()) {
        queue->And("child", [child, ofChild](Done done) { (child.get()->*ofChild)(std::move(done)); });
    }
    queue->Finally(std::move(onComplete));
    queue->Run(name);
}

void BaseController::StartAutoInTransition(Done onComplete) {
    StartAutoTransition(AutoViewTransitionIn, &BaseController::StartAutoIn,
                        &BaseController::StartAutoInTransition, "Start view controller in transition",
                        std::move(onComplete));
}

void BaseController::StartAutoOutTransition(Done onComplete) {
    StartAutoTransition(AutoViewTransitionOut, &BaseController::StartAutoOut,
                        &BaseController::StartAutoOutTransition, "Start view controller out transition",
                        std::move(onComplete));
}

}  // namespace vantrel
