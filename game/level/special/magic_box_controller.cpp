#include "game/level/special/magic_box_controller.h"

#include "game/level/special/container_rules.h"
#include "game/level/special/magic_box_tile_view.h"

namespace vantrel {

MagicBoxController::MagicBoxController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.board.OnItemFreed, [this](TileItemView& tile) { TryReleaseSoon(tile); });
}

void MagicBoxController::Initialize() {
    const auto tryAll = [this] {
        for (const TilePtr& tile : Tiles().Tiles()) TryReleaseSoon(ViewOf(tile));
    };
    _boardChanges = Tiles().OnRecalculatedExposedTiles.Add(tryAll);
    tryAll();
}

/// Waits for the next moment: by then, whoever has changed the board is done with it.
void MagicBoxController::TryReleaseSoon(TileItemView& box) {
    constexpr float delay = 0.1f;
    if (box.Data()->SpecialTileType != SpecialTileType::MagicBox) return;
    Animations().DelayedCall(&box, delay, Later(box, [this](TileItemView& ready) { TryReleaseTile(ready); }));
}

void MagicBoxController::TryReleaseTile(TileItemView& box) {
    // While something covers the board, the player would miss it.
    if (!Service<StageService>().IsFree()) return TryReleaseSoon(box);
    const TilePtr tile = ReleaseTile(Tiles(), *box.Data(), *_field.board.Engine().random);
    if (SceneObject* look = box.GetTileEffect(SpecialTileType::MagicBox))
        TileItemView::SetVariation(*look, static_cast<int>(box.Data()->GoodyBagTileDatas.size()));
    if (tile) PlayRelease(box, ViewOf(tile));
    RemoveMagicBoxIfEmpty(box);
}

void MagicBoxController::PlayRelease(TileItemView& box, TileItemView& tile) {
    constexpr float startScale = 0.5f;
    const auto& motion = MotionOf<MagicBoxTileView>(box.GetTileEffect(SpecialTileType::MagicBox));
    const float moveTime = motion._moveDuration;
    PlaySound("sfx_jump");
    box.HoldStill();  // it may still jolt from the last one
    Animations().PunchScale(box.Object(), {-0.06f, 0.1f}, moveTime, 3);
    SceneObject& object = tile.Object();
    object.SetActive(true);
    object.SetLocalPosition(box.Object().LocalPosition());
    object.SetLocalScale(startScale * tile.ScaleOnBoard());
    Animations()
        .MoveLocal(object, tile.CalculatePositionOnGrid(), moveTime)
        ->SetEase(motion._easing)
        ->OnComplete([] { Vibrate(VibrationTarget::MagicBoxTileRelease); });
    Animations().Scale(object, tile.ScaleOnBoard(), moveTime)->SetEase(Ease::OutBack);
    _field.board.LetGo({});
    KeepFromTouch(tile, moveTime);
}

void MagicBoxController::RemoveMagicBoxIfEmpty(TileItemView& box) {
    constexpr float restTime = 0.5f, leaveTime = 0.16f;
    if (!box.Data()->GoodyBagTileDatas.empty() || std::exchange(box.TweenMove, true)) return;
    Animations().DelayedCall(&box, restTime, Later(box, [this](TileItemView& empty) {
        Vibrate(VibrationTarget::MagicBoxDestroyed);
        PlaySound("sfx_explode");
        _field.rack.Effects().Play("explosion", empty.Object().WorldPosition());
        Animations().Scale(empty.Object(), 0, leaveTime)->SetEase(Ease::InBack);
        Dismiss({empty.Data()}, leaveTime);
    }));
}

}  // namespace vantrel
