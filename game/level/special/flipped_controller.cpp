#include "game/level/special/flipped_controller.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "framework/core/running_services.h"
#include "framework/popups/popup_service.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

namespace {

bool IsBehindPopup() {
    const auto* popups = RunningServices::Find<PopupService>();
    return popups && (popups->IsActiveAnyPopup() || popups->IsLoadingAnyPopup());
}

}  // namespace

FlippedController::FlippedController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.board.OnItemFreed, [this](TileItemView& tile) { TurnOverSoon(tile); });
}

void FlippedController::Initialize() {
    for (const TilePtr& tile : Tiles().Tiles()) TurnOverSoon(_field.board.ViewOf(*tile));
}

bool FlippedController::OnTap(TileItemView& tile) {
    if (tile.Data()->SpecialTileType != SpecialTileType::Flipped) return false;
    TryFlipTile(tile);
    return true;
}

void FlippedController::TurnOverSoon(TileItemView& tile) {
    constexpr double flipDelay = 0.05;
    if (!CanTurnOver(*tile.Data())) return;
    const double now = _field.board.Engine().clock->Time();
    _nextFlip = std::max(_nextFlip + flipDelay, now);
    Animations().DelayedCall(&tile, static_cast<float>(_nextFlip - now),
                             Later(tile, [this](TileItemView& flipped) {
                                 // Nobody is to miss it.
                                 return IsBehindPopup() ? TurnOverSoon(flipped) : TryFlipTile(flipped);
                             }));
}

void FlippedController::TryFlipTile(TileItemView& tile) {
    constexpr float moveTime = 0.4f, jumpHeight = 0.5f;
    if (!CanTurnOver(*tile.Data()) || tile.TweenMove) return;
    tile.TweenMove = true;
    Vibrate(VibrationTarget::FlippedTile);
    PlaySound("sfx_flip");
    SceneObject& object = tile.Object();
    Animations().JumpLocal(object, tile.PlaceOnBoard(), jumpHeight, moveTime);
    // Seen from its edge it is a line; behind that, the other side comes up.
    Animations().Scale(object, Vec2{0, 1}, moveTime / 2)->SetEase(Ease::InSine);
    Animations().Scale(object, 1, moveTime / 2)->SetDelay(moveTime / 2)->SetEase(Ease::OutSine);
    // A lift or a belt may carry it on meanwhile, but it turns all the same.
    Animations().DelayedCall(&tile, moveTime / 2, Later(tile, [](TileItemView& turning) {
        if (SceneObject* back = turning.Look(SpecialTileType::Flipped)) back->Destroy();
    }));
    Animations().DelayedCall(&tile, moveTime, Later(tile, [this](TileItemView& turned) {
        turned.TweenMove = false;
        turned.Object().SetLocalScale(turned.ScaleOnBoard());
        turned.Data()->BecomePlain();
        _field.onChange();
    }));
}

}  // namespace vantrel
