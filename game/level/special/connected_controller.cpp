#include "game/level/special/connected_controller.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/views/view_files.h"
#include "framework/flow/ab_testing_service.h"
#include "game/level/special/ftue_feature.h"
#include "game/level/special/goody_bag_controller.h"
#include "game/level/special/special_rules.h"

namespace vantrel {

ConnectedController::ConnectedController(const PlayedBoard& field, GoodyBagController& bags)
    : TileFamily(field), _bags(bags) {
    Listen(_field.rack.OnItemMoveComplete, [this](TileItemView& tile) { TryProcessTile(*tile.Data()); });
    Listen(_field.board.OnItemsLeft, [this](const std::vector<TilePtr>& gone) {
        for (const TilePtr& tile : gone) TryProcessTile(*tile);
    });
}

void ConnectedController::TryProcessTile(const GameplayTileData& tile) {
    constexpr float pullDelay = 0.05f;
    RemoveTileRopes(tile);
    if (&tile != _pulled) return;
    _pulled = nullptr;
    // By then, a match that this tile has completed is leaving the rack and makes room.
    Animations().DelayedCall(&_field.board, pullDelay, [family = Ref<TileFamily>(*this), this] {
        if (family) TryPullNextTile();
    });
}

/// Removes the tile's ropes, but not those to the tiles that follow it: these ropes pull them into the rack,
/// even if the tile itself is a bag, which never gets there.
void ConnectedController::RemoveTileRopes(const GameplayTileData& gone) {
    const SceneObject& tile = _field.board.ViewOf(gone).Object();
    const Vec3 end = gone.State == TileItemState::Matching ? tile.WorldPosition() : _field.rack.FreePlace();
    const auto follows = [this](const SceneObject* other) {
        return std::ranges::any_of(_tilesToProcess,
                                   [&](const TilePtr& next) { return &ViewOf(next).Object() == other; });
    };
    for (const auto& rope : _ropes) {
        if (!rope || !rope->IsConnectedTo(tile)) continue;
        follows(rope->OtherEnd(tile)) ? rope->Hold(tile, end) : rope->Object().Destroy();
    }
}

void ConnectedController::Prepare() {
    _tilesToProcess.clear();
    _pulled = nullptr;
    Tiles().HoldsBackTied = Service<ABTestingService>().FlagEnabled("connected_exposed", true);
    if (_ropes.empty()) PrepareConnections();
}

void ConnectedController::PrepareConnections() {
    for (size_t board = _field.board.CurrentIndex(); board < _field.board.BoardsCount(); ++board) {
        for (const TilePtr& tile : _field.board.BoardAt(board).Tiles())
            CreateConnectionsForTile(*tile, board);
    }
}

void ConnectedController::CreateConnectionsForTile(const GameplayTileData& tile, size_t board) {
    for (const TilePtr& other : _field.board.BoardAt(board).FindConnected(tile)) {
        if (other->Id < tile.Id) continue;  // one rope for the two
        // Who comes back to a board finds some of its tiles in the rack.
        if (std::max(tile.State, other->State) > TileItemState::Exposed) continue;
        SceneObject* rope = _field.board.Engine().views->Create(_field.board.GetScene(), "RopeView",
                                                                &_field.board.ContainerOf(board));
        if (!rope) return;
        _ropes.push_back(*rope->Get<RopeView>());
        _ropes.back()->Tie(_field.board.ViewOf(tile).Object(), ViewOf(other).Object());
    }
}

bool ConnectedController::OnTap(TileItemView& tile) {
    if (!IsTiedBack(Tiles(), tile.Data())) return false;
    for (const auto& rope : _ropes) {
        if (rope && rope->IsConnectedTo(tile.Object())) rope->WiggleRope();
    }
    Feature<FTUEFeature>().ShowSpecialTileTooltip(tile.Object(), SpecialTileType::Connected);
    return true;
}

void ConnectedController::OnTaken(const Move& move) {
    const SceneObject& object = _field.board.ViewOf(move.tile).Object();
    if (std::ranges::any_of(_ropes, [&](const auto& rope) { return rope && rope->IsConnectedTo(object); }))
        PlaySound("sfx_rope_cut");
    for (const TilePtr& tile : move.tied) {
        if (CanBePulled(*tile) && !Contains(_tilesToProcess, tile)) _tilesToProcess.push_back(tile);
    }
    if (_tilesToProcess.empty()) return;
    _pulled = &move.tile;
    _field.seal();
}

void ConnectedController::TryPullNextTile() {
    if (!_field.rack.Rules().HasAvailableSlots()) {  // the level is lost
        _tilesToProcess.clear();
        for (const auto& rope : _ropes) {
            if (rope && rope->IsHeld()) rope->Object().Destroy();
        }
    }
    std::erase_if(_tilesToProcess, [&](const TilePtr& tile) {  // a joker may have sent it away
        return !Contains(Tiles().Tiles(), tile);
    });
    while (const TilePtr next = GetNextTileToPull(_tilesToProcess, _field.rack.Rules().Tiles())) {
        if (next->SpecialTileType == SpecialTileType::GoodyBag) {
            if (_bags.OnTap(ViewOf(next))) return;
            continue;  // something lies on it
        }
        _field.onPullConnectedItem(ViewOf(next), _tilesToProcess);
        return _field.seal();
    }
}

}  // namespace vantrel
