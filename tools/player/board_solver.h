#pragma once

#include <optional>
#include <vector>

#include "game/level/match/rack.h"

namespace vantrel {

/// Finds an order in which a board can be cleared, by a beam search that looks under the tiles as no player
/// can. Only for plain tiles.
///
/// `width` is the beam's: how many ways it follows at once. Gives none when all of them end in a full rack.
std::optional<std::vector<TilePtr>> SolveBoard(std::vector<TilePtr> board, const std::vector<TilePtr>& rack,
                                               int slots, size_t width);

/// Whether nothing on the board is special, so that `SolveBoard` can do it. Other boards are for players who
/// see only what lies open.
bool CanSolve(const std::vector<TilePtr>& board);

/// Chooses as a player does who sees only what lies open: the tile that brings three alike closest.
TilePtr ChooseTile(const std::vector<TilePtr>& exposed, const std::vector<TilePtr>& rack, int slots);

}  // namespace vantrel
