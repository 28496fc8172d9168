#include "game/level/special/ticking_bomb_controller.h"

#include "game/level/special/move_rules.h"
#include "game/level/special/ticking_bomb_tile_effect.h"

namespace vantrel {

void TickingBombController::OnTaken(const Move& move) {
    for (const TilePtr& tile : ProcessTickingTiles(move.open)) {
        TileItemView& view = ViewOf(tile);
        SceneObject* bomb = view.Look(SpecialTileEffect::TickingBomb);
        if (!bomb) continue;
        TileItemView::SetVariation(*bomb, tile->TickingBombTaps);
        const bool isUrgent =
            tile->TickingBombTaps <= MotionOf<TickingBombTileEffect>(bomb)._urgencyAnimationFromValue;
        Animations().KillTarget(*bomb);  // it may still jolt from the last move
        bomb->SetLocalScale(1);
        Animations().PunchScale(*bomb, isUrgent ? Vec2{0.45f, 0.45f} : Vec2{0.15f, 0.15f}, 0.35f, 4);
        if (isUrgent) PlaySound("sfx_tick");
        if (tile->TickingBombTaps > 0) continue;
        // A joker may still send it away with the same move.
        Animations().DelayedCall(&view, 0, Later(view, [this](TileItemView& exploding) {
            if (exploding.Data()->State == TileItemState::Exposed) Explode(exploding);
        }));
    }
}

void TickingBombController::Explode(TileItemView& tile) {
    constexpr float explodePopupDelay = 2, swellTime = 0.35f, burstTime = 0.3f;
    constexpr int overOthers = 998;
    SceneObject& bomb = *tile.Look(SpecialTileEffect::TickingBomb);
    tile.Object().Get<SortingGroup>()->SetSorting(SortingLayer::Default, overOthers);
    PlaySound("sfx_explode");
    Vibrate(VibrationTarget::BombExplode);
    Animations().KillTarget(bomb);
    Animations().Scale(bomb, 2.2f, swellTime)->SetEase(Ease::InBack);
    if (SceneObject* flash = bomb.Find("flash")) {
        flash->SetActive(true);
        flash->SetLocalScale(0);
        Animations().Scale(*flash, 1, burstTime)->SetDelay(swellTime)->SetEase(Ease::OutCubic);
    }
    Animations().ShakeLocal(_field.board.CurrentContainer(), 0.6f, 0.25f)->SetDelay(swellTime);
    if (std::exchange(_exploded, true)) return;
    Animations().DelayedCall(&tile, explodePopupDelay, Later(tile, [this](TileItemView&) {
        if (_exploded) _field.onBombExplode();
    }));
}

void TickingBombController::OnContinue() {
    if (!std::exchange(_exploded, false)) return;
    constexpr float popupLeaveTime = 0.3f;  // behind it nobody would see them go
    Vibrate(VibrationTarget::BombUndo);
    PlaySound("sfx_defuse", popupLeaveTime);
    for (const TilePtr& tile : Tiles().Tiles()) {
        if (tile->TickingBombTaps > 0 || !tile->RemoveSpecialTileEffect(SpecialTileEffect::TickingBomb))
            continue;
        TileItemView& view = ViewOf(tile);
        Animations().DelayedCall(&view, popupLeaveTime, Later(view, [](TileItemView& defused) {
            defused.ShedLooks();
            defused.ShowState();
        }));
    }
}

}  // namespace vantrel
