#pragma once

#include "engine/render/draw_groups.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "framework/controllers/base_view_controller.h"

namespace vantrel {

class ControllerFactory;

/// The scrim: covers the screen under a popup, darkens what lies behind and takes all touches that miss the
/// popup. However many of them lie on each other, only the topmost is to be seen, or the screen would go
/// black. Over another popup it is darker, so that nobody reads both. Where one fades in while another fades
/// out, the curves of its view keep the light behind both even.
class UiBlockerView : public BaseView, public IBackdrop {
public:
    Ref<Button> _closeButton;
    Ref<CanvasGroup> _canvasGroup;
    Ref<SceneObject> _night;  ///< what makes it darker

    void SetShade(bool isWanted);
    /// Keeps the shade until the next one takes its place, as nobody sees. For a popup that leaves while
    /// another is on its way: the screen would flash between the two.
    void KeepShadeForNext() { _isForNext = true; }
    bool IsKeptForNext() const { return _isForNext; }
    /// There is nothing to read on a menu, so another popup over it needs no darker shade.
    void StandBelowMenu() { _isBelowText = false; }
    /// Ends the shade without fading. What has lain below it is dark in the same frame.
    void LeaveAtOnce();
    void OnDestroy() override {
        BaseView::OnDestroy();
        LeaveAtOnce();
    }

    /// The one shade that is seen, for whoever lets the player look behind it. None while the screen is
    /// bright.
    static CanvasGroup* SeenShade(const Scene& scene);

private:
    /// A shade that is handed on changes its place at once, as nobody sees. Otherwise they fade.
    static void ShowTopmost(const Scene& scene, bool isHandedOn = false);

    /// Comes or goes at once.
    void Switch(bool isOn);

    bool _wantsShade = false, _hasShade = false, _isForNext = false, _isBelowText = true;

public:
    static constexpr FieldNote fieldNotes[] = {{"_night", MayBeUnset}};

private:
    BOOST_DESCRIBE_CLASS(UiBlockerView, (BaseView), (_closeButton, _canvasGroup, _night), (), ())
};

class UiBlockerController : public BaseViewController<UiBlockerView> {
public:
    /// Makes a blocker directly behind what has this layer and order. A transparent one is not seen, and
    /// neither comes nor goes.
    static std::shared_ptr<UiBlockerController> CreateUiBlocker(ControllerFactory& factory,
                                                                SortingLayer layer, int order,
                                                                bool isTransparent,
                                                                const std::string& name = {});

    void EnableBlocker(bool enable) { View()->Object().SetActive(enable); }

protected:
    void OnViewLoaded() override {}
    void OnChildrenDisposed() override {
        if (View()) View()->LeaveAtOnce();
    }
    void InitializeAutoInTransition() override {}
};

}  // namespace vantrel
