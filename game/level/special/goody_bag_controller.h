#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Bags of tiles. A touch opens one, and its tiles fly out, face down at first. Until all of them lie,
/// nothing else happens.
class GoodyBagController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void Initialize() override { _isUnpacking = false; }
    bool OnTap(TileItemView& tile) override;
    bool IsBusy() const override { return _isUnpacking; }

private:
    void ThrowTiles(TileItemView& bag);
    void Throw(TileItemView& tile, Vec3 from, float delay);

    bool _isUnpacking = false;
};

}  // namespace vantrel
