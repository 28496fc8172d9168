/*
 * Hands the view classes of the garden list, its cards and icons, its popup and the full-screen
 * preview to the given parts in one call.
 */
#include "game/lobby/wing.h"

#include "framework/client/parts.h"
#include "game/lobby/collection/scene_list.h"
#include "game/lobby/collection/scene_popup.h"
#include "game/lobby/collection/scene_preview_popup.h"
#include "game/lobby/collection/scene_tiles_view.h"

namespace vantrel {

void OpenCollection(Parts& parts) {
    parts.AddComponents<ScenePopupItemView, SceneTilesView, BaseSceneView, ScenePopupView,
                        ScenePreviewItemView, SceneCanvasView>();
}

}  // namespace vantrel
