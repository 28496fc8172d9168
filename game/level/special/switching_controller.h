#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Switching tiles, whose icons wander from one to the next with every move.
class SwitchingController : public TileFamily {
public:
    explicit SwitchingController(const PlayedBoard& field);

    void OnTaken(const Move& move) override;
    void OnTurned(const Move& move) override { OnTaken(move); }

private:
    void SwitchTileType(TileItemView& tile, const Sprite* icon);
};

}  // namespace vantrel
