#include "game/lobby/wing.h"

#include "framework/client/parts.h"
#include "game/lobby/garden/clover_info_popup.h"
#include "game/lobby/garden/finished_garden_view.h"
#include "game/lobby/garden/garden_screen.h"
#include "game/lobby/garden/scene_effects.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/lobby/garden/scene_reward_popup.h"
#include "game/lobby/garden/scene_view.h"

namespace vantrel {

void OpenGarden(Parts& parts) {
    parts.AddFeature<SceneFeature>(8);
    parts.AddComponents<SceneItemView, SceneView, SceneItemButtonView, GardenScreenView,
                        SceneCompletePopupView, CloverInfoPopupView, SceneRewardTileCanvasView,
                        FinishedGardenView, UnderwaterSceneView, SceneTrailView, SceneTooltipView>();
}

}  // namespace vantrel
