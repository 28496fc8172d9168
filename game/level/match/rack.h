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

    /// A joker has taken an icon, at the touch or after a while in the rack. It still looks like a joker, and
    /// matches as soon as it is plain.
    Event<const TilePtr&> OnJokerTileReveal;

    void Prepare(int slotsCount);

    const std::vector<TilePtr>& Tiles() const { return _tiles; }
    int SlotsCount() const { return _slotsCount; }
    void UnlockSlot() { ++_slotsCount; }
    void LockSlot() { --_slotsCount; }

    /// Puts it beside its like and gives its slot. It is on its way until somebody says otherwise. What could
    /// happen to it on the board ends here.
    size_t Add(const TilePtr& tile);
    bool Remove(const GameplayTileData& tile);
    /// Where the tile with this index stands. When a quick player brings more than fit, those behind take the
    /// places of those that are about to leave.
    size_t SlotOf(size_t index) const;
    /// -1 for a tile that is not here.
    int GetTileIndex(const GameplayTileData& tile) const;

    /// Whether there is room, or there will be for one more.
    bool HasAvailableSlots() const;
    /// Full of tiles that will neither match nor leave, with nothing moving any more.
    bool IsLost() const;
    /// Three alike that lie here or are on their way, and will leave together.
    int SetsCount() const;
    /// What rests here and belongs to no such three.
    std::vector<TilePtr> LeftOver() const;
    int MatchingTiles() const;
    /// Nothing moves, and nothing is about to match.
    bool IsAtRest() const;
    bool OnlyJokersLeft() const;

    /// Left, middle and right tile of each group of three alike that rest side by side. They are marked as
    /// matched.
    std::vector<std::array<TilePtr, 3>> TakeTriples();
    /// The two halves of a symbol.
    std::vector<std::array<TilePtr, 2>> TakeYinYangPairs();
    /// Takes out what has burst.
    std::vector<TilePtr> RemoveMatchedTiles();

    /// The same icon; a reward is never like an icon.
    static bool TryMatchTiles(const GameplayTileData& a, const GameplayTileData& b);
    static bool AreTilesMatch(const GameplayTileData& a, const GameplayTileData& b);
    /// They are the halves of a symbol, and two are enough.
    static bool MakeSymbol(const GameplayTileData& a, const GameplayTileData& b);

private:
    /// The first one of each three alike.
    std::vector<size_t> FindSets() const;
    /// How many of the first tiles are matched or lie there as three alike.
    size_t CountLeaving(size_t count) const;
    size_t FindTargetPositionIndex(const GameplayTileData& tile) const;
    int TryFindYinYangPositionIndex(const GameplayTileData& tile) const;

    std::vector<TilePtr> _tiles;
    int _slotsCount = MaxMatchingSlots;
};

}  // namespace vantrel
