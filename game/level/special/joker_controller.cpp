#include "game/level/special/joker_controller.h"

#include "game/level/match/joker_rules.h"
#include "game/level/special/chain_controller.h"

namespace vantrel {

JokerController::JokerController(const PlayedBoard& field, ChainController& chains)
    : TileFamily(field), _chains(chains) {
    Listen(_field.rack.OnItemMoveComplete, [this](TileItemView&) {
        const std::vector<TilePtr>& rack = _field.rack.Rules().Tiles();
        for (const TilePtr& tile : rack) {
            const bool isReady = tile->SpecialTileType == SpecialTileType::Joker && tile->TileType != 0 &&
                                 tile->State == TileItemState::Matching;
            if (isReady && rack.size() > 1 && !std::exchange(tile->Revealed, true)) Reveal(ViewOf(tile));
        }
        DiscardTheLast();
    });
    Listen(_field.rack.OnItemsDestroyed, [this] { DiscardTheLast(); });
}

void JokerController::OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>&) {
    if (taken.SpecialTileType == SpecialTileType::Joker)
        _field.board.ViewOf(taken).Data()->TileType = ChooseTypeForJoker(_field.rack.Rules());
}

void JokerController::Reveal(TileItemView& joker) {
    constexpr float turnTime = 0.18f;
    const TileType type = joker.Data()->TileType;
    PlaySound("sfx_star");
    if (SceneObject* look = joker.Look(SpecialTileType::Joker))
        Animations().Scale(*look, {0, 1}, turnTime)->SetEase(Ease::InSine);
    SceneObject& icon = *joker.Object().Find("icon");
    joker.SetIcon(_field.board.IconOf(type));
    icon.SetLocalScale({0, 1});
    Animations().Scale(icon, 1, turnTime)->SetDelay(turnTime)->SetEase(Ease::OutBack);
    Animations().DelayedCall(&joker, 2 * turnTime, Later(joker, [this](TileItemView& tile) {
        tile.Data()->BecomePlain();
        tile.ShedLooks();
        _field.onChange();
    }));
    RemoveDuplicate(type);
}

void JokerController::RemoveDuplicate(TileType type) {
    constexpr float leaveTime = 0.3f;
    const TilePtr tile = TakeDuplicate(Tiles(), type, *_field.board.Engine().random);
    if (!tile) return;
    Tiles().RecalculateExposed();
    TileItemView& view = ViewOf(tile);
    if (!view.Object().IsActiveSelf()) return;  // nobody has seen it yet
    _chains.OnTaken(*tile, {});
    Animations().Scale(view.Object(), 0, leaveTime)->SetEase(Ease::InBack)->OnComplete([&view] {
        view.Object().SetActive(false);
    });
}

void JokerController::DiscardTheLast() {
    Rack& rack = _field.rack.Rules();
    if (!Tiles().OnlyJokersLeft() || !rack.OnlyJokersLeft()) return;
    std::vector<TilePtr> left = Tiles().Tiles();
    left.insert(left.end(), rack.Tiles().begin(), rack.Tiles().end());
    if (left.empty()) return;
    for (const TilePtr& tile : left) {
        rack.Remove(*tile);
        Tiles().Remove(*tile);
        ViewOf(tile).Object().SetActive(false);
    }
    _field.onChange();
}

}  // namespace vantrel
