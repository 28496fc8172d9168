#pragma once

#include <vector>

#include "game/level/levels/tile_board.h"

namespace vantrel {

class Random;

// What special tiles do to a board, without anybody who looks on. They change the tiles' data; whoever shows
// the board plays it afterwards.

/// Whether a touch takes a tile into the rack.
bool CanBeTaken(const GameplayTileData& tile);
/// Whether a touch takes a tile or opens it, so that the player is not stuck.
bool LeadsOn(const GameplayTileData& tile);

/// Takes away what holds a tile.
void RemoveLockedEffect(GameplayTileData& tile, SpecialTileEffect effect);

/// Weakens every chain beside a tile that has gone by a link, and breaks all of them when only chained tiles
/// are left. Gives the tiles whose chain has changed; a broken one is gone from its tile.
std::vector<TilePtr> ProcessChains(const TileBoard& board, const GameplayTileData& gone,
                                   const std::vector<TilePtr>& beside);
/// Breaks the last chains when nothing else leads on. To be asked when all has come to rest: until then,
/// something may come free.
std::vector<TilePtr> BreakLastChains(const TileBoard& board);

/// The frozen tiles, under other tiles too: three fires melt all ice.
std::vector<TilePtr> FindFrozen(const TileBoard& board);
/// The frozen tiles that still lie in bags and boxes, where nobody sees them melt.
std::vector<TilePtr> FindFrozenInside(const TileBoard& board);

/// The gongs, which three mallets break.
std::vector<TilePtr> FindBarriers(const TileBoard& board);

/// How many stones lie in the rack. Three hammers free the slot that they have cost, which a stone blocks
/// until then. Those in bags count too.
int CountStones(const TileBoard& board);

/// The lock that a free key opens: of its colour, and the highest. No other key will choose it again. None
/// when the key has to wait or has no lock.
TilePtr ChooseLock(const TileBoard& board, const GameplayTileData& key, Random& random);

/// A face-down tile that lies open shows its icon, and is a tile like others from then on.
bool CanTurnOver(const GameplayTileData& tile);
/// Whether it lies on others of its pile. It turns only when it is touched, and jumps onto what lies beside
/// the pile.
bool IsStackedTile(const GameplayTileData& tile);
void TryUpdateStackTilePosition(const TileBoard& board, GameplayTileData& tile);

/// Whether a curtain shows this icon. It rolls up from below, by one tile for each match of an icon that it
/// shows. Without icons it is to leave.
bool ShowsIcon(const GameplayTileData& curtain, TileType icon);
void DecreaseCurtain(GameplayTileData& curtain, TileType matched);

/// Whether everything lies open that hangs on a rope with a tile, and on ropes with these.
bool IsAllConnectedExposed(const TileBoard& board, const TilePtr& tile);
/// Whether a touch only shakes a tile's rope.
bool IsTiedBack(const TileBoard& board, const TilePtr& tile);
/// Whether it follows when its partner has been taken: into the rack, or by opening if it is a bag. Others
/// let go.
bool CanBePulled(const GameplayTileData& tile);
/// Takes the next tile that follows out of those that wait: one that completes three alike, else a pair, else
/// the first.
TilePtr GetNextTileToPull(std::vector<TilePtr>& waiting, const std::vector<TilePtr>& rack);

/// Whether a touch can still do something that leads on, and whether it does so on this tile.
bool CanGoOn(const TileBoard& board);
bool CanGoOnWith(const TileBoard& board, const TilePtr& tile);
/// The tiles that have to give way when no finger gets on any more. What is held is to be set free. Only when
/// there is nothing like that, what lies in the way leaves, and never anything that has tiles inside: others
/// would miss them. They would miss a tile that can be taken as well, so it is the last to leave.
struct Obstacles {
    std::vector<TilePtr> held, inTheWay;
};
Obstacles FindObstacles(const TileBoard& board);
/// Takes away whatever holds a tile. A box that can't put its tiles in front of it opens like a bag from now
/// on.
void SetFree(TileBoard& board, GameplayTileData& tile);

/// Whether keys of at least two colours lie here.
bool HasDifferentKeys(const TileBoard& board);

}  // namespace vantrel
