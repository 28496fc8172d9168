#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Bamboo, which ties a tile to the board. Each tile that leaves beside it breaks a rod.
class ChainController : public TileFamily {
public:
    explicit ChainController(const PlayedBoard& field);

    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;
    void OnOpened(const GameplayTileData& bag, const std::vector<TilePtr>& open) override {
        OnTaken(bag, open);
    }

private:
    /// Their chains are weaker now, or gone.
    void Show(const std::vector<TilePtr>& changed);
};

}  // namespace vantrel
