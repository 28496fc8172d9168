#include "game/level/special/switching_controller.h"

#include "game/level/special/move_rules.h"
#include "game/level/special/switching_tile_view.h"

namespace vantrel {

SwitchingController::SwitchingController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.board.OnItemsLeft, [this](const auto&) {
        for (const TilePtr& tile : EndSwitching(Tiles())) ViewOf(tile).ShedLooks();
    });
}

void SwitchingController::OnTaken(const Move&) {
    const std::vector<TilePtr> ring = ProcessSwitching(Tiles());
    if (ring.empty()) return;
    if (ring[0]->IsPlain()) {
        for (const TilePtr& tile : ring) ViewOf(tile).ShedLooks();
        return;
    }
    const Sprite* icon = ViewOf(ring.back()).Icon();
    for (const TilePtr& tile : ring) {
        const Sprite* own = ViewOf(tile).Icon();
        SwitchTileType(ViewOf(tile), icon);
        icon = own;
    }
    PlaySound("sfx_switch");
}

void SwitchingController::SwitchTileType(TileItemView& tile, const Sprite* icon) {
    constexpr float way = 0.35f;
    const auto& motion = MotionOf<SwitchingTileView>(tile.GetTileEffect(SpecialTileType::Switching));
    const float switchTime = motion._switchTime;
    if (motion._fxVortex) motion._fxVortex->Play("Vortex");
    SceneObject& now = *tile.Object().Find("icon");
    Animations().KillTarget(now);  // the one before is there at once
    now.SetLocalPosition({});
    SceneObject& before = now.Copy(&tile.Object());
    before.SetName("before");
    auto* picture = now.Get<SpriteRenderer>();
    picture->SetSprite(icon);
    picture->SetAlpha(0);
    now.SetLocalPosition({-way, 0, 0});
    Animations().Fade(*picture, 1, switchTime);
    Animations().MoveLocalX(now, 0, switchTime);
    Animations().Fade(*before.Get<SpriteRenderer>(), 0, switchTime);
    Animations().MoveLocalX(before, way, switchTime)->OnComplete([&before] { before.Destroy(); });
}

}  // namespace vantrel
