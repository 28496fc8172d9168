#include "game/level/special/ticker_block_controller.h"

#include <algorithm>
#include <cmath>

#include "game/level/levels/reach.h"
#include "game/level/special/ticker_block_clock_tile.h"

namespace vantrel {

namespace {

/// A wave runs from the lantern over its night, in seconds.
float GetEffectTime(const GameplayTileData& clock, const GameplayTileData& tile) {
    constexpr float perCell = 0.05f;
    const Vec2i way = tile.Position - clock.Position;
    return perCell * std::hypot(static_cast<float>(way.x), static_cast<float>(way.y));
}

}  // namespace

/// A board may have been left when all fireflies were on their way.
void TickerBlockController::Initialize() {
    for (const auto& group : BuildLockChains(Tiles())) {
        if (group[0]->SpecialTileVariation == 0) DestroyTickerBlock(group);
    }
}

/// The move counts at once, since the board may be left before its firefly lands. The lantern shows it then.
void TickerBlockController::OnTaken(const Move& move) {
    const Vec3 from = _field.board.ViewOf(move.tile).Object().WorldPosition();
    for (const auto& group : BuildLockChains(Tiles())) {
        TileItemView& clock = ViewOf(group[0]);
        if (clock.TweenMove) continue;  // its night is going already
        int& left = group[0]->SpecialTileVariation;
        left = std::max(left - 1, 0);
        FlyEffect(from, clock, left);
    }
}

void TickerBlockController::FlyEffect(Vec3 from, TileItemView& clock, int left) {
    SceneObject* light = CreateOnBoard("TickerLightView");
    if (!light) return ShowCounter(clock, left);
    Vibrate(VibrationTarget::TickerLightray);
    light->SetWorldPosition(from);
    const auto& motion =
        MotionOf<TickerBlockClockTile>(clock.GetTileEffect(SpecialTileType::TickerBlockClock));
    FlyAcross(*light, clock.Object().WorldPosition().XY(), motion._fxFlyPower, motion._fxFlyDuration,
              motion._fxFlyEase,
              Later(clock, [this, left](TileItemView& lantern) { ShowCounter(lantern, left); }));
}

void TickerBlockController::ShowCounter(TileItemView& clock, int left) {
    if (clock.TweenMove) return;  // the night is going already
    if (SceneObject* lantern = clock.GetTileEffect(SpecialTileType::TickerBlockClock))
        TileItemView::SetVariation(*lantern, left);
    for (const auto& group : BuildLockChains(Tiles())) {
        if (group[0] == clock.Data()) left > 0 ? PlayLocksAnimation(group) : DestroyTickerBlock(group);
    }
}

void TickerBlockController::PlayLocksAnimation(const std::vector<TilePtr>& group) {
    Vibrate(VibrationTarget::TickerTileHit);
    PlaySound("sfx_tick");
    for (const TilePtr& tile : group) {
        const float delay = GetEffectTime(*group[0], *tile);
        Animations().DelayedCall(&ViewOf(tile), delay, [] { Vibrate(VibrationTarget::TickerTilePulse); });
        SceneObject* look = ViewOf(tile).GetTileEffect(tile->SpecialTileType);
        if (!look) continue;
        Animations().KillTarget(*look);
        look->SetLocalScale(1);
        Animations().PunchScale(*look, {0.1f, 0.1f}, 0.3f, 2)->SetDelay(delay);
    }
}

void TickerBlockController::DestroyTickerBlock(const std::vector<TilePtr>& group) {
    constexpr float leaveTime = 0.35f;
    PlaySound("sfx_reveal");
    float farthest = 0;
    for (const TilePtr& tile : group) {
        const float delay = GetEffectTime(*group[0], *tile);
        farthest = std::max(farthest, delay);
        TileItemView& view = ViewOf(tile);
        Animations().DelayedCall(&view, delay, [] { Vibrate(VibrationTarget::TickerExplode); });
        Animations().Scale(view.Object(), 0, leaveTime)->SetDelay(delay)->SetEase(Ease::InBack);
    }
    Dismiss(group, farthest + leaveTime);
}

}  // namespace vantrel
