#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Switching tiles, whose icons wander from one to the next with every move.
class SwitchingController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;
    void OnTurned(const GameplayTileData& tile, const std::vector<TilePtr>& open) override {
        OnTaken(tile, open);
    }

private:
    void SlideIn(TileItemView& tile, const Sprite* icon);
};

}  // namespace vantrel
