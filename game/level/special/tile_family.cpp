#include "game/level/special/tile_family.h"

#include "engine/views/view_files.h"
#include "game/level/special/hammer_tile_view.h"

namespace vantrel {

std::shared_ptr<const void> TileFamily::Work() {
    std::shared_ptr<const void> work = _work.lock();
    if (!work) _work = work = std::make_shared<char>();
    return work;
}

SceneObject* TileFamily::CreateOnBoard(std::string_view view) const {
    BoardView& board = _field.board;
    return board.Engine().views->Create(board.GetScene(), view, &board.CurrentContainer());
}

void TileFamily::FlyAcross(SceneObject& object, Vec2 target, float height, float seconds, Ease ease,
                           std::function<void()> onLanded) {
    Animations()
        .JumpLocal(object, _field.board.CurrentContainer().ToLocal(target), height, seconds)
        ->SetEase(ease)
        ->OnComplete([&object, onLanded = std::move(onLanded)] {
            object.Destroy();
            onLanded();
        });
}

void TileFamily::PlayHammerAnimation(TileItemView& matched, Vec3 target, std::function<void()> onHit) {
    constexpr float raised = 50, lowered = -35;  // degrees
    SceneObject* look = matched.GetTileEffect(matched.Data()->SpecialTileType);
    if (!look) return onHit();
    const auto& motion = MotionOf<HammerTileView>(look);
    SceneObject& board = _field.board.CurrentContainer();
    SceneObject& tool = look->Find("tool")->Copy(&board);
    tool.Add<SortingGroup>().SetSorting(SortingLayer::Default, StrikeOrder);
    tool.SetWorldPosition(matched.Object().WorldPosition());
    tool.SetLocalScale(1);
    const Vec2 place = board.ToLocal(target.XY() + Vec2{0.5f, 0.35f});  // it strikes with its head
    const auto sequence = Animations().NewSequence(&tool);
    sequence->AppendInterval(motion._moveDelay);
    sequence->Append(Animations().JumpLocal(tool, place, motion._curveMove, motion._moveTime));
    sequence->Join(Animations().Rotate(tool, raised, motion._moveTime));
    sequence->Append(Animations().Rotate(tool, lowered, motion._hitDelay)->SetEase(Ease::InQuad));
    sequence->AppendCallback([family = Ref<TileFamily>(*this), onHit = std::move(onHit), work = Work()] {
        if (family) onHit();
    });
    sequence->Append(Animations().Scale(tool, 0, motion._disableAtTargetDelay)->SetEase(Ease::InBack));
    sequence->OnComplete([&tool] { tool.Destroy(); });
}

void TileFamily::KeepFromTouch(TileItemView& tile, float seconds) {
    tile.Object().Get<TouchArea>()->SetTakesTouches(false);
    Animations().DelayedCall(&tile, seconds, [&tile] { tile.ShowState(); });
}

void TileFamily::Dismiss(const std::vector<TilePtr>& tiles, float delay) {
    for (const TilePtr& tile : tiles) ViewOf(tile).TweenMove = true;  // no shuffle takes their places
    TileItemView& first = ViewOf(tiles[0]);
    Animations().DelayedCall(&first, delay, Later(first, [this, tiles](TileItemView&) {
        for (const TilePtr& tile : tiles) ViewOf(tile).Object().SetActive(false);
        _field.board.LetGo(tiles);
    }));
}

void TileFamily::PlayIntroAnim(TileItemView& tile, std::function<void()> onLanded) {
    const auto rise = Later(tile, [this, onLanded](TileItemView& shown) { Rise(shown, onLanded); });
    _turn.Ask(Service<StageService>(), StageRole::Show, rise, [this] { _rising->Complete(); });
}

void TileFamily::Rise(TileItemView& tile, const std::function<void()>& onLanded) {
    constexpr float riseTime = 0.3f, restTime = 0.2f, fallTime = 0.2f, size = 1.25f;
    SceneObject& object = tile.Object();
    const Vec2 usual = object.LocalScale();
    const float shade = tile.Shade();
    tile.SetShade(0);
    object.Get<SortingGroup>()->SetSorting(SortingLayer::Default, StrikeOrder);
    object.SetLocalScale(0);
    object.SetActive(true);
    PlaySound("sfx_reveal");
    _rising = Animations().NewSequence(&object);
    _rising->Append(Animations().Scale(object, usual * size, riseTime)->SetEase(Ease::OutBack));
    _rising->AppendInterval(restTime);
    _rising->Append(Animations().Scale(object, usual, fallTime)->SetEase(Ease::InCubic));
    _rising->OnComplete(Later(tile, [this, onLanded, shade](TileItemView& landed) {
        landed.SetShade(shade);
        landed.ShowState();
        _turn.End();
        onLanded();
    }));
}

void TileFamily::RemoveTileEffect(TileItemView& tile, SpecialTileEffect effect) {
    if (SceneObject* look = tile.Look(effect)) look->Destroy();
    _field.board.TellFreed(tile);
    _field.board.OnChanged.Raise();
}

}  // namespace vantrel
