#include "game/level/special/barrier_and_bomb_controller.h"

#include <algorithm>

#include "game/level/special/special_rules.h"

namespace vantrel {

namespace {

constexpr float WaveSpeed = 12;  ///< units of the world in a second
constexpr float BreakTime = 0.4f;

}  // namespace

BarrierAndBombController::BarrierAndBombController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.rack.OnItemsMatched, [this](TileItemView& matched) {
        if (matched.Data()->SpecialTileType != SpecialTileType::Bomb) return;
        const std::vector<TilePtr> barriers = FindBarriers(Tiles());
        if (barriers.empty()) return;
        Vec3 centre;
        for (const TilePtr& tile : barriers) centre += ViewOf(tile).Object().WorldPosition();
        centre = centre * (1 / static_cast<float>(barriers.size()));
        PlayHammerAnimation(matched, centre, [this, centre, barriers] { PlayShockwave(centre, barriers); });
    });
}

/// The mallets of a board that was left may have matched before.
void BarrierAndBombController::Prepare() {
    if (CountTiles(Tiles().Tiles(), SpecialTileType::Bomb) > 0) return;
    for (const TilePtr& tile : FindBarriers(Tiles())) {
        ViewOf(tile).Object().SetActive(false);
        _field.board.RemoveTileItem(*tile);
    }
}

void BarrierAndBombController::PlayShockwave(Vec3 centre, const std::vector<TilePtr>& barriers) {
    Vibrate(VibrationTarget::GongMallet);
    PlaySound("sfx_gong");
    if (SceneObject* wave = CreateOnBoard("ShockwaveView")) {
        wave->SetWorldPosition(centre);
        wave->Destroy(2);
    }
    float farthest = 0;
    for (const TilePtr& tile : barriers) {
        TileItemView& view = ViewOf(tile);
        const float delay = (view.Object().WorldPosition() - centre).Length() / WaveSpeed;
        farthest = std::max(farthest, delay);
        Animations().DelayedCall(&view, delay, Later(view, [this](TileItemView& hit) {
            Vibrate(VibrationTarget::GongTileExplode);
            Animations().ShakeLocal(hit.Object(), BreakTime / 2, 0.2f);
            Animations()
                .Scale(hit.Object(), 0, BreakTime / 2)
                ->SetDelay(BreakTime / 2)
                ->SetEase(Ease::InBack);
        }));
    }
    Dismiss(barriers, farthest + BreakTime);
}

}  // namespace vantrel
