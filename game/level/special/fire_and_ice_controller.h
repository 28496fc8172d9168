#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Fire and ice: frozen tiles stay on the board until three fires have matched. Then a dragon melts all ice,
/// one tile after another.
class FireAndIceController : public TileFamily {
public:
    explicit FireAndIceController(const PlayedBoard& field);

    void Prepare() override;

private:
    void PlayAnimation();
    void PlayShootAnimation(SceneObject& shooter, TileItemView& target, float delay);
    void RemoveIce(TileItemView& tile);
    void Melt(const TilePtr& tile);
};

}  // namespace vantrel
