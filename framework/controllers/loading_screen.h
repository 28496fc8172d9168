#pragma once

#include "engine/render/draw_groups.h"
#include "engine/ui/image.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/controllers/controller_factory.h"
#include "framework/ui/extended_button.h"

namespace vantrel {

/// Covers the screen while something loads. It fades in after a while only, so that short waits show nothing.
class LoadingScreenView : public BaseView {
public:
    void Show(bool showBlockerBg, bool showLoadingImg, std::function<void()> onCancelButton);
    /// Fades away, and calls back when it is gone; touches go through at once.
    void Hide(std::function<void()> onHidden);

private:
    Ref<CanvasGroup> _canvasGroup;
    Ref<ExtendedButton> _cancel;
    Ref<SceneObject> _loadingImg;
    Ref<Image> _blockerImage;
    float _rotatingSpeed = 1.5f, _animationDuration = 0.3f, _showDelay = 1;
    Color _blockerColor{0, 0, 0, 0.5f}, _emptyBlockerColor{0, 0, 0, 0};
    Subscription _cancelClicks;

    BOOST_DESCRIBE_CLASS(LoadingScreenView, (BaseView), (), (),
                         (_canvasGroup, _cancel, _loadingImg, _blockerImage, _rotatingSpeed,
                          _animationDuration, _showDelay, _blockerColor, _emptyBlockerColor))
};

/// Lets such a screen cover the change from one scene to another. Nobody has to wait until it is there.
class LoadingScreenTransition : public Transition {
public:
    void In(std::function<void()> onCompleted) override;
    void Out(std::function<void()> onCompleted) override;

private:
    BOOST_DESCRIBE_CLASS(LoadingScreenTransition, (Transition), (), (), ())
};

/// The controller of such a screen. Everybody who needs one makes their own.
class LoadingScreenController : public BaseViewController<LoadingScreenView> {
public:
    /// It comes and goes when it is asked to, not with whoever has made it.
    LoadingScreenController() { AutoViewTransition = false; }
    void ShowLoadingScreen(bool showBlockerBg = true, bool showLoadingImg = true,
                           std::function<void()> onCancelLoading = {});
    void HideLoadingScreen(bool destroyAfter);

protected:
    void OnViewLoaded() override { View()->Object().SetActive(false); }
    void OnChildrenDisposed() override {
        if (View() && !_fadesByItself) View()->DestroyView();
    }

private:
    bool _isShowing = false, _fadesByItself = false;
};

struct LoadingScreenServiceConfig : BaseCommonServiceConfig {
    std::string LoadingScreen = "LoadingScreen";  ///< the view file
};
BOOST_DESCRIBE_STRUCT(LoadingScreenServiceConfig, (BaseCommonServiceConfig), (LoadingScreen))

class LoadingScreenService : public ConfiguredService<LoadingScreenServiceConfig> {
public:
    /// Makes a loading screen. None when the service is switched off or has no view.
    std::shared_ptr<LoadingScreenController> CreateLoadingScreen(bool dontDestroyOnLoad = false);
};

}  // namespace vantrel
