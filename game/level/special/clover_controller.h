#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

class GameplayFeature;

/// Clovers that are found on the boards of a level. Each flies up from its tile, and all of them are paid
/// with the win.
class CloverController : public TileFamily {
public:
    explicit CloverController(const PlayedBoard& field);

    void AddClover(const TileItemView& tile);

private:
    GameplayFeature* _gameplay = nullptr;
};

}  // namespace vantrel
