#include "game/level/special/clover_controller.h"

#include "game/level/play/gameplay_feature.h"

namespace vantrel {

void CloverController::AddClover(const TileItemView& tile) {
    constexpr float riseTime = 0.8f, height = 2.4f, fadeTime = 0.3f;
    ++Feature<GameplayFeature>().CollectedClovers;
    PlaySound("sfx_clover");
    SceneObject* clover = CreateOnBoard("CloverFlightView");
    if (!clover) return;
    clover->SetWorldPosition(tile.Object().WorldPosition());
    clover->SetLocalScale(0.4f);
    Animations().Scale(*clover, 1, fadeTime)->SetEase(Ease::OutBack);
    Animations().MoveLocalY(*clover, clover->LocalPosition().y + height, riseTime)->SetEase(Ease::OutCubic);
    Animations().Scale(*clover, 0, fadeTime)->SetDelay(riseTime)->OnComplete([clover, work = Work()] {
        clover->Destroy();
    });
}

}  // namespace vantrel
