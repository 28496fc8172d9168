#pragma once

#include <vector>

#include "game/level/levels/gameplay_level.h"

namespace vantrel {

class Random;
class TileBoard;

// A joker has no icon of its own. It takes that of tiles in the rack, and one tile with the icon leaves the
// board for it, so that all others still come in threes.

/// The icon of two in the rack that no third one follows; 0 when there are none.
TileType FindPair(const std::vector<TilePtr>& rack);

/// The icon of a joker that is taken now: that of a pair, else of two that a third one can join later. 0 when
/// it has to wait in the rack.
TileType TryGetAvailableTileType(const std::vector<TilePtr>& rack);

/// Gives jokers their icons when a tile is about to join those in the rack. A joker takes its icon from them;
/// a plain tile gives its own to jokers that have waited, two at the most, which then stand side by side. One
/// that is on its way back to the board stays without. Gives the jokers that have become something.
std::vector<TilePtr> GiveTypeToJokers(std::vector<TilePtr>& rack, const TilePtr& coming);

/// Takes a tile with this icon away for a joker: from the board, covered or not, else from a bag, else from a
/// magic box. None when the rack has all that are left. `RecalculateExposed` has yet to follow.
TilePtr GetRandomTileOfType(TileBoard& board, TileType type, Random& random);

}  // namespace vantrel
