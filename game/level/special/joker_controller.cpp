#include "game/level/special/joker_controller.h"

#include <algorithm>

#include "game/level/match/joker_rules.h"
#include "game/level/special/clover_controller.h"

namespace vantrel {

namespace {

bool HasToShowItsFace(const GameplayTileData& tile) {
    return tile.SpecialTileType == SpecialTileType::Joker && tile.TileType != 0;
}

}  // namespace

JokerController::JokerController(const PlayedBoard& field, CloverController& clovers)
    : TileFamily(field), _clovers(clovers) {
    Listen(_field.rack.Rules().OnJokerTileReveal, [this](const TilePtr& joker) {
        _field.seal();
        _tooMany.push_back(joker->TileType);
        RemoveDuplicates();
        RevealThoseAtRest();
    });
    Listen(_field.rack.OnItemMoveComplete, [this](TileItemView&) {
        RemoveDuplicates();
        RevealThoseAtRest();
        DiscardTheLast();
    });
    Listen(_field.rack.OnItemsDestroyed, [this] { DiscardTheLast(); });
    Listen(_field.board.OnItemsLeft, [this](const auto&) { DiscardTheLast(); });
}

/// On a board that was left, one may have been about to turn, or to leave as the last one.
void JokerController::Initialize() {
    _tooMany.clear();
    RevealThoseAtRest();
    DiscardTheLast();
}

bool JokerController::IsBusy() const {
    const std::vector<TilePtr>& rack = _field.rack.Rules().Tiles();
    return std::ranges::any_of(rack, [](const TilePtr& tile) { return HasToShowItsFace(*tile); });
}

void JokerController::RevealThoseAtRest() {
    for (const TilePtr& tile : _field.rack.Rules().Tiles()) {
        if (HasToShowItsFace(*tile) && tile->State == TileItemState::Matching &&
            !std::exchange(tile->IsTurning, true))
            ActivateMatchingJoker(ViewOf(tile));
    }
}

void JokerController::ActivateMatchingJoker(TileItemView& joker) {
    constexpr float turnTime = 0.18f;
    PlaySound("sfx_joker");
    if (SceneObject* look = joker.GetTileEffect(SpecialTileType::Joker))
        Animations().Scale(*look, {0, 1}, turnTime)->SetEase(Ease::InSine);
    SceneObject& icon = *joker.Object().Find("icon");
    joker.SetIcon(_field.board.GetImageForTileType(joker.Data()->TileType));
    icon.SetLocalScale({0, 1});
    Animations().Scale(icon, 1, turnTime)->SetDelay(turnTime)->SetEase(Ease::OutBack);
    Animations().DelayedCall(&joker, 2 * turnTime, Later(joker, [this](TileItemView& tile) {
        tile.Data()->MakeDefault();
        tile.ShedLooks();
        _field.board.OnChanged.Raise();
    }));
}

/// When the last ones are just leaving the rack again, the first to land on the board goes.
void JokerController::RemoveDuplicates() {
    constexpr float leaveTime = 0.3f;
    std::vector<TilePtr> leaving;
    std::erase_if(_tooMany, [&](TileType type) {
        const TilePtr tile = GetRandomTileOfType(Tiles(), type, *_field.board.Engine().random);
        if (tile) leaving.push_back(tile);
        return tile != nullptr;
    });
    if (leaving.empty()) return;
    for (const TilePtr& tile : leaving) {
        TileItemView& view = ViewOf(tile);
        Animations().Scale(view.Object(), 0, leaveTime)->SetEase(Ease::InBack)->OnComplete([&view] {
            view.Object().SetActive(false);
        });
    }
    _field.board.LetGo(leaving);
}

void JokerController::DiscardTheLast() {
    Rack& rack = _field.rack.Rules();
    const bool areAtRest = rack.MatchingTiles() == static_cast<int>(rack.Tiles().size());
    if (!areAtRest || !Tiles().OnlyJokersLeft() || !rack.OnlyJokersLeft()) return;
    const std::vector<TilePtr> onBoard = Tiles().Tiles(), inRack = rack.Tiles();
    if (onBoard.empty() && inRack.empty()) return;
    for (const auto& tiles : {inRack, onBoard}) {
        for (const TilePtr& tile : tiles) {
            if (tile->SpecialTileType == SpecialTileType::Joker) _clovers.AddClover(ViewOf(tile));
            rack.Remove(*tile);
            ViewOf(tile).Object().SetActive(false);
        }
    }
    _field.board.LetGo(onBoard);
}

}  // namespace vantrel
