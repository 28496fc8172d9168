#pragma once

#include <string>

#include "framework/controllers/base_controller.h"
#include "framework/ui/base_view.h"

namespace vantrel {

class Timer;

/// What all controllers with a view have in common; see `BaseViewController`.
class ViewControllerCore : public BaseController {
public:
    bool ViewLoaded() const { return static_cast<bool>(_view); }
    BaseView* GetBaseView() const { return _view.Get(); }

    void In(std::function<void()> onComplete = {});
    void Out(std::function<void()> onComplete = {});

    /// Puts a prefix in front of the name of the view's object, now or as soon as it is there.
    void AddSceneObjectNamePrefix(const std::string& prefix) {
        OnceLoaded([this, prefix] { _view->Object().SetName(prefix + _view->Object().Name()); });
    }

    std::string DefaultAssetName;  ///< the view file
    std::string ConfigAssetName;   ///< tried first
    const std::string& AssetName() const {
        return ConfigAssetName.empty() ? DefaultAssetName : ConfigAssetName;
    }

protected:
    void OnInitialize(Done operationComplete) override;
    void OnDispose() override;
    void StartAutoIn(Done onComplete) override;
    void StartAutoOut(Done onComplete) override;
    virtual void InitializeAutoInTransition();

    /// Called when the view is there, with the controllers of the views in it. The one place where every
    /// subclass begins.
    virtual void OnViewLoaded() = 0;
    /// Called before the view and the children go.
    virtual void OnChildrenDisposed() {}
    virtual void OnInTransitionComplete() {}
    virtual void OnOutTransitionComplete() {}

    virtual bool IsMyView(const BaseView& view) const = 0;
    void Adopt(BaseView& view, bool destroyView);
    void OnceLoaded(std::function<void()> action) {
        _view ? action() : _actionsForView.push_back(std::move(action));
    }

private:
    void OnAssetLoadComplete(const ResultOf<SceneObject*>& result, const Done& operationComplete);
    void CreateSubControllers(SceneObject& below);
    std::function<void()> WatchAutoTransition(Done onComplete);

    Ref<BaseView> _view;
    std::vector<std::function<void()>> _actionsForView;  ///< that is not there yet
    std::shared_ptr<Timer> _transitionTimeoutTimer;
    bool _destroyView = true;
};

/// Lets a controller know its view by the view's own class.
template <class TBase, class TView>
class OfView : public TBase {
public:
    using TBase::TBase;
    /// The view. None before it is loaded and after it is destroyed.
    TView* View() const { return static_cast<TView*>(this->GetBaseView()); }

protected:
    bool IsMyView(const BaseView& view) const override {
        return dynamic_cast<const TView*>(&view) != nullptr;
    }
};

/// A controller with a view, which it loads by name or takes over from somebody.
///
///     class ShopController : public BaseViewController<ShopView> {
///     public:
///         ShopController() { DefaultAssetName = "ShopView"; }
///     protected:
///         void OnViewLoaded() override {
///             Listen(View()->_closeButton, [this] { … });
///         }
///     };
///
/// Disposed while the view is still on its way, it destroys it when it comes.
template <class TView>
class BaseViewController : public OfView<ViewControllerCore, TView> {
public:
    using BaseController::Initialize;
    void Initialize(TView& view, bool destroyView) { this->Adopt(view, destroyView); }

    /// Hands data to the view, now or as soon as it is there. For views that have an `InjectData`.
    template <class TViewData>
    void InjectViewData(TViewData viewData) {
        this->OnceLoaded([this, viewData = std::move(viewData)] { this->View()->InjectData(viewData); });
    }
};

}  // namespace vantrel
