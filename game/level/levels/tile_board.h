#pragma once

#include <vector>

#include "engine/base/event.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

/// A move of the player: a tile is taken, a bag opened, or a face-down tile turned over. It tells how the
/// board was before, so that nobody counts the move that has only just uncovered or freed him.
struct Move {
    const GameplayTileData& tile;
    /// All others that lay open, with nothing to hold them. Without those that a rope pulls along: they leave
    /// with the same move.
    std::vector<TilePtr> open;
    std::vector<TilePtr> beside, tied;  ///< what lay at its edges, and what hung on a rope with it
};

/// The tiles that lie on a board, and the two rules of play: which tile lies on which, and which can be
/// taken.
///
/// Order counts: of two tiles that share a cell, the later one lies on top when the level begins.
class TileBoard {
public:
    explicit TileBoard(const GameplayBoard& board);

    /// A tile can be taken now, or no more.
    Event<GameplayTileData&> OnItemStateChange;
    Event<> OnRecalculatedExposedTiles;

    const std::vector<TilePtr>& Tiles() const { return _tiles; }
    bool IsEmpty() const { return _tiles.empty(); }
    bool OnlyJokersLeft() const;

    /// A tile that comes back lies on top of what is there. It may keep its layer, unless something has come
    /// to lie in its place. `RecalculateExposed` has yet to follow, as it has after a tile was taken.
    void Add(const TilePtr& tile, bool useLayerFromTile);
    /// From now on it is tied to nobody, and nobody to it. What was carried makes room for the next one; a
    /// belt or an escalator that has carried its last tile leaves as well.
    bool Remove(const GameplayTileData& tile);
    /// To be asked before the tile moves. One that has come out of nowhere has nobody beside it.
    Move MoveWith(const GameplayTileData& tile) const;
    void RecalculateExposed();
    /// On top of everything that it touches.
    int GetTileLayer(const GameplayTileData& tile) const;

    std::vector<TilePtr> GetExposedOnly() const;
    /// Those that can be taken, and those that only these cover.
    std::vector<TilePtr> GetTopTwoLayersTiles() const;
    /// Directly, or under something that is.
    bool IsBuriedUnder(const GameplayTileData& tile, const GameplayTileData& cover) const;
    /// Those that share a piece of an edge with a tile. In an escalator, it fills all of that.
    std::vector<TilePtr> FindBeside(const GameplayTileData& tile) const;
    /// Those that hang on a rope with a tile.
    std::vector<TilePtr> FindConnected(const GameplayTileData& tile) const;

    static bool TileOverlaps(const TileData& a, const TileData& b);
    /// They share a piece of an edge; corners do not count.
    static bool IsAdjacentTile(const TileData& a, const TileData& b);

private:
    void RecalculateLayers();
    void LayerFixPass();
    void SetState(const TilePtr& tile, bool isExposed);
    /// A belt shows as many tiles as it is long, an escalator offers the uppermost one.
    void ArrangeCarried(const GameplayTileData& carrier);
    void LeaveCarrier(GameplayTileData& tile);
    /// Itself, or the escalator that it is in.
    const GameplayTileData& RoomOf(const GameplayTileData& tile) const;
    /// All that would follow it into the rack. Nobody pulls what ice or bamboo holds.
    std::vector<const GameplayTileData*> FindPulled(const GameplayTileData& tile) const;
    /// By one of the first `count` tiles.
    bool IsCovered(const GameplayTileData& tile, size_t count) const;

    std::vector<TilePtr> _tiles;
};

}  // namespace vantrel
