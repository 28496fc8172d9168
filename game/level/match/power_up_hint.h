#pragma once

#include "game/level/levels/tile_board.h"
#include "game/level/match/rack.h"

namespace vantrel {

/// Whether a player with one or two free slots left finds nothing within reach that would make three alike,
/// so that only a power-up can save the game.
bool IsHintRequired(const TileBoard& board, const Rack& rack);

}  // namespace vantrel
