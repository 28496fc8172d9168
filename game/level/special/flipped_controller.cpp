#include "game/level/special/flipped_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/base/clock.h"
#include "framework/flow/ab_testing_service.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

FlippedController::FlippedController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.board.OnItemFreed, [this](TileItemView& tile) { TurnOverSoon(tile); });
}

void FlippedController::Initialize() {
    _left.clear();
    for (const TilePtr& tile : Tiles().Tiles()) TurnOverSoon(ViewOf(tile));
}

bool FlippedController::OnTap(TileItemView& tile) {
    const TilePtr data = tile.Data();
    if (data->SpecialTileType != SpecialTileType::Flipped || data->HasLockedEffect()) return false;
    const auto isLeft = [&data](const auto& jump) { return jump.second == data->Position; };
    if (std::ranges::any_of(_left, isLeft)) return true;
    // A lift carries it on with this move, so it turns before that. Who leaves a pile uncovers another one,
    // for whom the move is not to count.
    const bool isOnPile = IsStackedTile(*data);
    if (!isOnPile) TryFlipTile(tile);
    _field.turn(*data);
    if (isOnPile) FlipStackedTile(tile);
    return true;
}

void FlippedController::TurnOverSoon(TileItemView& tile) {
    if (!CanTurnOver(*tile.Data()) || IsStackedTile(*tile.Data()) ||
        Service<ABTestingService>().FlagEnabled("reveal_on_tap", true))
        return;
    const double now = _field.board.Engine().clock->Time();
    const float delay = Feature<GameplayFeature>().FlipDelay;
    _nextFlip = std::max(_nextFlip + static_cast<double>(delay), now);
    Animations().DelayedCall(&tile, static_cast<float>(_nextFlip - now),
                             Later(tile, [this](TileItemView& flipped) {
                                 // While something covers the board, the player would miss it.
                                 const bool isFree = Service<StageService>().IsFree();
                                 return isFree ? TryFlipTile(flipped) : TurnOverSoon(flipped);
                             }));
}

void FlippedController::TryFlipTile(TileItemView& tile) {
    if (CanTurnOver(*tile.Data()) && !tile.TweenMove)
        FlipTile(tile, MotionOf<FlippedTileView>(tile.GetTileEffect(SpecialTileType::Flipped)).Single());
}

void FlippedController::FlipStackedTile(TileItemView& tile) {
    constexpr int front = 1000;
    _left[&tile] = tile.Data()->Position;
    TryUpdateStackTilePosition(Tiles(), *tile.Data());
    FlipTile(tile, MotionOf<FlippedTileView>(tile.GetTileEffect(SpecialTileType::Flipped)).Stacked());
    Tiles().RecalculateExposed();
    tile.Object().Get<TouchArea>()->SetTakesTouches(false);  // it flies over tiles that the player wants
    tile.Object().Get<SortingGroup>()->SetSorting(SortingLayer::Default, DrawOrderOf(*tile.Data()) + front);
}

void FlippedController::FlipTile(TileItemView& tile, FlippedTileView::Turn turn) {
    tile.TweenMove = true;
    Vibrate(VibrationTarget::FlippedTile);
    PlaySound("sfx_flip");
    SceneObject& object = tile.Object();
    const float size = tile.ScaleOnBoard();
    Animations()
        .JumpLocal(object, _field.board.PlaceOf(tile), turn.jumpHeight, turn.moveTime)
        ->SetEase(turn.easing);
    // Seen from its edge it is a line; behind that, the other side comes up.
    const auto turnOver = [&object, size, back = Ref(tile.GetTileEffect(SpecialTileType::Flipped))](float t) {
        object.SetLocalScale(Vec2{std::abs(1 - 2 * t) * size, size});
        if (t >= 0.5f && back) back->Destroy();
    };
    // A lift or a belt may carry it on meanwhile, but it turns all the same.
    const auto turning = Animations().Start(&tile, turn.moveTime, {}, turnOver)->SetEase(turn.turnEasing);
    turning->OnComplete(Later(tile, [this](TileItemView& turned) {
        turned.TweenMove = false;
        turned.Object().SetLocalScale(turned.ScaleOnBoard());
        turned.Data()->MakeDefault();
        turned.ShowState();
        _left.erase(&turned);
        _field.board.OnChanged.Raise();
    }));
}

}  // namespace vantrel
