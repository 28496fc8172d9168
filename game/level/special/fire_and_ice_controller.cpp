#include "game/level/special/fire_and_ice_controller.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "game/level/special/fire_shooter_view.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

namespace {

constexpr float HideDelay = 2;
constexpr float AppearTime = 0.3f;

}  // namespace

FireAndIceController::FireAndIceController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.rack.OnItemsMatched, [this](TileItemView& tile) {
        if (tile.Data()->SpecialTileType == SpecialTileType::Fire) PlayAnimation();
    });
}

/// The fires of a board that was left may have matched before.
void FireAndIceController::Prepare() {
    if (CountTiles(Tiles().Tiles(), SpecialTileType::Fire) > 0) return;
    for (const auto& frozen : {FindFrozen(Tiles()), FindFrozenInside(Tiles())}) {
        for (const TilePtr& tile : frozen) Melt(tile);
    }
}

void FireAndIceController::Melt(const TilePtr& tile) {
    RemoveLockedEffect(*tile, SpecialTileEffect::Frozen);
    RemoveTileEffect(ViewOf(tile), SpecialTileEffect::Frozen);
}

void FireAndIceController::PlayAnimation() {
    SceneObject* shooter = CreateOnBoard("FireShooterView");
    if (!shooter) return;
    Vibrate(VibrationTarget::FireIceAppear);
    PlaySound("sfx_dragon");
    shooter->SetLocalScale(0);
    Animations().Scale(*shooter, 1, AppearTime)->SetEase(Ease::OutBack);
    for (const TilePtr& tile : FindFrozenInside(Tiles())) Melt(tile);
    const float shootDelay = MotionOf<FireShooterView>(shooter)._shootDelay;
    float delay = AppearTime;
    for (const TilePtr& tile : FindFrozen(Tiles())) {
        PlayShootAnimation(*shooter, ViewOf(tile), delay);
        delay += shootDelay;
    }
    Animations()
        .Scale(*shooter, 0, AppearTime)
        ->SetEase(Ease::InBack)
        ->SetDelay(delay + HideDelay - shootDelay)
        ->OnComplete([shooter] { shooter->Destroy(); });
}

void FireAndIceController::PlayShootAnimation(SceneObject& shooter, TileItemView& target, float delay) {
    const auto& motion = MotionOf<FireShooterView>(&shooter);
    SceneObject& ball = shooter.Find("ball")->Copy(&shooter);
    Animations().DelayedCall(&ball, delay, [&ball] {
        ball.SetActive(true);
        Vibrate(VibrationTarget::FireIceShoot);
        PlaySound("sfx_fireball");
    });
    // A shuffle may whirl the tile about meanwhile.
    const auto fly = [&ball, from = ball.WorldPosition(), tile = Ref(target)](float progress) {
        if (!tile) return;
        const Vec3 way = tile->Object().WorldPosition() - from;
        ball.SetLocalRotation(std::atan2(way.y, way.x) * 57.29578f + 90);  // the flame trails behind
        ball.SetWorldPosition(from + way * progress);
    };
    Animations()
        .Start(&ball, motion._shootTime, {}, fly)
        ->SetDelay(delay)
        ->SetEase(motion._shootEasing)
        ->OnComplete([&ball, melt = Later(target, [this](TileItemView& tile) { RemoveIce(tile); })] {
            ball.Destroy();
            melt();
        });
}

void FireAndIceController::RemoveIce(TileItemView& tile) {
    SceneObject* ice = tile.Look(SpecialTileEffect::Frozen);
    if (!ice) return;  // of two dragons, the other one was quicker
    Vibrate(VibrationTarget::IceMelt);
    PlaySound("sfx_ice_melt");
    auto* animator = ice->Get<Animator>();
    animator->Play("Melt");
    animator->OnEnd(Later(tile, [this](TileItemView& melted) { Melt(melted.Data()); }));
}

}  // namespace vantrel
