#include "game/level/special/puzzle_controller.h"

#include "game/ground/debug/debug_features.h"
#include "game/level/special/ftue_feature.h"
#include "game/level/special/puzzle_tile_view.h"

namespace vantrel {

namespace {

constexpr int Front = 2000;  ///< over the rack and everything in it

}  // namespace

PuzzleController::PuzzleController(const PlayedBoard& field) : TileFamily(field) {
    Listen(_field.board.OnItemFreed, [this](TileItemView& tile) {
        if (&tile == _puzzleTile.Get() && !_turn.IsAsked()) DisplayCollectAnim();
    });
}

void PuzzleController::Initialize() {
    _turn.End();
    _puzzleTile = {};
    for (const TilePtr& tile : Tiles().Tiles()) {
        if (tile->SpecialTileType == SpecialTileType::Puzzle) _puzzleTile = ViewOf(tile);
    }
    if (!_puzzleTile) return;
    if (Feature<DebugSkipAnimationFeature>().Skips(DebugSkip::SkipGameplayAnimations)) return OnAppeared();
    PlayIntroAnim(*_puzzleTile, [this] { OnAppeared(); });
}

/// Where nothing covers it, it flies off at once, or as soon as the player has read what it is.
void PuzzleController::OnAppeared() {
    if (!_puzzleTile) return;
    _puzzleTile->Object().SetActive(true);
    const auto collect = Later(*_puzzleTile, [this](TileItemView& tile) {
        if (&tile == _puzzleTile.Get() && tile.Data()->State == TileItemState::Exposed) DisplayCollectAnim();
    });
    if (!Feature<FTUEFeature>().TryShowUnlockMechanicsPopup(SpecialTileType::Puzzle,
                                                            PopupDisplayMode::Regular, collect))
        collect();
}

/// The piece leaves the board only when it has arrived, so that the level waits for that.
void PuzzleController::DisplayCollectAnim() {
    constexpr float delay = 0.2f, growTime = 0.45f, joyTime = 0.35f, leaveTime = 0.25f;
    constexpr float size = 1.35f, sizeAtEnd = 0.33f;
    TileItemView& tile = *std::exchange(_puzzleTile, {});
    tile.TweenMove = true;
    const auto& motion = MotionOf<PuzzleTileView>(tile.GetTileEffect(SpecialTileType::Puzzle));
    SceneObject& object = tile.Object();
    const Vec2 usual = object.LocalScale();
    object.Get<SortingGroup>()->SetSorting(SortingLayer::Default, Front);
    object.Get<TouchArea>()->SetTakesTouches(false);  // it flies over tiles that the player wants
    PlaySound("sfx_star");
    SceneObject& target = *CreateOnBoard("PuzzleAnimationEffect");
    target.SetLocalScale(0);
    Animations().Scale(target, 1, growTime)->SetEase(Ease::OutBack)->SetDelay(delay);
    const auto sequence = Animations().NewSequence(&object);
    sequence->Append(
        Animations().Scale(object, usual * size, growTime)->SetEase(Ease::OutBack)->SetDelay(delay));
    const Vec2 place = _field.board.CurrentGround().ToLocal(target.WorldPosition().XY());
    sequence->Append(Animations()
                         .JumpLocal(object, place, motion._puzzleJumpPower, motion._puzzleMoveTime)
                         ->SetEase(Ease::InCubic));
    sequence->Join(Animations().Scale(object, usual * sizeAtEnd, motion._puzzleMoveTime));
    sequence->OnComplete(Later(tile, [this, &target](TileItemView& gone) {
        Vibrate(VibrationTarget::PuzzlePieceCollect);
        PlaySound("sfx_unlock");
        Animations().PunchScale(target, {0.3f, 0.3f}, joyTime, 2);
        Animations().Scale(target, 0, leaveTime)->SetDelay(joyTime)->OnComplete([&target] {
            target.Destroy();
        });
        Animations().Scale(gone.Object(), 0, leaveTime)->SetDelay(joyTime);
        Dismiss({gone.Data()}, joyTime + leaveTime);
    }));
}

}  // namespace vantrel
