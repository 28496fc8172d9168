#pragma once

#include "game/level/special/move_rules.h"
#include "game/level/special/tile_family.h"

namespace vantrel {

/// Jumping tiles, which sleep and wake in turns. Only an awake one can be taken.
class JumpingController : public TileFamily {
public:
    explicit JumpingController(const PlayedBoard& field);

    void Initialize() override { Show(WakeLastJumpingTiles(Tiles())); }
    bool OnTap(TileItemView& tile) override;
    void OnTaken(const Move& move) override { Turn(move.open); }
    void OnTurned(const Move& move) override { Turn(move.open); }

private:
    /// Turns those of the open tiles that jump.
    void Turn(const std::vector<TilePtr>& open) { Show(ProcessJumpingTiles(Tiles(), open)); }
    void Show(const std::vector<TilePtr>& turned);
};

}  // namespace vantrel
