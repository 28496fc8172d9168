#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Bombs that lie open count the player's moves, and one that has counted to 0 ends the level. Taking its
/// tile puts it out.
class TickingBombController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void Initialize() override { _exploded = false; }
    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;
    void OnTurned(const GameplayTileData& tile, const std::vector<TilePtr>& open) override {
        OnTaken(tile, open);
    }
    void OnContinue() override;
    bool IsBusy() const override { return _exploded; }

private:
    void Explode(TileItemView& tile);

    bool _exploded = false;
};

}  // namespace vantrel
