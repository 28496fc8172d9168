#include "game/level/play/board_power_ups.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "game/level/match/joker_rules.h"
#include "game/level/match/shuffle_rules.h"

namespace vantrel {

namespace {

constexpr size_t OutCount = 3;

/// Once around the middle of the board, closer to it on the way, and down where the tile belongs now: who
/// stays comes back to where he was.
void Whirl(TileItemView& tile, float seconds) {
    constexpr float round = 2 * std::numbers::pi_v<float>, closeness = 0.45f;
    const Vec3 from = tile.Object().LocalPosition(), to = tile.PlaceOnBoard();
    const float start = std::atan2(from.y, from.x), startRadius = std::hypot(from.x, from.y),
                radius = std::hypot(to.x, to.y),
                turn = std::remainder(std::atan2(to.y, to.x) - start, round) - round;
    Tweens& tweens = *tile.Engine().tweens;
    tile.HoldStill();
    tweens
        .Start(&tile.Object(), seconds, {},
               [=, &tile](float progress) {
                   if (progress == 1) return tile.Object().SetLocalPosition(to);
                   const float angle = start + turn * progress,
                               distance = Lerp(startRadius, radius, progress) *
                                          (1 - closeness * std::sin(progress * std::numbers::pi_v<float>));
                   tile.Object().SetLocalPosition(
                       {std::cos(angle) * distance, std::sin(angle) * distance, to.z});
               })
        ->SetEase(Ease::InOutCubic);
}

}  // namespace

bool BoardPowerUps::CanUndo() const {
    if (_taken.empty()) return false;
    const GameplayTileData& last = *_taken.back().tile;
    const bool isInRack =
        last.State == TileItemState::MovingMatching || last.State == TileItemState::Matching;
    return isInRack && _rack.Rules().GetTileIndex(last) >= 0;
}

void BoardPowerUps::Return(const TilePtr& tile, bool keepsLayer, std::function<void()> onDone) {
    TileItemView& view = _board.ViewOf(*tile);
    const Vec2 place = _board.CurrentContainer().ToWorld(view.PlaceOnBoard().XY());
    _rack.ReturnTile(view, {place.x, place.y, 0}, [this, tile, keepsLayer, onDone] {
        _board.AddTile(tile, keepsLayer);
        TileItemView& landed = _board.ViewOf(*tile);
        landed.Object().SetLocalPosition(landed.PlaceOnBoard());
        landed.Land(landed.ScaleOnBoard());
        onDone();
    });
}

void BoardPowerUps::Undo(std::function<void()> onDone) {
    const Taken last = _taken.back();
    _taken.pop_back();
    last.tile->Position = last.position;
    last.tile->Layer = last.layer;
    Return(last.tile, true, std::move(onDone));
}

bool BoardPowerUps::CanTakeThreeOut() const { return _rack.Rules().LeftOver().size() >= OutCount; }

void BoardPowerUps::TakeThreeOut(std::function<void()> onDone) {
    const std::vector<TilePtr> resting = _rack.Rules().LeftOver();
    Forget();
    const size_t count = std::min(resting.size(), OutCount);
    const auto left = std::make_shared<size_t>(count);
    for (size_t i = 0; i < count; ++i) {
        const TilePtr& tile = resting[resting.size() - 1 - i];
        tile->Position = {1 - 2 * static_cast<int>(i), OutRow};
        tile->Stacked = false;
        tile->TileSize = TileSize;
        Return(tile, false, [left, onDone] {
            if (--*left == 0) onDone();
        });
    }
    if (count == 0) onDone();
}

std::vector<TilePtr> BoardPowerUps::FindMovable() const {
    std::vector<TilePtr> movable = FindShuffled(_board.Current());
    std::erase_if(movable, [this](const TilePtr& tile) { return _board.ViewOf(*tile).TweenMove; });
    return movable;
}

bool BoardPowerUps::CanShuffle() const { return FindMovable().size() > 1; }

void BoardPowerUps::Shuffle(Random& random, std::function<void()> onDone) {
    const std::vector<TilePtr> movable = FindMovable();
    Forget();
    _board.MoveFaces(movable, ExchangeFaces(movable, random));
    constexpr float seconds = 1.1f;
    _rack.Effects().Play("shuffle", _board.CurrentContainer().WorldPosition());
    for (const TilePtr& tile : _board.Current().Tiles()) {
        const bool isMovable = std::find(movable.begin(), movable.end(), tile) != movable.end();
        const bool isAlone = !tile->IsMember() && tile->CarriedTiles.empty();
        if ((!isMovable && !isAlone) || _board.ViewOf(*tile).TweenMove) continue;
        // Belts and lifts don't cut off who flies out.
        _board.ViewOf(*tile).Object().SetParent(&_board.CurrentContainer());
        Whirl(_board.ViewOf(*tile), seconds);
    }
    Tweens& tweens = *_board.Engine().tweens;
    tweens.DelayedCall(&_board, seconds / 2, [this] {
        _board.Current().RecalculateExposed();
        _board.ShowAll();
    });
    tweens.DelayedCall(&_board, seconds, std::move(onDone));
}

bool BoardPowerUps::CanCallJoker() const { return FindPair(_rack.Rules().Tiles()) != 0; }

void BoardPowerUps::CallJoker(std::function<void(TileItemView&)> onThere) {
    constexpr float seconds = 0.4f, size = 1.6f;
    Forget();
    TileData joker;
    joker.SpecialTileType = SpecialTileType::Joker;
    const auto tile = std::make_shared<GameplayTileData>(--_jokerId, joker, 0);
    tile->State = TileItemState::MovingMatching;
    TileItemView& view = _board.CreateTile(tile);
    _rack.Effects().Play("joker", _rack.FreePlace());
    view.Object().SetLocalPosition({});
    view.Object().SetLocalScale(0);
    _board.Engine()
        .tweens->Scale(view.Object(), size, seconds)
        ->SetEase(Ease::OutBack)
        ->OnComplete([&view, onThere = std::move(onThere)] { onThere(view); });
}

}  // namespace vantrel
