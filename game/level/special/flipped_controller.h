#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Tiles that lie face down turn over as soon as nothing lies on them, one shortly after another.
class FlippedController : public TileFamily {
public:
    explicit FlippedController(const PlayedBoard& field);

    void Initialize() override;
    bool OnTap(TileItemView& tile) override;

private:
    void TurnOverSoon(TileItemView& tile);
    void TryFlipTile(TileItemView& tile);

    double _nextFlip = 0;
};

}  // namespace vantrel
