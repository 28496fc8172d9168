#include "game/level/special/chain_controller.h"

#include "game/level/special/special_rules.h"

namespace vantrel {

void ChainController::OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>&) {
    constexpr float breakVibrationDelay = 0.3f, fallTime = 0.25f;
    for (const TilePtr& tile : ProcessChains(Tiles(), taken)) {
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
