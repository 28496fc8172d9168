#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Magic boxes. Each puts one tile in front of it; when that has been taken, the next one. With the last one,
/// the box goes.
class MagicBoxController : public TileFamily {
public:
    explicit MagicBoxController(const PlayedBoard& field);

    void Initialize() override;

private:
    void TryReleaseSoon(TileItemView& box);
    void TryReleaseTile(TileItemView& box);
    void PlayRelease(TileItemView& box, TileItemView& tile);
    void RemoveMagicBoxIfEmpty(TileItemView& box);

    Subscription _boardChanges;
};

}  // namespace vantrel
