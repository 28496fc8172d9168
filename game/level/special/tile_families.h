#pragma once

#include "framework/core/feature_resolver.h"
#include "game/level/play/special_tiles.h"

namespace vantrel {

/// Brings all families of special tiles into each play of a level.
class TileFamiliesFeature : public BaseFeature {
protected:
    void Initialize() override;

private:
    /// They hear of each move in this order, and the first one that a touch means something to gets it.
    static SpecialTilesList MakeTileFamilies(const PlayedBoard& field);
};

}  // namespace vantrel
