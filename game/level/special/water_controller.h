#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Water dries a little with every move. Whoever takes its tile before has collected it.
class WaterController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;
    void OnOpened(const GameplayTileData& bag, const std::vector<TilePtr>& open) override {
        OnTaken(bag, open);
    }
};

}  // namespace vantrel
