#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Bombs that lie open count the player's moves, and one that has counted to 0 ends the level. Taking its
/// tile puts it out.
class TickingBombController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void Initialize() override { _exploded = false; }
    void OnTaken(const Move& move) override;
    void OnTurned(const Move& move) override { OnTaken(move); }
    void OnContinue() override;
    bool IsBusy() const override { return _exploded; }
    bool IsStopping() const override { return _exploded; }

private:
    void Explode(TileItemView& tile);

    bool _exploded = false;
};

}  // namespace vantrel
