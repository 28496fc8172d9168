#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Clovers that are found on the boards of a level. Each flies up from its tile, and all of them are paid
/// with the win.
class CloverController : public TileFamily {
public:
    using TileFamily::TileFamily;

    void AddClover(const TileItemView& tile);
};

}  // namespace vantrel
