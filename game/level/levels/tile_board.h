#pragma once

#include <vector>

#include "engine/base/event.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

/// A move of the player: a tile is taken, a bag opened, or a face-down tile turned over. It tells how the
/// board was before, so that nobody counts the move that has only just uncovered or freed him.
struct Move {
    const GameplayTileData& tile;
    /// All other tiles that lay open, with nothing to hold them. Without those that a rope pulls along: they
    /// leave with the same move.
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

    /// Raised when a tile can be taken now, or no more.
    Event<GameplayTileData&> OnItemStateChange;
    Event<> OnRecalculatedExposedTiles;
    /// Whether tiles that hang together on ropes have to lie open, all of them, before one can be taken.
    bool HoldsBackTied = false;

    const std::vector<TilePtr>& Tiles() const { return _tiles; }
    bool IsEmpty() const { return _tiles.empty(); }
    bool OnlyJokersLeft() const;

    /// Adds a tile. One that comes back lies on top of what is there. It may keep its layer, unless something
    /// has come to lie in its place. `RecalculateExposed` has yet to follow, as it has after a tile was
    /// taken.
    void Add(const TilePtr& tile, bool useLayerFromTile);
    /// Takes a tile off the board: it is tied to nobody any more. What was carried makes room for the next
    /// one; a belt or an escalator that has carried its last tile leaves as well.
    bool Remove(const GameplayTileData& tile);
    /// Cuts all its ropes.
    void Untie(GameplayTileData& tile);
    /// The move that takes this tile. To be asked before it moves. One that has come out of nowhere has
    /// nobody beside it.
    Move MoveWith(const GameplayTileData& tile) const;
    void RecalculateExposed();
    /// The layer on top of everything that a tile touches.
    int GetTileLayer(const GameplayTileData& tile) const;

    std::vector<TilePtr> GetExposedOnly() const;
    /// The tiles that can be taken, and those that only these cover.
    std::vector<TilePtr> GetTopTwoLayersTiles() const;
    /// Whether a tile lies under another one, directly or with others between.
    bool IsBuriedUnder(const GameplayTileData& tile, const GameplayTileData& cover) const;
    /// The tiles that share a piece of an edge with this one. In an escalator, it fills all of that.
    std::vector<TilePtr> FindBeside(const GameplayTileData& tile) const;
    /// The tiles that hang on a rope with this one.
    std::vector<TilePtr> FindConnected(const GameplayTileData& tile) const;
    /// This tile and all that hang together with it, also over others between: they have to lie open before
    /// one of them can be taken. Of a pile, only the uppermost one counts.
    std::vector<const GameplayTileData*> FindTied(const GameplayTileData& tile) const;

    static bool TileOverlaps(const TileData& a, const TileData& b);
    /// Whether two tiles share a piece of an edge; corners do not count.
    static bool IsAdjacentTile(const TileData& a, const TileData& b);

private:
    void RecalculateLayers();
    void LayerFixPass();
    void LiftSunkenTiles();
    void SetState(const TilePtr& tile, bool isExposed);
    /// Puts the carried tiles in their places. A belt shows as many as it is long, an escalator offers the
    /// uppermost one.
    void ArrangeCarried(const GameplayTileData& carrier);
    void LeaveCarrier(GameplayTileData& tile);
    /// The tile itself, or the escalator that it is in.
    const GameplayTileData& RoomOf(const GameplayTileData& tile) const;
    /// Follows the ropes from a tile, which comes first, to all others that this condition lets pass.
    std::vector<const GameplayTileData*> FollowRopes(const GameplayTileData& tile,
                                                     bool (*isPassed)(const GameplayTileData&)) const;
    /// Whether one of the first `count` tiles lies on this one.
    bool IsCovered(const GameplayTileData& tile, size_t count) const;

    std::vector<TilePtr> _tiles;
};

}  // namespace vantrel
