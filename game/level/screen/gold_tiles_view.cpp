#include "game/level/screen/gold_tiles_view.h"

#include "engine/animation/animator.h"
#include "engine/scene/scene_object.h"
#include "framework/platform/feedback.h"

namespace vantrel {

void GoldTilesView::Initialize(int tilesCount) {
    _goldenCount = tilesCount;
    Object().SetActive(tilesCount > 0);
    UpdateGoldenCount(0);
}

void GoldTilesView::UpdateGoldenCount(int count) {
    _goldenCountText->SetText(std::to_string(count) + " / " + std::to_string(_goldenCount));
    if (_goldenCount == 0 || count < _goldenCount) return;
    Object().Get<Animator>()->Play("Jump");
    PlaySound("sfx_clover");
}

}  // namespace vantrel
