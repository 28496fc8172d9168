#pragma once

#include <set>
#include <vector>

#include "game/level/levels/tile_board.h"

namespace vantrel {

// What a player can still get at, whatever the rack holds: the one answer to that question. The deal, the
// check of a drawn level and whatever lands on a board in play go by it.

constexpr int ChosenLock = -1;  ///< a lock's colour once a key is on its way

/// All that will never leave the board, however well somebody plays, with what lies in bags and boxes. Chance
/// is expected to do its worst.
///
/// `staying` are the kinds that are taken to stay for ever: what lies behind them is out of reach as well.
std::set<TilePtr> FindOutOfReach(const TileBoard& board, const std::vector<SpecialTileType>& staying = {});

/// Whether a tile keeps a box from putting its next one in front of it. What the box lies on doesn't.
bool IsInTheWay(const TileBoard& board, const GameplayTileData& tile, const GameplayTileData& box);

/// The lanterns that count the player's moves, each with the night tiles that leave with it: all that it
/// reaches from side to side. What two of them reach belongs to the first.
std::vector<std::vector<TilePtr>> BuildLockChains(const TileBoard& board);

}  // namespace vantrel
