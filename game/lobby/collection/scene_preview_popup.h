#pragma once

#include "framework/popups/popup_controller.h"
#include "framework/ui/extended_button.h"
#include "framework/ui/localized_text.h"
#include "game/lobby/garden/scene_configs.h"

namespace vantrel {

class SceneFeature;

/// Puts all things of a garden into the picture of a landscape.
void ShowGarden(ControllerFactory& factory, const SceneFeature& gardens, int sceneId, SceneObject& landscape);
/// Shows those of them that the player has; all of them while the garden is still to come.
void UpdateGarden(const SceneFeature& gardens, int sceneId, SceneObject& landscape);

class ScenePreviewPopupView : public BasePopupView {
public:
    Ref<SceneObject> _sceneContainer;
    Ref<ExtendedText> _title;
    Ref<ExtendedButton> _button;  ///< the whole screen

    BOOST_DESCRIBE_CLASS(ScenePreviewPopupView, (BasePopupView), (_sceneContainer, _title, _button), (), ())
};

/// Shows a garden on the whole screen. A tap ends it.
class ScenePreviewPopupController : public BasePopupController<ScenePreviewPopupView> {
public:
    explicit ScenePreviewPopupController(const SceneConfig& garden) : _garden(garden) {
        DefaultAssetName = "ScenePreviewPopup";
    }

protected:
    void OnViewLoaded() override;

private:
    const SceneConfig& _garden;
};

}  // namespace vantrel
