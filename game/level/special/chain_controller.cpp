#include "game/level/special/chain_controller.h"

#include "game/level/special/special_rules.h"

namespace vantrel {

ChainController::ChainController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.board.OnItemsLeft, [this](const std::vector<TilePtr>& gone) {
        for (const TilePtr& tile : gone) {
            // Gongs and locks are no neighbours to lean on.
            if (KindOf(tile->SpecialTileType).HasIcon) Show(ProcessChains(Tiles(), *tile));
        }
        Show(BreakLastChains(Tiles()));
    });
}

void ChainController::OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>&) {
    Show(ProcessChains(Tiles(), taken));
}

void ChainController::Show(const std::vector<TilePtr>& changed) {
    constexpr float breakVibrationDelay = 0.3f, fallTime = 0.25f;
    for (const TilePtr& tile : changed) {
        TileItemView& view = ViewOf(tile);
        PlaySound("sfx_chain");
        Animations().DelayedCall(&view, breakVibrationDelay, [] { Vibrate(VibrationTarget::ChainBreak); });
        SceneObject* chain = view.Look(SpecialTileEffect::Chain);
        if (!chain) continue;
        if (tile->HasEffect(SpecialTileEffect::Chain)) {
            TileItemView::SetVariation(*chain, tile->BambooLockLevel - 1);
            Animations().PunchScale(*chain, {0.15f, 0.15f}, fallTime);
            continue;
        }
        Animations()
            .Scale(*chain, Vec2{1.5f, 0}, fallTime)
            ->SetEase(Ease::InBack)
            ->OnComplete(Later(view, [this](TileItemView& freed) { Free(freed, SpecialTileEffect::Chain); }));
    }
}

}  // namespace vantrel
