#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// For each three hammers on the board, a stone lies in the rack and takes a slot. Three that match smash it.
class HammerAndStoneController : public TileFamily {
public:
    explicit HammerAndStoneController(const PlayedBoard& field);

    void Prepare() override;

private:
    void CreateStoneTile();

    std::vector<Ref<SceneObject>> _stoneTiles;  ///< from the right end of the rack
};

}  // namespace vantrel
