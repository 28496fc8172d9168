#pragma once

#include "game/level/screen/gold_tiles_view.h"
#include "game/level/special/tile_family.h"

namespace vantrel {

/// Water dries a little with every move. Whoever takes its tile before has collected it.
class WaterController : public TileFamily {
public:
    explicit WaterController(const PlayedBoard& field);

    void Initialize() override;
    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;
    void OnOpened(const GameplayTileData& bag, const std::vector<TilePtr>& open) override {
        OnTaken(bag, open);
    }

private:
    Ref<GoldTilesView> _goldTiles;
    int _collected = 0;  ///< of this board
};

}  // namespace vantrel
