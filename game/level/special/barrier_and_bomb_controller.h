#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Gongs, which stand in the way until three mallets have matched. One stroke, and its wave shatters them
/// all.
class BarrierAndBombController : public TileFamily {
public:
    explicit BarrierAndBombController(const PlayedBoard& field);

    void Prepare() override;

private:
    void PlayShockwave(Vec3 centre, const std::vector<TilePtr>& barriers);
};

}  // namespace vantrel
