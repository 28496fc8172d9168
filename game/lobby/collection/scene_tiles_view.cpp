/*
 * Copies an icon prefab for each tile that a garden brings. A card can call Show with its own
 * garden; otherwise OnStart picks the current one.
 */
#include "game/lobby/collection/scene_tiles_view.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"
#include "framework/core/running_services.h"
#include "game/level/play/gameplay_feature.h"
#include "game/lobby/garden/scene_feature.h"

namespace vantrel {

void SceneTilesView::Show(int sceneId) {
    const auto* features = RunningServices::Find<FeatureResolver>();
    // Only the first successful call fills the view. Without a FeatureResolver the flag stays
    // unset, so a later call can still do it.
    if (!features || std::exchange(_isShown, true)) return;
    for (const TileTypeImagePair& tile :
         features->Resolve<GameplayFeature>()->Icons().GetTilesForScene(sceneId)) {
        SceneObject& icon = _tilePrefab->Copy(_tilePrefab->Parent());
        icon.Get<Image>()->SetSprite(Engine().assets->FindSprite(tile.Sprite));
    }
    _tilePrefab->SetActive(false);
}

void SceneTilesView::OnStart() {
    const auto* features = RunningServices::Find<FeatureResolver>();
    // Icons chosen through Show stay as they are, even if that garden is completed.
    if (!features || _isShown) return;
    const auto* gardens = features->Resolve<SceneFeature>();
    Object().SetActive(!gardens->IsCurrentSceneCompleted());
    Show(gardens->CurrentScene().sceneId);
}

}  // namespace vantrel
