#include "game/level/special/jumping_controller.h"

#include "game/level/special/jumping_tile_view.h"

namespace vantrel {

JumpingController::JumpingController(const PlayedBoard& field) : TileFamily(field) {
    constexpr float exposeDelay = 0.1f;
    Listen(_field.board.OnItemFreed, [this](TileItemView& tile) {
        if (tile.Data()->SpecialTileType != SpecialTileType::Jumping) return;
        Animations().DelayedCall(&tile, exposeDelay, Later(tile, [this](TileItemView& freed) {
            if (freed.Data()->IsOpen()) Turn({freed.Data()});
        }));
    });
    Listen(_field.board.OnItemsLeft, [this](const auto&) { Show(WakeLastJumpingTiles(Tiles())); });
}

bool JumpingController::OnTap(TileItemView& tile) {
    const GameplayTileData& data = *tile.Data();
    if (data.SpecialTileType != SpecialTileType::Jumping || data.HasLockedEffect() || data.Revealed)
        return false;
    const auto& motion = MotionOf<JumpingTileView>(tile.GetTileEffect(SpecialTileType::Jumping));
    if (!Animations().IsChanging(tile.Object()))
        Animations().ShakeLocal(tile.Object(), motion._wiggleDuration, motion._wiggleStrength);
    return true;
}

/// From where they are: a belt or a lift may just carry them on, whose frame leaves no room to jump.
void JumpingController::Show(const std::vector<TilePtr>& turned) {
    for (const TilePtr& tile : turned) {
        TileItemView& view = ViewOf(tile);
        const auto& motion = MotionOf<JumpingTileView>(view.GetTileEffect(SpecialTileType::Jumping));
        const float turnTime = motion._singleMoveTime / 2;
        view.HoldStill();
        Animations()
            .JumpLocal(view.Object(), _field.board.PlaceOf(view),
                       tile->IsMember() ? 0 : motion._singleJumpHeight, motion._singleMoveTime)
            ->SetEase(motion._singleEasing);
        KeepFromTouch(view, turnTime);  // nobody takes one that still looks asleep
        Animations().DelayedCall(&view, turnTime, Later(view, [](TileItemView& jumping) {
            if (SceneObject* look = jumping.GetTileEffect(SpecialTileType::Jumping))
                TileItemView::SetVariation(*look, jumping.Data()->Revealed);
        }));
    }
    if (!turned.empty()) PlaySound("sfx_jump");
}

}  // namespace vantrel
