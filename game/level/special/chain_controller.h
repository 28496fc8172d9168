#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Bamboo ties a tile to the board. Each tile taken beside it breaks a rod.
class ChainController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;
    void OnOpened(const GameplayTileData& bag, const std::vector<TilePtr>& open) override {
        OnTaken(bag, open);
    }
};

}  // namespace vantrel
