#pragma once

#include <set>
#include <vector>

#include "game/level/levels/level_data.h"

namespace vantrel {

// Authors of boards never type layers: these follow from the order of the tiles, which these functions read
// and change. `RecalculateLayers` has to be called after a change.

/// Tiles that lie exactly on one of the same size, by id. The lower one can't be seen, so it is most likely a
/// mistake.
std::set<int> TryFindDuplicatedTiles(const SingleBoard& board);
/// Whether no tile on a higher layer overlaps this one.
bool IsExposed(const SingleBoard& board, const TileData& tile);

/// How many tiles the player will take: a pile counts as many as it holds.
int GetTilesCount(const SingleBoard& board);
/// The number of layers.
int GetMaxLayer(const SingleBoard& board);

/// Moves each of the tiles below the highest one under it, or above the lowest ones over it; among themselves
/// they stay as they are. False when none of them can.
bool LayerDownSelectedTiles(SingleBoard& board, const std::vector<int>& ids);
bool LayerUpSelectedTiles(SingleBoard& board, const std::vector<int>& ids);

}  // namespace vantrel
