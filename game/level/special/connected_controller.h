#pragma once

#include "game/level/special/rope_view.h"
#include "game/level/special/tile_family.h"

namespace vantrel {

class GoodyBagController;

/// Tiles on a rope: take one, and it pulls the others into the rack behind it, one after another. With the
/// flag "connected_exposed", a touch only shakes the rope until all of them lie open.
class ConnectedController : public TileFamily {
public:
    ConnectedController(const PlayedBoard& field, GoodyBagController& bags);

    void Prepare() override;
    bool OnTap(TileItemView& tile) override;
    void OnTaken(const Move& move) override;
    void OnOpened(const Move& move) override { OnTaken(move); }
    bool IsBusy() const override { return !_tilesToProcess.empty(); }
    bool IsAtWork() const override { return IsBusy() || TileFamily::IsAtWork(); }

private:
    /// Ties the tiles of all boards, so that ropes come along with them.
    void PrepareConnections();
    void CreateConnectionsForTile(const GameplayTileData& tile, size_t board);
    /// Goes on when a tile rests in the rack, or has left in another way.
    void TryProcessTile(const GameplayTileData& tile);
    void RemoveTileRopes(const GameplayTileData& gone);
    void TryPullNextTile();

    GoodyBagController& _bags;
    std::vector<TilePtr> _tilesToProcess;
    /// The last tile that was pulled. When it has landed, or has been unpacked, the next one follows.
    const GameplayTileData* _pulled = nullptr;
    std::vector<Ref<RopeView>> _ropes;
};

}  // namespace vantrel
