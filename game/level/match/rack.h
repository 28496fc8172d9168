#pragma once

#include <array>
#include <vector>

#include "engine/base/event.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

/// The row of slots that takes what the player takes: like beside like, and three alike leave.
///
/// These are the rules alone; whoever shows the rack tells it when a tile has arrived (its state becomes
/// `Matching`) and when a matched one has burst (`Destroying`).
class Rack {
public:
    static constexpr int MaxMatchingSlots = 7;

    /// Raised when a joker has taken an icon, at the touch or after a while in the rack. It still looks like
    /// a joker, and matches as soon as it is plain.
    Event<const TilePtr&> OnJokerTileReveal;

    void Prepare(int slotsCount);

    const std::vector<TilePtr>& Tiles() const { return _tiles; }
    int SlotsCount() const { return _slotsCount; }
    void UnlockSlot() { ++_slotsCount; }
    void LockSlot() { --_slotsCount; }

    /// Puts a tile beside its like and gives its slot. It is on its way until somebody says otherwise.
    size_t Add(const TilePtr& tile);
    /// The same for a tile that lay here before the player left: it rests at once, and no joker learns from
    /// it.
    size_t AddTileInstantly(const TilePtr& tile);
    bool Remove(const GameplayTileData& tile);
    /// The slot of the tile with this index. When a quick player brings more than fit, those behind take the
    /// places of those that are about to leave.
    size_t SlotOf(size_t index) const;
    /// The index of a tile, -1 for one that is not here.
    int GetTileIndex(const GameplayTileData& tile) const;

    /// Whether there is room, or there will be for one more.
    bool HasAvailableSlots() const;
    /// Whether it is full of tiles that will neither match nor leave, with nothing moving any more.
    bool IsLost() const;
    /// How many threes alike lie here or are on their way, and will leave together.
    int SetsCount() const;
    /// Whether three of this special kind are among them.
    bool WillMatch(SpecialTileType kind) const;
    /// The tiles that rest here and belong to no such three.
    std::vector<TilePtr> LeftOver() const;
    int MatchingTiles() const;
    /// How many others that rest here are like this one.
    int CountAlike(const GameplayTileData& tile) const;
    /// Whether nothing moves, and nothing is about to match.
    bool IsAtRest() const;
    bool OnlyJokersLeft() const;

    /// Takes each group of three alike that rest side by side: the left, the middle and the right tile. They
    /// are marked as matched.
    std::vector<std::array<TilePtr, 3>> TakeTriples();
    /// Takes the pairs that make a symbol.
    std::vector<std::array<TilePtr, 2>> TakeYinYangPairs();
    /// Takes out the tiles that have burst.
    std::vector<TilePtr> RemoveMatchedTiles();

    /// Whether two tiles have the same icon; a reward is never like an icon.
    static bool TryMatchTiles(const GameplayTileData& a, const GameplayTileData& b);
    static bool AreTilesMatch(const GameplayTileData& a, const GameplayTileData& b);
    /// Whether two tiles are the halves of a symbol, of which two are enough.
    static bool MakeSymbol(const GameplayTileData& a, const GameplayTileData& b);

private:
    size_t Insert(const TilePtr& tile, TileItemState state);
    /// The index of the first tile of each three alike.
    std::vector<size_t> FindSets() const;
    /// How many of the first tiles are matched or lie there as three alike.
    size_t CountLeaving(size_t count) const;
    size_t FindTargetPositionIndex(const GameplayTileData& tile) const;
    int TryFindYinYangPositionIndex(const GameplayTileData& tile) const;

    std::vector<TilePtr> _tiles;
    int _slotsCount = MaxMatchingSlots;
};

}  // namespace vantrel
