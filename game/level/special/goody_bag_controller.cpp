#include "game/level/special/goody_bag_controller.h"

#include <cmath>
#include <numbers>

#include "engine/views/view_files.h"
#include "game/level/special/container_rules.h"
#include "game/level/special/goody_bag_tile_view.h"

namespace vantrel {

namespace {

constexpr float OpenTime = 0.3f;

}  // namespace

/// What it holds belongs to the board at once, which may be left before all of it has landed.
bool GoodyBagController::OnTap(TileItemView& tile) {
    if (!CanOpenBag(*tile.Data())) return false;
    tile.TweenMove = true;
    Vibrate(VibrationTarget::SpecialTileProcess);
    PlaySound("sfx_chest");
    _field.open(*tile.Data());
    const std::vector<TilePtr> held = UnpackGoodyBag(Tiles(), tile.Data(), *_field.board.Engine().random);
    for (const TilePtr& thrown : held) {
        thrown->State = TileItemState::MovingBoard;
        ViewOf(thrown).TweenMove = true;
    }
    Animations()
        .PunchScale(tile.Object(), {0.18f, -0.14f}, OpenTime, 3)
        ->OnComplete(Later(tile, [this, held](TileItemView& bag) { ThrowTiles(bag, held); }));
    return true;
}

void GoodyBagController::ThrowTiles(TileItemView& bag, const std::vector<TilePtr>& thrown) {
    Vibrate(VibrationTarget::GoodyBagExplode);
    const Vec3 from = bag.Object().LocalPosition();
    Animations().Scale(bag.Object(), 0, OpenTime)->SetEase(Ease::InBack);
    const auto& motion = MotionOf<GoodyBagTileView>(bag.GetTileEffect(SpecialTileType::GoodyBag));
    float delay = 0;
    for (const TilePtr& tile : thrown) {
        Throw(ViewOf(tile), from, motion, delay);
        delay += motion._delay;
    }
    _field.board.PlayPatter(motion._jumpDuration, delay);
    Animations().DelayedCall(&bag, delay + motion._jumpDuration,
                             Later(bag, [this, thrown](TileItemView& empty) {
                                 for (const TilePtr& tile : thrown) {
                                     ViewOf(tile).TweenMove = false;
                                     tile->State = TileItemState::Undefined;
                                 }
                                 empty.Object().SetActive(false);
                                 PlaySound("sfx_tile_board");
                                 _field.board.LetGo({empty.Data()});
                             }));
}

/// The tile grows on its way, and halfway it turns over.
void GoodyBagController::Throw(TileItemView& tile, Vec3 from, const GoodyBagTileView& motion, float delay) {
    SceneObject& object = tile.Object();
    tile.ShowState();
    object.SetLocalPosition(from);
    object.SetLocalScale(0);
    object.SetActive(true);
    const Ref<SceneObject> back(
        _field.board.Engine().views->Create(object.GetScene(), "FlippedTileView", &object));
    // Its cover tells what comes: an icon, or a key in its colour.
    SceneObject* sign =
        tile.Data()->IsPlain() ? object.Find("icon") : tile.GetTileEffect(SpecialTileType::Key);
    if (back && sign) {
        constexpr int overBack = 10;
        SceneObject& copy = sign->Copy(back.Get());
        copy.SetLocalScale(0.7f);
        for (auto* part : copy.GetAllBelow<SpriteRenderer>())
            part->SetSorting(SortingLayer::Default, part->Order() + overBack);
    }
    Animations()
        .JumpLocal(object, tile.CalculatePositionOnGrid(), motion._jumpHeight, motion._jumpDuration)
        ->SetEase(motion._easing)
        ->SetDelay(delay);
    Animations()
        .Start(&object, motion._jumpDuration, {},
               [&object, back, start = motion._startScale](float progress) {
                   const float scale = Lerp(start, 1.0f, progress);
                   if (back) back->SetActive(progress < 0.5f);
                   object.SetLocalScale(
                       {scale * std::abs(std::cos(progress * std::numbers::pi_v<float>)), scale});
               })
        ->SetDelay(delay)
        ->OnComplete([back, &tile] {
            if (back) back->Destroy();
            tile.Land(tile.ScaleOnBoard());
        });
}

}  // namespace vantrel
