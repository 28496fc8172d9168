#include "game/level/play/board_power_ups.h"

#include <algorithm>

#include "engine/animation/tweens.h"
#include "engine/base/contains.h"
#include "engine/scene/scene.h"
#include "framework/platform/feedback.h"
#include "game/level/match/joker_rules.h"
#include "game/level/match/shuffle_rules.h"

namespace vantrel {

namespace {

constexpr size_t OutCount = 3;

struct PowerUp {
    ItemType kind;
    const char* sound;
    bool (BoardPowerUps::*isUseful)() const;
    void (BoardPowerUps::*use)(std::function<void()> onDone);
};
constexpr PowerUp AllPowerUps[] = {
    {ItemType::UndoPowerUp, "sfx_undo", &BoardPowerUps::CanUndo, &BoardPowerUps::Undo},
    {ItemType::ThreeOutPowerUp, "sfx_three_out", &BoardPowerUps::CanTakeThreeOut,
     &BoardPowerUps::TakeThreeOut},
    {ItemType::ShufflePowerUp, "sfx_shuffle", &BoardPowerUps::CanShuffle, &BoardPowerUps::Shuffle},
    {ItemType::JokerPowerUp, "sfx_joker_beam", &BoardPowerUps::CanCallJoker, &BoardPowerUps::CallJoker},
};

const PowerUp& Find(ItemType kind) { return *std::ranges::find(AllPowerUps, kind, &PowerUp::kind); }

void Show(const std::vector<WhirlingTile>& tiles, float spins) {
    for (const auto& [tile, way] : tiles) {
        const Vec2 place = way.At(spins);
        tile->Object().SetLocalPosition({place.x, place.y, tile->CalculatePositionOnGrid().z});
    }
}

}  // namespace

bool BoardPowerUps::CanUse(ItemType powerUp) const { return (this->*Find(powerUp).isUseful)(); }

void BoardPowerUps::Use(ItemType powerUp, std::function<void()> onDone) {
    const PowerUp& used = Find(powerUp);
    PlaySound(used.sound);
    (this->*used.use)(std::move(onDone));
}

bool BoardPowerUps::CanUndo() const {
    if (_lastTiles.empty()) return false;
    const GameplayTileData& last = *_lastTiles.back().tile;
    const bool isInRack =
        last.State == TileItemState::MovingMatching || last.State == TileItemState::Matching;
    return isInRack && _matchController.Rules().GetTileIndex(last) >= 0;
}

void BoardPowerUps::Return(const TilePtr& tile, bool keepsLayer, std::function<void()> onDone) {
    TileItemView& view = _boardView.ViewOf(*tile);
    const Vec2 place = _boardView.CurrentGround().ToWorld(_boardView.PlaceOf(view).XY());
    _matchController.ReturnTile(view, {place.x, place.y, 0}, [this, tile, keepsLayer, onDone] {
        _boardView.AddTileItem(tile, keepsLayer);
        TileItemView& landed = _boardView.ViewOf(*tile);
        landed.Object().SetLocalPosition(_boardView.PlaceOf(landed));
        landed.Land(landed.ScaleOnBoard());
        onDone();
    });
}

void BoardPowerUps::Undo(std::function<void()> onDone) {
    const Taken last = _lastTiles.back();
    _lastTiles.pop_back();
    last.tile->Position = last.position;
    last.tile->Layer = last.layer;
    Return(last.tile, true, std::move(onDone));
}

bool BoardPowerUps::CanTakeThreeOut() const {
    const bool areSomeLeaving =
        std::ranges::any_of(_matchController.Rules().Tiles(),
                            [](const TilePtr& tile) { return tile->State == TileItemState::MovingBoard; });
    return !areSomeLeaving && _matchController.Rules().LeftOver().size() >= OutCount;
}

void BoardPowerUps::TakeThreeOut(std::function<void()> onDone) {
    const std::vector<TilePtr> resting = _matchController.Rules().LeftOver();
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

bool BoardPowerUps::IsMovable(const TilePtr& tile) const {
    return !_boardView.ViewOf(*tile).TweenMove && CanBeShuffled(_boardView.Current(), *tile);
}

bool BoardPowerUps::CanShuffle() const {
    int movable = 0;
    return _matchController.Rules().HasAvailableSlots() &&
           std::ranges::any_of(_boardView.Current().Tiles(),
                               [&](const TilePtr& tile) { return IsMovable(tile) && ++movable > 1; });
}

void BoardPowerUps::Shuffle(std::function<void()> onDone) {
    Random& random = *_boardView.Engine().random;
    Forget();
    std::vector<TilePtr> movable = _boardView.Current().Tiles();
    std::erase_if(movable, [this](const TilePtr& tile) { return !IsMovable(tile); });
    _boardView.MoveFaces(movable, ExchangeFaces(movable, random));
    const ShuffleAnimationConfig& config = _boardView.ShuffleAnimation();
    const auto whirl = std::make_shared<std::vector<WhirlingTile>>();
    _matchController.Effects().Play("shuffle", _boardView.CurrentGround().WorldPosition());
    for (const TilePtr& tile : _boardView.Current().Tiles()) {
        const bool isMovable = Contains(movable, tile);
        const bool isAlone = !tile->IsMember() && tile->CarriedTiles.empty();
        if ((!isMovable && !isAlone) || _boardView.ViewOf(*tile).TweenMove) continue;
        TileItemView& view = _boardView.ViewOf(*tile);
        // Taken out of its belt or lift, which would cut off the tile as it flies out.
        view.Object().SetParent(&_boardView.CurrentGround());
        view.HoldStill();
        whirl->push_back({&view, FlyOut(view.Object().LocalPosition().XY(), config, random)});
    }
    Tweens& tweens = *_boardView.Engine().tweens;
    tweens
        .Start(&_boardView.CurrentContainer(), config._moveTime, {},
               [whirl, spins = static_cast<float>(config._spinsCount - 1)](float progress) {
                   Show(*whirl, progress * spins);
               })
        ->SetDelay(config._powerupDelay)
        ->SetEase(config._startAnimationCurve)
        ->OnComplete([this, whirl, onDone = std::move(onDone)] { Settle(whirl, onDone); });
}

/// Tiles that have new places come down there, the others where they were.
void BoardPowerUps::Settle(const Whirl& whirl, std::function<void()> onDone) {
    const ShuffleAnimationConfig& config = _boardView.ShuffleAnimation();
    _boardView.Current().RecalculateExposed();
    for (auto& [tile, way] : *whirl) {
        tile->ShowState();
        way =
            FlyIn(tile->Object().LocalPosition().XY(), _boardView.PlaceOf(*tile).XY(), config._spinDirection);
    }
    _boardView.Engine()
        .tweens
        ->Start(&_boardView.CurrentContainer(), config._lastSpinMoveTile, {},
                [whirl](float progress) { Show(*whirl, progress); })
        ->SetEase(config._endAnimationCurve)
        ->OnComplete([this, whirl, onDone = std::move(onDone)] {
            _boardView.ShowAll();
            for (const auto& [tile, way] : *whirl) tile->Object().SetLocalPosition(_boardView.PlaceOf(*tile));
            onDone();
        });
}

bool BoardPowerUps::CanCallJoker() const {
    return _matchController.Rules().HasAvailableSlots() && FindPair(_matchController.Rules().Tiles()) != 0;
}

void BoardPowerUps::CallJoker(std::function<void()> onDone) {
    constexpr float seconds = 0.4f, size = 1.6f;
    Forget();
    TileData joker;
    joker.SpecialTileType = SpecialTileType::Joker;
    const auto tile = std::make_shared<GameplayTileData>(--_jokerId, joker, 0);
    tile->State = TileItemState::MovingMatching;
    TileItemView& view = _boardView.CreateTileItem(tile);
    _matchController.Effects().Play("joker", _matchController.FreePlace());
    view.Object().SetLocalPosition({});
    view.Object().SetLocalScale(0);
    _boardView.Engine()
        .tweens->Scale(view.Object(), size, seconds)
        ->SetEase(Ease::OutBack)
        ->OnComplete([this, &view, onDone = std::move(onDone)] {
            TakeJoker(view);
            onDone();
        });
}

}  // namespace vantrel
