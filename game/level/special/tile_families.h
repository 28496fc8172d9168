#pragma once

#include "game/level/play/special_tiles.h"

namespace vantrel {

class FTUEFeature;

/// Makes all families of special tiles for one play of a level. They hear of each move in this order, and the
/// first one that a touch means something to gets it.
SpecialTilesList MakeTileFamilies(const PlayedBoard& field, FTUEFeature& guide);

}  // namespace vantrel
