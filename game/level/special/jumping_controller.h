#pragma once

#include "game/level/special/tile_family.h"

namespace vantrel {

/// Jumping tiles, which sleep and wake in turns. Only an awake one can be taken.
class JumpingController : public TileFamily {
public:
    explicit JumpingController(const PlayedBoard& field);

    void Initialize() override { TurnIfNothingElseIsLeft(); }
    bool OnTap(TileItemView& tile) override;
    void OnTaken(const GameplayTileData& taken, const std::vector<TilePtr>& open) override;
    void OnTurned(const GameplayTileData& tile, const std::vector<TilePtr>& open) override {
        OnTaken(tile, open);
    }

private:
    void TurnIfNothingElseIsLeft();
    /// Those among them that jump.
    void Turn(const std::vector<TilePtr>& open);
};

}  // namespace vantrel
