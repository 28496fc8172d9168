#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

class GoldTilesView;

/// Water dries a little with every move. Whoever takes its tile before has collected it: a drop flies to the
/// counter.
class WaterController : public TileFamily {
public:
    explicit WaterController(const PlayedBoard& field);

    void Prepare() override;
    void Initialize() override;
    void OnTaken(const Move& move) override;
    void OnOpened(const Move& move) override { Dry(move.open); }
    void OnTurned(const Move& move) override { Dry(move.open); }

private:
    void Dry(const std::vector<TilePtr>& open);
    void ProcessAnimation(const GameplayTileData& tile);
    /// Lets the water of a tile that lies open splash, and bubble from now on.
    void Wake(const TileItemView& tile);
    void Splash(SceneObject& water);

    Ref<GoldTilesView> _goldTilesView;
    int _collected = 0;  ///< on this board
};

}  // namespace vantrel
