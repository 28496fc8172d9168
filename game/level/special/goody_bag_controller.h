#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

class GoodyBagTileView;

/// Bags of tiles. A touch opens one, and its tiles fly out, face down at first. Meanwhile the player goes on
/// with all others.
class GoodyBagController : public TileFamily {
public:
    using TileFamily::TileFamily;

    bool OnTap(TileItemView& tile) override;

private:
    void ThrowTiles(TileItemView& bag, const std::vector<TilePtr>& thrown);
    void Throw(TileItemView& tile, Vec3 from, const GoodyBagTileView& motion, float delay);
};

}  // namespace vantrel
