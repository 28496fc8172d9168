#include "game/lobby/collection/scene_preview_popup.h"

#include "framework/controllers/controller_factory.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/garden/scene_view.h"

namespace vantrel {

void ShowGarden(ControllerFactory& factory, const SceneFeature& gardens, int sceneId,
                SceneObject& landscape) {
    if (auto* garden = factory.CreateView<SceneView>("scene_view_" + std::to_string(sceneId), &landscape)) {
        garden->Object().Rect()->Fill();
    }
    UpdateGarden(gardens, sceneId, landscape);
}

void UpdateGarden(const SceneFeature& gardens, int sceneId, SceneObject& landscape) {
    const bool isToCome = sceneId > gardens.CurrentScene().sceneId;
    for (SceneItemView* item : landscape.GetAllBelow<SceneItemView>()) {
        item->Object().SetActive(isToCome || gardens.IsSceneItemAvailable(sceneId, item->_id));
    }
}

void ScenePreviewPopupController::OnViewLoaded() {
    View()->_title->Translate(_garden.name);
    ShowGarden(*Factory(), *GetFeature<SceneFeature>(), _garden.sceneId, *View()->_sceneContainer);
    Listen(View()->_button, [this] { View()->Close(); });
}

}  // namespace vantrel
