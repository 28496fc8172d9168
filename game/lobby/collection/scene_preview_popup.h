#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "framework/ui/scroll_rect_extended.h"
#include "game/lobby/garden/scene_configs.h"

namespace vantrel {

class SceneFeature;

/// Puts all things of a garden into the picture of a landscape.
void ShowGarden(ControllerFactory& factory, const SceneFeature& gardens, int sceneId, SceneObject& landscape);
/// Shows those things that the player has; all of them while the garden is still to come.
void UpdateGarden(const SceneFeature& gardens, int sceneId, SceneObject& landscape);

/// One of the gardens to look at.
class ScenePreviewItemView : public BaseView {
public:
    Ref<SceneObject> _sceneContainer;
    Ref<ExtendedText> _title;

    BOOST_DESCRIBE_CLASS(ScenePreviewItemView, (BaseView), (_sceneContainer, _title), (), ())
};

class SceneCanvasView : public BasePopupView {
public:
    Ref<PooledScrollRect> _gardens;
    Ref<ScrollRectExtended> _pages;
    Ref<ScenePreviewItemView> _page;
    Ref<ExtendedButton> _button;  ///< the whole screen

    /// Lets each garden fill the game's window, or its sides would show the landscape of another one. Gives
    /// whether the pages have changed.
    bool FitPages();
    /// The player may change the window's shape at any time.
    void OnLateUpdate() override;

    BOOST_DESCRIBE_CLASS(SceneCanvasView, (BasePopupView), (_gardens, _pages, _page, _button), (), ())
};

/// A garden on the whole screen, to look at, and all others that the player has beside it, round and round. A
/// tap ends it.
class SceneCanvasController : public BasePopupController<SceneCanvasView> {
public:
    explicit SceneCanvasController(const SceneConfig& garden) : _garden(garden) {
        DefaultAssetName = "SceneCanvasView";
    }

protected:
    void OnViewLoaded() override;

private:
    void ShowPage(ScenePreviewItemView& page, const SceneConfig& garden);

    const SceneConfig& _garden;
};

}  // namespace vantrel
