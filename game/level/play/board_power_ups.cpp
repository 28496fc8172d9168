#include "game/level/play/board_power_ups.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "game/level/match/joker_rules.h"
#include "game/level/match/shuffle_rules.h"

namespace vantrel {

namespace {

constexpr int OutCount = 3;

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
        landed.Object().SetLocalScale(landed.ScaleOnBoard());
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

bool BoardPowerUps::CanTakeThreeOut() const {
    return _rack.Rules().MatchingTiles() - 3 * _rack.Rules().SetsCount() >= OutCount;
}

void BoardPowerUps::TakeThreeOut(std::function<void()> onDone) {
    std::vector<TilePtr> resting;
    for (const TilePtr& tile : _rack.Rules().Tiles()) {
        if (tile->State == TileItemState::Matching) resting.push_back(tile);
    }
    Forget();
    const size_t count = std::min<size_t>(resting.size(), OutCount);
    const auto left = std::make_shared<size_t>(count);
    for (size_t i = 0; i < count; ++i) {
        const TilePtr& tile = resting[resting.size() - 1 - i];
        tile->Position = {1 - 2 * static_cast<int>(i), OutRow};
        tile->Stacked = false;
        Return(tile, false, [left, onDone] {
            if (--*left == 0) onDone();
        });
    }
    if (count == 0) onDone();
}

bool BoardPowerUps::CanShuffle() const { return FindShuffled(_board.Current()).size() > 1; }

void BoardPowerUps::Shuffle(Random& random, std::function<void()> onDone) {
    const std::vector<TilePtr> movable = FindShuffled(_board.Current());
    Forget();
    _board.MoveFaces(movable, ExchangeFaces(movable, random));
    constexpr float seconds = 0.45f, spread = 0.25f;
    Tweens& tweens = *_board.Engine().tweens;
    for (size_t i = 0; i < movable.size(); ++i) {
        TileItemView& view = _board.ViewOf(*movable[i]);
        const float delay = spread * static_cast<float>(i) / static_cast<float>(movable.size());
        tweens.KillTarget(view.Object());
        tweens.MoveLocal(view.Object(), view.PlaceOnBoard(), seconds)
            ->SetEase(Ease::InOutCubic)
            ->SetDelay(delay);
        tweens.RotateBy(view.Object(), 360, seconds)->SetEase(Ease::InOutCubic)->SetDelay(delay);
    }
    tweens.DelayedCall(&_board, (seconds + spread) / 2, [this] {
        _board.Current().RecalculateExposed();
        _board.ShowAll();
    });
    tweens.DelayedCall(&_board, seconds + spread, std::move(onDone));
}

bool BoardPowerUps::CanCallJoker() const { return FindPair(_rack.Rules().Tiles()) != 0; }

void BoardPowerUps::CallJoker(std::function<void()> onDone) {
    constexpr float seconds = 0.4f, size = 1.6f;
    Forget();
    TileData joker;
    joker.SpecialTileType = SpecialTileType::Joker;
    const auto tile = std::make_shared<GameplayTileData>(--_jokerId, joker, 0);
    tile->State = TileItemState::MovingMatching;
    TileItemView& view = _board.CreateTile(tile);
    view.Object().SetLocalPosition({});
    view.Object().SetLocalScale(0);
    _board.Engine()
        .tweens->Scale(view.Object(), size, seconds)
        ->SetEase(Ease::OutBack)
        ->OnComplete([this, &view, onDone = std::move(onDone)] {
            _rack.AddTile(view);
            onDone();
        });
}

}  // namespace vantrel
