#include "game/level/special/water_controller.h"

#include "engine/animation/animator.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/screen/gold_tiles_view.h"
#include "game/level/special/move_rules.h"
#include "game/level/special/water_drop_view.h"

namespace vantrel {

WaterController::WaterController(const PlayedBoard& field)
    : TileFamily(field), _goldTilesView(*_field.board.Object().Parent()->GetBelow<GoldTilesView>()) {
    Listen(_field.board.OnItemFreed, [this](TileItemView& tile) { Wake(tile); });
    Listen(_field.board.OnItemsLeft, [this](const std::vector<TilePtr>& gone) {
        for (const TilePtr& tile : gone) ProcessAnimation(*tile);  // a joker has sent it away
    });
}

void WaterController::Prepare() {
    _collected = 0;
    _goldTilesView->Initialize(CountTiles(Tiles().Tiles(), SpecialTileType::Water));
}

void WaterController::Initialize() {
    for (const TilePtr& tile : Tiles().GetExposedOnly()) Wake(ViewOf(tile));
}

void WaterController::OnTaken(const Move& move) {
    ProcessAnimation(move.tile);
    Dry(move.open);
}

void WaterController::ProcessAnimation(const GameplayTileData& tile) {
    if (!tile.HasSpecialTileEffect(SpecialTileEffect::Water)) return;
    PlaySound("sfx_water_drop");
    ++Feature<GameplayFeature>().CollectedWaterTiles;
    const TileItemView& view = _field.board.ViewOf(tile);
    if (SceneObject* water = view.Look(SpecialTileEffect::Water)) Splash(*water);
    SceneObject& drop = *CreateOnBoard("WaterDropView");
    drop.SetWorldPosition(view.Object().WorldPosition());
    const auto& motion = MotionOf<WaterDropView>(&drop);
    FlyAcross(drop, _goldTilesView->Object().Rect()->WorldCenter(), motion._waterDropCurveMove,
              motion._waterDropMoveTime, motion._waterDropEasing, [family = Ref<WaterController>(*this)] {
                  if (family) family->_goldTilesView->UpdateGoldenCount(++family->_collected);
              });
}

void WaterController::Dry(const std::vector<TilePtr>& open) {
    constexpr float stirTime = 0.3f;
    for (const TilePtr& tile : TryUpdateWaterTiles(open)) {
        TileItemView& view = ViewOf(tile);
        SceneObject* water = view.Look(SpecialTileEffect::Water);
        if (!water) continue;
        Splash(*water);
        if (!tile->HasSpecialTileEffect(SpecialTileEffect::Water)) {
            // It splashes a moment longer than it is there.
            if (SceneObject* splash = water->Find("splash")) splash->SetParent(&view.Object());
            view.ShedLooks();
        } else {
            TileItemView::SetVariation(*water, tile->WaterSteps - 1);
            Animations().PunchScale(*water, {0.04f, 0.08f}, stirTime);
        }
    }
}

void WaterController::Wake(const TileItemView& tile) {
    constexpr float riseTime = 1.3f, height = 0.75f;
    SceneObject* water = tile.Look(SpecialTileEffect::Water);
    SceneObject* bubbles = water ? water->Find("bubbles") : nullptr;
    if (!bubbles || tile.Data()->HasLockedEffect() || bubbles->IsActiveSelf()) return;
    Splash(*water);
    bubbles->SetActive(true);
    float time = riseTime;
    for (const auto& bubble : bubbles->Children()) {
        Animations().MoveLocalY(*bubble, bubble->LocalPosition().y + height, time)->SetLoops(-1);
        time += 0.35f;
    }
}

void WaterController::Splash(SceneObject& water) {
    if (SceneObject* splash = water.Find("splash")) splash->Get<Animator>()->Play("Splash");
}

}  // namespace vantrel
