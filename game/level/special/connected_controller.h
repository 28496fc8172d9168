#pragma once

#include "game/level/special/rope_view.h"
#include "game/level/special/tile_family.h"

namespace vantrel {

/// Tiles on a rope: take one, and it pulls the others into the rack behind it, one after another.
class ConnectedController : public TileFamily {
public:
    explicit ConnectedController(const PlayedBoard& field);

    void Initialize() override;
    bool OnTap(TileItemView& tile) override;
    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;
    bool IsBusy() const override { return !_waiting.empty(); }

private:
    void TryPullNextTile();

    std::vector<TilePtr> _waiting;
    const GameplayTileData* _pulled = nullptr;  ///< the last one; when it has landed, the next one follows
    std::vector<Ref<RopeView>> _ropes;
};

}  // namespace vantrel
