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
constexpr float LandingSpeed = 45, SlideSpeed = 16;
constexpr float FlightHeight = 0.35f;
constexpr int LongestRow = 6;    ///< matches in a row climb a scale
constexpr float PairHeight = 1;  ///< over the rack, where two halves meet
constexpr float LossTime = 0.4f, LossStrength = 0.16f;
constexpr double RowTime = 3;  ///< between two matches that still belong together

/// How far down a falling tile is: it sets off at once, and is fastest when it hits the rack.
float Fall(float progress) { return progress * (0.45f + 0.55f * progress); }

}  // namespace

void MatchController::OnCreate() { _restPosition = Object().LocalPosition(); }

void MatchController::SetLook(const PlayLook& look) {
    _look = look;
    _restPosition = {look._rackPlace.x, look._rackPlace.y, 0};
    Object().SetLocalPosition(_restPosition);
    _bar->SetSprite(look._rack);
    Engine().tweens->Fade(*_bar, 1, _barFadeInDuration)->SetDelay(_barFadeInDelay);
}

void MatchController::Prepare(int slotsCount) {
    _rack.Prepare(slotsCount);
    _isGameStarted = true;
    _matchesInARow = 0;
}

void MatchController::DestroyTiles() {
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

TileItemView& MatchController::ViewOf(const GameplayTileData& tile) const { return _boardView->ViewOf(tile); }

Vec3 MatchController::GetTilePosition(size_t index) {
    return {(static_cast<float>(index) - static_cast<float>(Rack::MaxMatchingSlots - 1) / 2) * SlotPitch, 0,
            0};
}

Vec3 MatchController::FreePlace() const {
    const Vec2 place = _tilesContainer->ToWorld(GetTilePosition(_rack.SlotOf(_rack.Tiles().size())).XY());
    return {place.x, place.y, 0};
}

void MatchController::TakeOver(TileItemView& tile, size_t index) {
    tile.Object().SetParent(_tilesContainer.Get());
    tile.ShedLooks();
    tile.ShowState();
    tile.TargetPosition = GetTilePosition(_rack.SlotOf(index));
}

void MatchController::AddTileInstantly(TileItemView& tile) {
    TakeOver(tile, _rack.AddTileInstantly(tile.Data()));
    tile.Object().SetLocalPosition(tile.TargetPosition);
    tile.Object().SetLocalScale(RestScale);
}

void MatchController::AddTile(TileItemView& tile) {
    TakeOver(tile, _rack.Add(tile.Data()));
    MoveTileToMatchBoard(tile);
    if (_tileFlyTrailEffects.empty()) return;
    const auto& trail = Engine().decoration->GetRandom(_tileFlyTrailEffects);
    _effectsContainer->Play(trail->Object().Name(), tile.Object().WorldPosition(), &tile.Object());
}

/// The tile goes up at once under the finger, and then down into the slot, faster and faster. The farther,
/// the longer, but never long.
void MatchController::MoveTileToMatchBoard(TileItemView& tile) {
    Tweens& tweens = *Engine().tweens;
    SceneObject& object = tile.Object();
    tweens.KillTarget(object);
    tile.TweenMove = true;
    const Vec3 from = object.LocalPosition(), way = tile.TargetPosition - from;
    const float scale = object.LocalScale().x;  // boards of the first levels are larger
    // The level waits for each tile, however slow a designer lets them fly.
    const float speed = std::max(_tileTweenSpeed, 1.0f);
    const float seconds = (std::hypot(way.x, way.y) + _distanceEffect) / speed;
    const auto flies = [view = Ref(tile)] { return view && view->TweenMove; };
    tweens
        .Start(&object, seconds, {},
               [flies, view = &tile, from, scale, gain = _tileScaleAmount - 1](float progress) {
                   if (!flies()) return;
                   const Vec3 to = view->TargetPosition;
                   const float height = std::sqrt(std::max(std::sin(progress * 3.14159f), 0.0f));
                   view->Object().SetLocalPosition(
                       {from.x + (to.x - from.x) * progress * (2 - progress),
                        from.y + (to.y - from.y) * Fall(progress) + height * FlightHeight, 0});
                   view->Object().SetLocalScale(Lerp(scale, RestScale, progress) + height * gain);
               })
        ->SetEase(Ease::Linear)
        ->OnComplete([this, flies, view = &tile] {
            if (!flies()) return;
            view->TweenMove = false;
            view->Object().SetLocalPosition(view->TargetPosition);
            view->Object().SetLocalScale(RestScale);
            if (view->Data()->State != TileItemState::MovingMatching) return;
            _effectsContainer->Play("land", view->Object().WorldPosition());
            Shake(_boardHitDuration, _boardHitStrength);
            Arrive(*view);
        });
}

void MatchController::Arrive(TileItemView& tile) {
    tile.Data()->State = TileItemState::Matching;
    tile.ShowState();
    tile.Land(RestScale);
    // A little higher with each of its kind, so that one hears a match coming.
    constexpr float pitches[] = {1, 9 / 8.0f, 5 / 4.0f};
    PlaySound("sfx_tile_rack", 0, pitches[std::min(_rack.CountAlike(*tile.Data()), 2)]);
    OnItemMoveComplete.Raise(tile);
}

void MatchController::Shake(float seconds, float strength) {
    Engine().tweens->KillTarget(Object());
    Object().SetLocalPosition(_restPosition);
    Engine().tweens->ShakeLocal(Object(), seconds, strength);
}

void MatchController::ReturnTile(TileItemView& tile, Vec3 worldPlace, std::function<void()> onArrived) {
    tile.TweenMove = true;
    tile.Data()->State = TileItemState::MovingBoard;
    tile.SetSpent(false);
    Engine().tweens->KillTarget(tile.Object());
    Engine().tweens->Scale(tile.Object(), tile.ScaleOnBoard() * _boardView->CurrentGround().LocalScale().x,
                           0.28f);
    _effectsContainer->Play("return", tile.Object().WorldPosition(), &tile.Object());
    Engine()
        .tweens->Move(tile.Object(), worldPlace, 0.28f)
        ->SetEase(Ease::InSine)
        ->OnComplete([this, view = &tile, onArrived] {
            view->TweenMove = false;
            _rack.Remove(*view->Data());
            PlaySound("sfx_tile_board");
            _effectsContainer->Play("returned", view->Object().WorldPosition());
            onArrived();
            OnItemMoveComplete.Raise(*view);
        });
}

void MatchController::OnUpdate() {
    if (!_isGameStarted) return;
    UpdateTilesPosition();
    for (const auto& triple : _rack.TakeTriples())
        PlayMatch(triple, ViewOf(*triple[1]).Object().LocalPosition());
    for (const auto& pair : _rack.TakeYinYangPairs()) {
        const auto placeOf = [&](size_t half) { return ViewOf(*pair[half]).Object().LocalPosition(); };
        PlayMatch(pair, Lerp(placeOf(0), placeOf(1), 0.5f) + Vec3{0, PairHeight, 0});
    }
    if (const auto gone = _rack.RemoveMatchedTiles(); !gone.empty()) {
        for (const TilePtr& tile : gone) ViewOf(*tile).Object().SetActive(false);
        OnItemsDestroyed.Raise();
    }
    OnUpdated.Raise();
}

void MatchController::ShowLoss() {
    constexpr float interval = 0.04f, jostleTime = 0.25f;
    Shake(LossTime, LossStrength);
    Tweens& tweens = *Engine().tweens;
    float delay = 0.15f;  // the last one has just landed
    for (const TilePtr& tile : _rack.Tiles()) {
        TileItemView& view = ViewOf(*tile);
        tweens.PunchScale(view.Object(), {0.1f, -0.1f}, jostleTime, 3)->SetDelay(delay += interval);
        tweens.DelayedCall(&view, delay, [&view] { view.SetSpent(true); });
    }
}

void MatchController::ContinuePlay() {
    for (const TilePtr& tile : _rack.Tiles()) ViewOf(*tile).SetSpent(false);
}

void MatchController::Celebrate() {
    constexpr float hopTime = 0.35f;
    _effectsContainer->Play("win", Object().WorldPosition());
    Engine().tweens->PunchScale(_bar->Object(), {0.06f, -0.1f}, hopTime, 3);
}

/// A tile that does not fly slides to its slot: fast at first, then gently. One that is still on its way into
/// the rack does not slow down.
void MatchController::UpdateTilesPosition() {
    const float seconds = Engine().clock->Delta(), step = std::min(1.0f, seconds * SlideSpeed);
    for (size_t i = _rack.Tiles().size(); i-- > 0;) {
        if (i >= _rack.Tiles().size()) continue;  // whoever heard of an arrival has taken tiles out
        const GameplayTileData& tile = *_rack.Tiles()[i];
        TileItemView& view = ViewOf(tile);
        if (tile.State >= TileItemState::ThreeMatched || tile.State == TileItemState::MovingBoard) continue;
        const Vec3 slot = GetTilePosition(_rack.SlotOf(i));
        if (view.TargetPosition != slot) view.TweenMove = false;  // it slides the rest of the way
        view.TargetPosition = slot;
        if (view.TweenMove) continue;
        const Vec3 place = view.Object().LocalPosition(), way = view.TargetPosition - place;
        const float distance = std::hypot(way.x, way.y);
        const bool isArriving = tile.State == TileItemState::MovingMatching;
        const bool isThere = distance <= (isArriving ? seconds * LandingSpeed : 0.02f);
        if (isThere && place == view.TargetPosition && !isArriving) continue;
        const float share = isArriving && !isThere ? seconds * LandingSpeed / distance : step;
        view.Object().SetLocalPosition(isThere ? view.TargetPosition : place + way * share);
        view.Object().SetLocalScale(view.Object().LocalScale() +
                                    (Vec2{RestScale, RestScale} - view.Object().LocalScale()) * share);
        if (isThere && isArriving) Arrive(view);
    }
}

void MatchController::PlayMatch(std::span<const TilePtr> tiles, Vec3 place) {
    Tweens& tweens = *Engine().tweens;
    const bool isLast = _boardView->Current().IsEmpty(), isTriple = tiles.size() == 3;
    const bool isCut = isTriple && _look && _look->_cutsTiles && tiles[0]->IsPlain();
    const float time = isTriple ? _matchThreeAnimationTime : _yinYangMatchTime;
    const float seconds = isLast && isTriple ? time * 2 : time, shrinkTime = time / 2;
    if (isCut) place.y += _matchVerticalOffset;
    for (const TilePtr& tile : tiles) {
        TileItemView& view = ViewOf(*tile);
        SceneObject& object = view.Object();
        tweens.KillTarget(object);
        view.ShowState();
        if (isLast && isTriple && tile != tiles[1]) {
            tweens.RotateBy(object, 180, seconds)->SetEase(_lastMatchEase);
            tweens.JumpLocal(object, place, _lastMatchJumpPower, seconds)->SetEase(_lastMatchEase);
        } else {
            tweens.MoveLocal(object, place, seconds)->SetEase(Ease::InBack);
        }
        tweens.Scale(object, _matchThreeUpScale, seconds)
            ->SetEase(Ease::OutQuad)
            ->OnComplete([&tweens, tile, &object, isCut, shrinkTime, down = _matchThreeDownScale] {
                if (isCut) {  // its halves take over
                    tile->State = TileItemState::Destroying;
                    return;
                }
                tweens.Scale(object, down, shrinkTime)->SetEase(Ease::InQuad)->OnComplete([tile] {
                    tile->State = TileItemState::Destroying;
                });
            });
    }
    const double now = Engine().clock->Time();
    const bool isInRow = now - _lastMatchTime < RowTime;
    // After the highest sound, the last two take turns.
    if (_matchesInARow == LongestRow && isInRow) _matchesInARow -= 2;
    _matchesInARow = isInRow ? _matchesInARow + 1 : 1;
    _lastMatchTime = now;
    const Vec2 meeting = _tilesContainer->ToWorld(place.XY());
    TileItemView& middle = ViewOf(*tiles[1]);
    tweens.DelayedCall(&middle, seconds,
                       [this, &middle, burst = Vec3{meeting.x, meeting.y, 0}, row = _matchesInARow] {
                           PlayBurst(middle, burst, row);
                       });
    OnItemsMatched.Raise(middle);
}

void MatchController::PlayBurst(const TileItemView& tile, Vec3 place, int matchesInARow) {
    Shake(_boardMatchDuration, _boardMatchStrength);
    const SpecialTileType kind = tile.Data()->SpecialTileType;
    if (_look && _look->_cutsTiles && tile.Data()->IsPlain()) {
        constexpr float cuts[] = {-24, 0, 24};  // degrees
        OneShotAnimationView& halves = _effectsContainer->Play("sliced", place);
        halves.SetIcon(tile.Icon());
        halves.Object().SetLocalRotation(Engine().random->GetRandom(cuts));
        return PlaySound("sfx_slice");
    }
    constexpr float growth = 0.07f;  // of the light, from one to the next
    _effectsContainer->Play(kind == SpecialTileType::Fire ? "fire" : "burst", place)
        .Object()
        .SetLocalScale(1 + growth * static_cast<float>(matchesInARow - 1));
    if (!_look || !_look->_cutsTiles) Vibrate(VibrationTarget::TileMatch);
    if (kind == SpecialTileType::Time) return PlaySound("sfx_match_time");
    PlaySound("sfx_match_" + std::to_string(matchesInARow));
}

}  // namespace vantrel
