#include "game/level/play/match_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/tweens.h"
#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/level/play/board_view.h"

namespace vantrel {

namespace {

constexpr float SlotPitch = 1.42f, RestScale = 0.93f;
constexpr float TileSpeed = 30, FlightStart = 0.5f, SlideSpeed = 16;
constexpr float FlightScale = 1.22f;
constexpr float MatchTime = 0.2f, UpScale = 1.12f;
constexpr float PairHeight = 1;  ///< over the rack, where two halves meet
constexpr float CutHeight = 1.7f, LastJump = 1, VibrationDelay = 0.25f;
constexpr float HitTime = 0.12f, HitStrength = 0.05f;
constexpr float LossTime = 0.4f, LossStrength = 0.16f;
constexpr double RowTime = 3;  ///< between two matches that still belong together

}  // namespace

void MatchController::OnCreate() { _restPosition = Object().LocalPosition(); }

void MatchController::SetLook(const PlayLook& look) {
    constexpr float fadeInDelay = 0.5f, fadeInTime = 0.2f;
    _look = look;
    _restPosition = {look._rackPlace.x, look._rackPlace.y, 0};
    Object().SetLocalPosition(_restPosition);
    _bar->SetSprite(look._rack);
    Engine().tweens->Fade(*_bar, 1, fadeInTime)->SetDelay(fadeInDelay);
}

void MatchController::Prepare(int slotsCount) {
    _rack.Prepare(slotsCount);
    _isGameStarted = true;
    _isGameOver = false;
    _matchesInARow = 0;
}

void MatchController::Clear() {
    for (const TilePtr& tile : _rack.Tiles()) ViewOf(*tile).Object().SetActive(false);
    Prepare(_rack.SlotsCount());
}

void MatchController::AddLockedTiles(int slotsCount) {
    for (const auto& marker : std::exchange(_lockedTiles, {})) marker->Destroy();
    for (int slot = slotsCount; slot < Rack::MaxMatchingSlots; ++slot) {
        SceneObject& marker = _lockedTileItem->Copy(_tilesContainer.Get());
        marker.SetLocalPosition(GetTilePosition(static_cast<size_t>(slot)));
        marker.SetActive(true);
        _lockedTiles.emplace_back(marker);
    }
}

TileItemView& MatchController::ViewOf(const GameplayTileData& tile) const { return _board->ViewOf(tile); }

Vec3 MatchController::GetTilePosition(size_t index) {
    return {(static_cast<float>(index) - static_cast<float>(Rack::MaxMatchingSlots - 1) / 2) * SlotPitch, 0,
            0};
}

Vec3 MatchController::FreePlace() const {
    const Vec2 place = _tilesContainer->ToWorld(GetTilePosition(_rack.SlotOf(_rack.Tiles().size())).XY());
    return {place.x, place.y, 0};
}

void MatchController::AddTile(TileItemView& tile) {
    const size_t index = _rack.Add(tile.Data());
    tile.Object().SetParent(_tilesContainer.Get());
    tile.ShedLooks();
    tile.ShowState();
    for (size_t i = index; i < _rack.Tiles().size(); ++i) {
        if (_rack.Tiles()[i]->State == TileItemState::MovingBoard) continue;
        TileItemView& moved = ViewOf(*_rack.Tiles()[i]);
        const Vec3 target = GetTilePosition(_rack.SlotOf(i));
        if (moved.TargetPosition != target)
            moved.TweenMove = false;  // its slot has moved: it slides the rest of the way
        moved.TargetPosition = target;
    }
    FlyIn(tile);
    _effects->Play("trail", tile.Object().WorldPosition(), &tile.Object());
}

/// Up from the board and down into the slot, in a light arc. The farther, the longer, but never long.
void MatchController::FlyIn(TileItemView& tile) {
    Tweens& tweens = *Engine().tweens;
    SceneObject& object = tile.Object();
    tweens.KillTarget(object);
    tile.TweenMove = true;
    const Vec3 from = object.LocalPosition(), way = tile.TargetPosition - from;
    const float scale = object.LocalScale().x;  // boards of the first levels are larger
    const float seconds = (std::hypot(way.x, way.y) + FlightStart) / TileSpeed;
    const auto flies = [view = Ref(tile)] { return view && view->TweenMove; };
    tweens
        .Start(&object, seconds, {},
               [flies, view = &tile, from, scale](float progress) {
                   if (!flies()) return;
                   const Vec3 to = view->TargetPosition;
                   const float arc = std::sin(progress * 3.14159f);
                   view->Object().SetLocalPosition(
                       {from.x + (to.x - from.x) * progress * (2 - progress),
                        from.y + (to.y - from.y) * progress * progress + arc * 0.35f, 0});
                   view->Object().SetLocalScale(Lerp(scale, RestScale, progress) + arc * (FlightScale - 1));
               })
        ->SetEase(Ease::OutSine)
        ->OnComplete([this, flies, view = &tile] {
            if (!flies()) return;
            view->TweenMove = false;
            view->Object().SetLocalPosition(view->TargetPosition);
            view->Object().SetLocalScale(RestScale);
            if (view->Data()->State != TileItemState::MovingMatching) return;
            view->Data()->State = TileItemState::Matching;
            view->ShowState();
            PlaySound("sfx_tile_rack");
            _effects->Play("land", view->Object().WorldPosition());
            Shake(HitTime, HitStrength);
            OnItemMoveComplete.Raise(*view);
        });
}

void MatchController::Shake(float seconds, float strength) {
    Engine().tweens->KillTarget(Object());
    Object().SetLocalPosition(_restPosition);
    Engine().tweens->ShakeLocal(Object(), seconds, strength);
}

void MatchController::ReturnTile(TileItemView& tile, Vec3 worldPlace, std::function<void()> onArrived) {
    tile.TweenMove = true;
    tile.Data()->State = TileItemState::MovingBoard;
    tile.ShowState();
    Engine().tweens->KillTarget(tile.Object());
    Engine().tweens->Scale(tile.Object(), tile.ScaleOnBoard(), 0.28f);
    _effects->Play("return", tile.Object().WorldPosition(), &tile.Object());
    Engine()
        .tweens->Move(tile.Object(), worldPlace, 0.28f)
        ->SetEase(Ease::InOutSine)
        ->OnComplete([this, view = &tile, onArrived] {
            view->TweenMove = false;
            _rack.Remove(*view->Data());
            PlaySound("sfx_tile_board");
            _effects->Play("returned", view->Object().WorldPosition());
            onArrived();
            OnItemMoveComplete.Raise(*view);
        });
}

void MatchController::OnUpdate() {
    if (!_isGameStarted || _isGameOver) return;
    SlideTiles();
    for (const auto& triple : _rack.TakeTriples())
        PlayMatch(triple, ViewOf(*triple[1]).Object().LocalPosition());
    for (const auto& pair : _rack.TakeYinYangPairs()) {
        const auto placeOf = [&](size_t half) { return ViewOf(*pair[half]).Object().LocalPosition(); };
        PlayMatch(pair, Lerp(placeOf(0), placeOf(1), 0.5f) + Vec3{0, PairHeight, 0});
    }
    if (const auto gone = _rack.RemoveDestroyed(); !gone.empty()) {
        for (const TilePtr& tile : gone) ViewOf(*tile).Object().SetActive(false);
        OnItemsDestroyed.Raise();
    }
    if (_rack.IsLost()) {
        Shake(LossTime, LossStrength);
        OnNoMoreSlots.Raise();
        _isGameOver = true;
    }
}

/// Whoever does not fly goes to the slot that is his now: fast at first, then gently.
void MatchController::SlideTiles() {
    const float step = std::min(1.0f, Engine().clock->Delta() * SlideSpeed);
    for (size_t i = _rack.Tiles().size(); i-- > 0;) {
        const GameplayTileData& tile = *_rack.Tiles()[i];
        TileItemView& view = ViewOf(tile);
        if (tile.State >= TileItemState::ThreeMatched || tile.State == TileItemState::MovingBoard) continue;
        view.TargetPosition = GetTilePosition(_rack.SlotOf(i));
        if (view.TweenMove) continue;
        const Vec3 place = view.Object().LocalPosition(), way = view.TargetPosition - place;
        const bool isThere = std::hypot(way.x, way.y) < 0.02f;
        if (isThere && place == view.TargetPosition && tile.State == TileItemState::Matching) continue;
        view.Object().SetLocalPosition(isThere ? view.TargetPosition : place + way * step);
        view.Object().SetLocalScale(view.Object().LocalScale() +
                                    (Vec2{RestScale, RestScale} - view.Object().LocalScale()) * step);
        if (!isThere || tile.State != TileItemState::MovingMatching) continue;
        view.Object().SetLocalScale(RestScale);
        view.Data()->State = TileItemState::Matching;
        view.ShowState();
        OnItemMoveComplete.Raise(view);
    }
}

void MatchController::PlayMatch(std::span<const TilePtr> tiles, Vec3 place) {
    Tweens& tweens = *Engine().tweens;
    const bool isLast = _board->Current().IsEmpty(), isTriple = tiles.size() == 3;
    const bool isCut = isTriple && _look && _look->_cutsTiles && tiles[0]->IsPlain();
    const float seconds = isLast ? MatchTime * 2 : MatchTime;
    if (isCut) place.y += CutHeight;
    for (const TilePtr& tile : tiles) {
        TileItemView& view = ViewOf(*tile);
        SceneObject& object = view.Object();
        tweens.KillTarget(object);
        view.ShowState();
        if (isLast && isTriple && tile != tiles[1]) {
            tweens.RotateBy(object, 180, seconds);
            tweens.JumpLocal(object, place, LastJump, seconds);
        } else {
            tweens.MoveLocal(object, place, seconds)->SetEase(Ease::InBack);
        }
        tweens.Scale(object, UpScale, seconds)
            ->SetEase(Ease::OutQuad)
            ->OnComplete([&tweens, tile, &object, seconds, isCut] {
                if (isCut) {  // its halves take over
                    tile->State = TileItemState::Destroying;
                    return;
                }
                tweens.Scale(object, 0.01f, seconds * 0.7f)->SetEase(Ease::InBack)->OnComplete([tile] {
                    tile->State = TileItemState::Destroying;
                });
            });
    }
    const double now = Engine().clock->Time();
    _matchesInARow = now - _lastMatchTime < RowTime ? std::min(_matchesInARow + 1, 3) : 1;
    _lastMatchTime = now;
    const Vec2 meeting = _tilesContainer->ToWorld(place.XY());
    tweens.DelayedCall(this, seconds,
                       [this, tile = tiles[1], burst = Vec3{meeting.x, meeting.y, 0}, row = _matchesInARow] {
                           PlayBurst(tile, burst, row);
                       });
    if (!_look || !_look->_cutsTiles)
        tweens.DelayedCall(this, VibrationDelay, [] { Vibrate(VibrationTarget::TileMatch); });
    OnItemsMatched.Raise(ViewOf(*tiles[1]));
}

void MatchController::PlayBurst(const TilePtr& tile, Vec3 place, int matchesInARow) {
    if (_look && _look->_cutsTiles && tile->IsPlain()) {
        constexpr float cuts[] = {-24, 0, 24};  // degrees
        OneShotEffect& halves = _effects->Play("sliced", place);
        halves.SetIcon(ViewOf(*tile).Icon());
        halves.Object().SetLocalRotation(Engine().random->OneOf(cuts));
        return PlaySound("sfx_slice");
    }
    _effects->Play(tile->SpecialTileType == SpecialTileType::Fire ? "fire" : "burst", place);
    PlaySound(tile->SpecialTileType == SpecialTileType::Time ? "sfx_match_time"
                                                             : "sfx_match_" + std::to_string(matchesInARow));
}

}  // namespace vantrel
