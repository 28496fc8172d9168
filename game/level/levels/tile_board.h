#pragma once

#include <vector>

#include "engine/base/event.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

/// The tiles that lie on a board, and the two rules of play: which tile lies on which, and which can be
/// taken.
///
/// Order counts: of two tiles that share a cell, the later one lies on top when the level begins.
class TileBoard {
public:
    explicit TileBoard(const GameplayBoard& board);

    /// A tile can be taken now, or no more.
    Event<GameplayTileData&> OnStateChange;
    Event<> OnRecalculatedExposed;

    const std::vector<TilePtr>& Tiles() const { return _tiles; }
    bool IsEmpty() const { return _tiles.empty(); }
    bool OnlyJokersLeft() const;

    /// A tile that comes back lies on top of what is there, unless it keeps its layer. `RecalculateExposed`
    /// has yet to follow, as it has after a tile was taken.
    void Add(const TilePtr& tile, bool useLayerFromTile);
    /// What was carried makes room for the next one; a belt or an escalator that has carried its last tile
    /// leaves as well.
    bool Remove(const GameplayTileData& tile);
    void RecalculateExposed();
    /// On top of everything that it touches.
    int GetTileLayer(const GameplayTileData& tile) const;

    std::vector<TilePtr> GetExposedOnly() const;
    /// Those that can be taken, and those that only these cover.
    std::vector<TilePtr> GetTopTwoLayersTiles() const;
    /// Directly, or under something that is.
    bool IsBuriedUnder(const GameplayTileData& tile, const GameplayTileData& cover) const;
    /// Those that hang on a rope with a tile, which may have been taken.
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
    /// By one of the first `count` tiles.
    bool IsCovered(const GameplayTileData& tile, size_t count) const;

    std::vector<TilePtr> _tiles;
};

}  // namespace vantrel
