#include "framework/controllers/base_view_controller.h"

#include <map>

#include "engine/base/log.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_class.h"
#include "framework/core/class_name.h"
#include "framework/core/debugger.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

struct ViewControllerServiceConfig : BaseCommonServiceConfig {
    bool DebugTransitionTimeout = false;  ///< says which controller holds up a change of state
};
BOOST_DESCRIBE_STRUCT(ViewControllerServiceConfig, (BaseCommonServiceConfig), (DebugTransitionTimeout))

namespace {

std::map<std::type_index, const std::type_info*>& ControllerClasses() {
    static std::map<std::type_index, const std::type_info*> classes;
    return classes;
}

}  // namespace

std::string ControllerClassOf(std::type_index view) {
    const auto found = ControllerClasses().find(view);
    return found == ControllerClasses().end() ? std::string() : ClassName(*found->second);
}

void ViewControllerCore::OnInitialize(Done operationComplete) {
    if (DefaultAssetName.empty() && ConfigAssetName.empty()) {
        return Report(operationComplete, Result::Failure("[Controller][ViewBase] asset names are undefined " +
                                                         (Parent() ? ClassName(*Parent()) : std::string())));
    }
    auto* assets = GetService<AssetBundlesService>();
    if (!assets)
        return Report(operationComplete,
                      Result::Failure("views can't be loaded without the bundles' service"));
    const std::string& first = AssetName();
    assets->LoadView(first, DefaultAssetName, nullptr,
                     [self = Ref(this), operationComplete](const ResultOf<SceneObject*>& result) {
                         if (self && !self->IsDisposed())
                             return self->OnAssetLoadComplete(result, operationComplete);
                         if (result.Data) result.Data->Destroy();
                         Report(operationComplete, Result());
                     });
}

void ViewControllerCore::OnAssetLoadComplete(const ResultOf<SceneObject*>& result,
                                             const Done& operationComplete) {
    if (result.Failed()) return Report(operationComplete, result);
    const auto views = result.Data->GetAll<BaseView>();
    for (BaseView* view : views) {
        if (!IsMyView(*view)) continue;
        Adopt(*view, true);
        return Report(operationComplete, Result());
    }
    result.Data->Destroy();
    Report(operationComplete,
           Result::Failure("On asset load complete was called but view is null for controller: " +
                           ClassName(*this)));
}

void ViewControllerCore::Adopt(BaseView& view, bool destroyView) {
    _isInitialized = true;
    _view = view;
    _destroyView = destroyView;
    ControllerClasses()[typeid(view)] = &typeid(*this);
    for (const auto& action : std::exchange(_actionsForView, {})) action();
    for (const auto& child : view.Object().Children()) CreateSubControllers(*child);
    OnViewLoaded();
    if (!IsDisposed()) InitializeAutoInTransition();
}

/// Gives the views below the object their controllers. A view inside another one gets its own from that
/// view's controller.
void ViewControllerCore::CreateSubControllers(SceneObject& below) {
    for (BaseView* view : below.GetAll<BaseView>()) {
        if (view->CreateController(*this)) return;
    }
    for (const auto& child : below.Children()) CreateSubControllers(*child);
}

void ViewControllerCore::InitializeAutoInTransition() {
    // Inside an application state, the state animates all its views in at once.
    if (AutoViewTransition && !ParentState()) StartAutoInTransition({});
}

void ViewControllerCore::In(std::function<void()> onComplete) {
    const auto ended = [self = Ref(this), onComplete] {
        if (self && !self->IsDisposed()) self->OnInTransitionComplete();
        if (onComplete) onComplete();
    };
    _view ? _view->In(ended) : ended();
}

void ViewControllerCore::Out(std::function<void()> onComplete) {
    const auto ended = [self = Ref(this), onComplete] {
        if (self && !self->IsDisposed()) self->OnOutTransitionComplete();
        if (onComplete) onComplete();
    };
    _view ? _view->Out(ended) : ended();
}

void ViewControllerCore::StartAutoIn(Done onComplete) { In(WatchAutoTransition(std::move(onComplete))); }

void ViewControllerCore::StartAutoOut(Done onComplete) { Out(WatchAutoTransition(std::move(onComplete))); }

/// Reports a transition that takes too long. Returns what has to be called when it has ended.
std::function<void()> ViewControllerCore::WatchAutoTransition(Done onComplete) {
    TimerService::StopTimer(std::exchange(_transitionTimeoutTimer, nullptr));
    const auto* config = ParentState() ? GetConfig<ViewControllerServiceConfig>() : nullptr;
    if (config && config->DebugTransitionTimeout) {
        const auto timedOut = [self = Ref(this)] {
            if (!self) return;
            const std::string view = self->_view ? self->_view->Object().Name() : self->DefaultAssetName;
            Debugger::LogError("Controller transition timed out", ClassName(*self) + " view: " + view);
        };
        _transitionTimeoutTimer = GetService<TimerService>()->StartTimerMs(MaxTransitionTimeMS(), timedOut);
    }
    return [timer = _transitionTimeoutTimer, onComplete] {
        TimerService::StopTimer(timer);
        Report(onComplete);
    };
}

void ViewControllerCore::OnDispose() {
    Guard("end of a view controller", [&] { OnChildrenDisposed(); });
    if (_view && _destroyView) _view->DestroyView();
}

}  // namespace vantrel
