#include "game/level/special/chain_controller.h"

#include "game/level/special/special_rules.h"

namespace vantrel {

ChainController::ChainController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.board.OnItemsLeft, [this](const std::vector<TilePtr>& gone) {
        for (const TilePtr& tile : gone) {
            // Tiles without an icon, such as gongs and locks, do not weaken the chains beside them.
            if (KindOf(tile->SpecialTileType).HasIcon)
                Show(ProcessChains(Tiles(), *tile, Tiles().FindBeside(*tile)));
        }
    });
    Listen(_field.board.OnChanged, [this] { LookAround(); });
    Listen(_field.rack.OnItemMoveComplete, [this](const auto&) { LookAround(); });
    Listen(_field.rack.OnItemsDestroyed, [this] { LookAround(); });
}

void ChainController::OnTaken(const Move& move) { Show(ProcessChains(Tiles(), move.tile, move.beside)); }

void ChainController::LookAround() {
    if (CanGoOn(Tiles()) || CountTiles(Tiles().Tiles(), SpecialTileType::Chain) == 0) return;
    if (std::exchange(_isLooking, true)) return;
    _field.whenAtRest([this] {
        _isLooking = false;
        Show(BreakLastChains(Tiles()));
    });
}

void ChainController::Show(const std::vector<TilePtr>& changed) {
    constexpr float breakVibrationDelay = 0.3f, fallTime = 0.25f;
    for (const TilePtr& tile : changed) {
        TileItemView& view = ViewOf(tile);
        PlaySound("sfx_chain");
        Animations().DelayedCall(&view, breakVibrationDelay, [] { Vibrate(VibrationTarget::ChainBreak); });
        SceneObject* chain = view.Look(SpecialTileEffect::Chain);
        if (!chain) continue;
        if (tile->HasSpecialTileEffect(SpecialTileEffect::Chain)) {
            TileItemView::SetVariation(*chain, tile->BambooLockLevel - 1);
            Animations().PunchScale(*chain, {0.15f, 0.15f}, fallTime);
            continue;
        }
        Animations()
            .Scale(*chain, Vec2{1.5f, 0}, fallTime)
            ->SetEase(Ease::InBack)
            ->OnComplete(Later(
                view, [this](TileItemView& freed) { RemoveTileEffect(freed, SpecialTileEffect::Chain); }));
    }
}

}  // namespace vantrel
