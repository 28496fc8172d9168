#include "game/level/special/lock_and_key_controller.h"

#include "game/level/levels/reach.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

namespace {

constexpr float ActivationDelay = 0.2f, LiftTime = 0.25f, KeyFlightTime = 0.5f, UnlockTime = 0.4f;

}  // namespace

LockAndKeyController::LockAndKeyController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.board.OnItemFreed, [this](TileItemView& tile) {
        if (tile.Data()->SpecialTileType == SpecialTileType::Key && tile.Data()->IsOpen()) _field.seal();
        ActivateSoon(tile);
    });
    // Its lock may have come out of a bag only now.
    Listen(_field.board.OnItemsLeft, [this](const auto&) { Initialize(); });
}

void LockAndKeyController::Initialize() {
    for (const TilePtr& tile : Tiles().Tiles()) {
        ActivateSoon(ViewOf(tile));
        // The board was left while its key was on the way.
        const bool isChosen =
            tile->SpecialTileType == SpecialTileType::Lock && tile->SpecialTileVariation == ChosenLock;
        if (isChosen && !std::exchange(ViewOf(tile).TweenMove, true)) OpenLock(ViewOf(tile));
    }
}

void LockAndKeyController::ActivateSoon(TileItemView& tile) {
    if (tile.Data()->SpecialTileType != SpecialTileType::Key) return;
    Animations().DelayedCall(&tile, ActivationDelay,
                             Later(tile, [this](TileItemView& key) { ActivateKey(key); }));
}

void LockAndKeyController::ActivateKey(TileItemView& key) {
    const TilePtr lock = ChooseLock(Tiles(), *key.Data(), *_field.board.Engine().random);
    if (!lock) return;
    TileItemView& target = _field.board.ViewOf(*lock);
    target.TweenMove = true;  // it waits where it is
    _field.seal();
    _field.board.LetGo({key.Data()});
    key.Data()->State = TileItemState::MovingBoard;
    key.ShowState();
    PlaySound("sfx_key");
    SceneObject& object = key.Object();
    object.SetParent(&_field.board.CurrentGround());  // a belt or a lift would cut it off
    Animations().Scale(object, 1.25f, LiftTime)->SetEase(Ease::OutBack);
    Animations()
        .Move(object, target.Object().WorldPosition(), KeyFlightTime)
        ->SetDelay(LiftTime)
        ->SetEase(Ease::OutQuad)
        ->OnComplete(Later(target, [this, key = Ref(key)](TileItemView& opened) {
            if (key) key->Object().SetActive(false);
            OpenLock(opened);
        }));
}

void LockAndKeyController::OpenLock(TileItemView& lock) {
    Vibrate(VibrationTarget::KeyEnterLock);
    PlaySound("sfx_unlock");
    Animations().RotateBy(lock.Object(), 12, UnlockTime / 2);
    // A lift or a belt may carry it on meanwhile, which ends what moves its object. It leaves all the same.
    Animations()
        .Start(&lock, UnlockTime, {},
               [&lock](float progress) { lock.Object().SetLocalScale(lock.ScaleOnBoard() * (1 - progress)); })
        ->SetEase(Ease::InBack)
        ->OnComplete([] { Vibrate(VibrationTarget::LockDisappear); });
    Dismiss({lock.Data()}, UnlockTime);
}

}  // namespace vantrel
