/*
 * Decides whether the boards of a level can be played, and gathers a message for each rule that
 * one breaks. A check holds two views of a board: the tiles as drawn, with the file's layers, for
 * rules about what may lie on what, and the same board dealt into play, for totals and for reach.
 * The separate rules run one after another and add up their messages, and the general search for
 * unreachable tiles follows only if none of them failed. Curtains are tried out on a deal of their
 * own, because the trial changes its tiles.
 */
#include <algorithm>
#include <map>
#include <set>

#include "engine/base/random.h"
#include "framework/core/enum_names.h"
#include "framework/core/result.h"
#include "game/level/levels/level_data.h"
#include "game/level/levels/reach.h"

namespace vantrel {

namespace {

using enum SpecialTileType;

constexpr int MostExposedWater = 4;
// Twelve hammers leave four stones, and 7 - 4 = 3 slots are just enough for three alike; fifteen
// would leave two.
constexpr int MostHammers = 12;  // each three of them cost one of seven slots, and three alike need three

// Adds up the counts of the entries, not the number of entries, so a list whose entries all have a
// count of 0 is as empty as no list.
int CountContent(const TileData& container) {
    int count = 0;
    for (const GoodyBagTiles& content : container.GoodyBagTiles) count += content.TilesCount;
    return count;
}

// A drawn pile is a single entry in the file but stands for StackSize tiles. The size means
// nothing unless Stacked is set.
int CountOf(const TileData& tile) { return tile.Stacked ? tile.StackSize : 1; }

// A property such as water can be the type of a tile or an effect on a tile of another type, and
// both count here. Kinds without an effect of their own map to Undefined, which must not be looked
// up as if it were one.
bool IsOrCarries(const TileData& tile, SpecialTileType kind) {
    const SpecialTileEffect effect = ToSpecialTileEffect(kind);
    return tile.SpecialTileType == kind ||
           (effect != SpecialTileEffect::Undefined && tile.HasSpecialTileEffect(effect));
}

/// A magic box lets its tiles out below itself, so it also covers what lies there, whatever the layers.
bool HasMagicBoxOverlap(const TileData& tile, const TileData& box) {
    if (box.SpecialTileType != MagicBox) return false;
    TileData area;
    // The file may leave out the size of an ordinary tile, and an area without any extent could
    // not stand for the place below the box.
    area.TileSize = box.TileSize == Vec2i{} ? TileSize : box.TileSize;
    // The y axis points up, so the area is as large as the box and ends where the box begins: a
    // box at {0, 4} of size {2, 2} covers the place {0, 2}.
    area.Position = {box.Position.x, box.Position.y - area.TileSize.y};
    return TileBoard::TileOverlaps(tile, area);
}

bool IsCurtain(const TilePtr& tile) { return tile->SpecialTileType == Curtains; }

/// Shortens each curtain to the icons that it still has, and removes those without any.
void RollUpCurtains(std::vector<TilePtr>& tiles) {
    // Has to come first: a curtain without icons would otherwise shrink to a height of 0 and stay
    // in the list, and the caller takes an empty list of curtains as success.
    std::erase_if(tiles,
                  [](const TilePtr& tile) { return IsCurtain(tile) && tile->CurtainIconIndices.empty(); });
    for (const TilePtr& tile : tiles) {
        if (!IsCurtain(tile)) continue;
        const int icons = static_cast<int>(tile->CurtainIconIndices.size());
        // One icon stands for one tile height. With a TileSize.y of 2, a curtain of height 4 with
        // one icon left gives 4 - 2 * 1 = 2. The lower bound of 0 keeps a curtain that is shorter
        // than its icons from growing.
        const int gone = std::max(tile->TileSize.y - TileSize.y * icons, 0);
        // Moving up by as much as the height shrinks keeps the upper edge in place, so the lowest
        // part of the cloth opens first.
        tile->Position.y += gone;
        tile->TileSize.y -= gone;
    }
}

/// Counts the tiles with each of the author's icons that can be taken while all curtains hang.
std::map<int, int> CountIconsInFront(const GameplayBoard& board) {
    // The board is laid out anew at each call, so curtains that were shortened since the last one
    // hide less. Tiles are looked up by pointer, which works because both boards share them.
    const std::set<TilePtr> hidden = FindOutOfReach(TileBoard(board), {Curtains});
    std::map<int, int> counts;
    for (const TilePtr& tile : board.TilesList) {
        // An icon of 0 means that the author named none, so the tile can't be counted on for a
        // certain icon.
        if (tile->IconIndex != 0 && !hidden.contains(tile)) ++counts[tile->IconIndex];
    }
    return counts;
}

/// The rules for whoever draws a board. They go by the layers of the file, not by those of play.
class BoardCheck {
public:
    // Keeps references to the board and its tiles, so the board must outlive the check. The fixed
    // seed gives the same board the same deal, and with it the same verdict, at each check.
    explicit BoardCheck(const SingleBoard& board)
        : _board(board), _tiles(board.TilesList), _chance(1), _played(GameplayBoard(board, _chance)) {}

    Result Validate() const;

private:
    /// As many as there are in play, with all that others hold.
    int GetSpecialTilesCount(SpecialTileType kind) const { return CountTiles(_played.Tiles(), kind); }
    // Counts the drawn tiles that nothing covers. With skipBlocked, tiles under a locking effect
    // such as a chain are left out, as they lie open but can't be taken yet.
    int GetSpecialTilesExposedCount(SpecialTileType kind, bool skipBlocked) const;
    /// Whether all of a kind can be taken, or leave, while others stay where they are.
    bool AreWithinReach(SpecialTileType kind, const std::vector<SpecialTileType>& staying = {}) const;
    /// Everything that has to go before the tile can be taken, looked for behind a place in the list.
    std::vector<const TileData*> GetAllOverlaps(const TileData& tile, size_t index) const;
    // True if no tile that meets the condition has anything above it, and so also true if no tile
    // meets it.
    template <class Condition>
    bool AreExposed(Condition condition) const;
    bool IsSpecialTilesExposed(SpecialTileType kind) const {
        return AreExposed([kind](const TileData& tile) { return tile.SpecialTileType == kind; });
    }
    /// The colours of all keys or of all locks, in order.
    std::vector<int> ColoursOf(SpecialTileType kind) const;
    bool HasAccessibleKeys() const;
    bool HasEnoughAdjacentTilesForChain() const;
    bool CanAllCurtainsOpen() const;
    bool HoldAtLeast(SpecialTileType container, int count) const;
    Result ValidateSpecificTiles() const;
    Result ValidateCounterLocks(int tilesCount) const;
    Result ValidateReach() const;

    const SingleBoard& _board;
    const std::vector<TileData>& _tiles;
    // Must stay declared before _played: members are initialised in this order, and the deal draws
    // from it.
    Random _chance;
    // The board as dealt, left unchanged by all rules, so that their order has no effect on their
    // outcome.
    const TileBoard _played;
};

// Goes over the drawn tiles only, so what a container holds does not count as exposed. Unlike
// GetAllOverlaps, it compares each tile with the whole list, before and behind it, and asks only
// for direct cover. Tiles on the same layer do not cover each other, but a magic box covers its
// outlet on whatever layer it lies.
int BoardCheck::GetSpecialTilesExposedCount(SpecialTileType kind, bool skipBlocked) const {
    int count = 0;
    for (const TileData& tile : _tiles) {
        if (!IsOrCarries(tile, kind)) continue;
        if (skipBlocked && tile.HasLockedEffect()) continue;
        const bool isCovered = std::ranges::any_of(_tiles, [&](const TileData& other) {
            return &other != &tile && ((other.Layer > tile.Layer && TileBoard::TileOverlaps(tile, other)) ||
                                       HasMagicBoxOverlap(tile, other));
        });
        // An open pile counts with its full size, so a single pile of five water tiles is already
        // over the limit of four.
        if (!isCovered) count += CountOf(tile);
    }
    return count;
}

// Lets the search clear the board while the kinds in staying remain, then looks for the wanted
// kind among what is left. With an empty staying, only tiles that are stuck for good are left. A
// kind that the board lacks counts as within reach.
bool BoardCheck::AreWithinReach(SpecialTileType kind, const std::vector<SpecialTileType>& staying) const {
    return std::ranges::none_of(FindOutOfReach(_played, staying),
                                [kind](const TilePtr& tile) { return tile->SpecialTileType == kind; });
}

std::vector<const TileData*> BoardCheck::GetAllOverlaps(const TileData& tile, size_t index) const {
    // Two marks are needed: a magic box found through its outlet is above, but what lies on the
    // box is not followed for that. If the same box also overlaps on a higher layer, it must still
    // be followed, which a single mark would prevent.
    std::vector<bool> isAbove(_tiles.size()), isFollowed(_tiles.size());
    const auto follow = [&](const auto& self, const TileData& below, size_t from) -> void {
        // Looks only behind the place reached so far, so the index rises with each step down the
        // recursion and the walk ends. If B lies on A and C lies on B but not on A, then C is
        // found for A by way of B.
        for (size_t i = from + 1; i < _tiles.size(); ++i) {
            const TileData& other = _tiles[i];
            if (HasMagicBoxOverlap(below, other)) isAbove[i] = true;
            if (isFollowed[i] || other.Layer <= below.Layer || !TileBoard::TileOverlaps(below, other))
                continue;
            isAbove[i] = isFollowed[i] = true;
            self(self, other, i);
        }
    };
    follow(follow, tile, index);
    std::vector<const TileData*> above;
    // Built from the marks, so the result has the order of the list and names each tile once,
    // however many ways lead to it.
    for (size_t i = 0; i < _tiles.size(); ++i) {
        if (isAbove[i]) above.push_back(&_tiles[i]);
    }
    return above;
}

template <class Condition>
bool BoardCheck::AreExposed(Condition condition) const {
    for (size_t i = 0; i < _tiles.size(); ++i) {
        if (condition(_tiles[i]) && !GetAllOverlaps(_tiles[i], i).empty()) return false;
    }
    return true;
}

// Covers the tiles in play and what they hold directly. Sorting makes two lists comparable as a
// whole: keys 2, 1 match locks 1, 2, while keys 1, 1 do not, though their number is right.
std::vector<int> BoardCheck::ColoursOf(SpecialTileType kind) const {
    std::vector<int> colours;
    const auto note = [&](const TilePtr& tile) {
        if (tile->SpecialTileType == kind) colours.push_back(tile->SpecialTileVariation);
    };
    for (const TilePtr& tile : _played.Tiles()) {
        note(tile);
        std::ranges::for_each(tile->GoodyBagTileDatas, note);
    }
    std::ranges::sort(colours);
    return colours;
}

/// No key may lie under a lock of its own colour, even if another key might open that.
bool BoardCheck::HasAccessibleKeys() const {
    const auto isUnderItsLock = [this](const TilePtr& place) {
        return std::ranges::any_of(_played.Tiles(), [&](const TilePtr& lock) {
            const auto isItsKey = [&lock](const TilePtr& key) {
                return key->SpecialTileType == Key && key->SpecialTileVariation == lock->SpecialTileVariation;
            };
            // A key in a container lies where the container lies, so a bag with the key under its
            // lock is as bad as the key itself.
            const bool hasItsKey = isItsKey(place) || std::ranges::any_of(place->GoodyBagTileDatas, isItsKey);
            return lock->SpecialTileType == Lock && hasItsKey && _played.IsBuriedUnder(*place, *lock);
        });
    };
    // The first part sees each pair of lock and key by itself. The second finds longer rings, such
    // as a key under ice whose fire lies under the lock of that key.
    return std::ranges::none_of(_played.Tiles(), isUnderItsLock) && AreWithinReach(Key);
}

bool BoardCheck::HasEnoughAdjacentTilesForChain() const {
    // Frozen tiles have an icon but do not count as neighbours that open a chain.
    const auto helps = [](SpecialTileType kind) { return KindOf(kind).HasIcon && kind != Frozen; };
    return std::ranges::all_of(_tiles, [&](const TileData& chain) {
        if (chain.SpecialTileType != Chain) return true;
        const auto count = std::ranges::count_if(_tiles, [&](const TileData& tile) {
            return tile.Layer == chain.Layer && helps(tile.SpecialTileType) &&
                   TileBoard::IsAdjacentTile(chain, tile);
        });
        // Strictly more, because a chain starts one level above its variation: a variation of 2
        // takes three neighbours. A pile next to it counts as one.
        return count > chain.SpecialTileVariation;
    });
}

/// Plays with the icons that the author has named, and rolls up the curtains that show them. The deal itself
/// sees to all others.
bool BoardCheck::CanAllCurtainsOpen() const {
    Random chance(1);
    // A separate deal, as the icons and sizes of its curtains are used up below while _played must
    // stay as it is.
    GameplayBoard board(_board, chance);
    for (const TilePtr& tile : board.TilesList) {
        // Icons that no drawn tile has are left to the deal and taken as solvable, so the curtain
        // starts out shorter by their number.
        std::erase_if(tile->CurtainIconIndices, [this](int icon) {
            return std::ranges::none_of(_tiles, [icon](const TileData& t) { return t.IconIndex == icon; });
        });
    }
    std::map<int, int> matched;
    // Repeats until a round brings no new match. Each match adds 3 to a total that can't pass the
    // number of tiles with that icon, so the loop ends.
    for (bool goesOn = true; goesOn;) {
        goesOn = false;
        RollUpCurtains(board.TilesList);
        for (const auto& [icon, count] : CountIconsInFront(board)) {
            // Matched tiles are not removed from the board, so they keep turning up in the count
            // and have to be set off. With three tiles in front, 0 + 3 passes once and 3 + 3 then
            // fails.
            if (matched[icon] + 3 > count) continue;
            matched[icon] += 3;
            goesOn = true;
            for (const TilePtr& tile : board.TilesList) {
                // A match takes one showing of the icon from each curtain, so a curtain that shows
                // the same icon twice needs six such tiles.
                std::vector<int>& icons = tile->CurtainIconIndices;
                const auto shown = std::ranges::find(icons, icon);
                if (shown != icons.end()) icons.erase(shown);
            }
        }
    }
    return std::ranges::none_of(board.TilesList, IsCurtain);
}

bool BoardCheck::HoldAtLeast(SpecialTileType container, int count) const {
    return std::ranges::all_of(_tiles, [&](const TileData& tile) {
        return tile.SpecialTileType != container || CountContent(tile) >= count;
    });
}

Result BoardCheck::ValidateSpecificTiles() const {
    std::map<int, int> counts;
    for (const TileData& tile : _tiles) {
        // The clock is left out, as its icon does not take part in a match of three.
        if (tile.IconIndex != 0 && tile.SpecialTileType != TickerBlockClock) ++counts[tile.IconIndex];
    }
    Result result;
    for (const auto& [index, count] : counts) {
        result.AssertError(count % 3 == 0,
                           "The number of specific tiles must be a multiple of 3.\nSpecific tile index:" +
                               std::to_string(index) + " Count:" + std::to_string(count));
    }
    return result;
}

// A clock may ask for fewer tiles than tilesCount, but not for as many: with six on the board, 5
// passes and 6 fails. A board with neither clocks nor counter locks passes with 0 on both sides of
// the last comparison.
Result BoardCheck::ValidateCounterLocks(int tilesCount) const {
    if (!IsSpecialTilesExposed(TickerBlock) || !IsSpecialTilesExposed(TickerBlockClock)) {
        return Result::Failure("All counter lock tiles must be exposed");
    }
    size_t reached = 0;
    for (const std::vector<TilePtr>& night : BuildLockChains(_played)) {
        if (night[0]->SpecialTileVariation >= tilesCount)
            return Result::Failure("Counter lock requires more tile than available on the board");
        // The clock stands first in its chain, so the rest are the locks tied to it. Locks that no
        // chain reaches make the sum fall short of the total.
        reached += night.size() - 1;
    }
    return static_cast<int>(reached) == GetSpecialTilesCount(TickerBlock)
               ? Result()
               : Result::Failure("Counter lock must be connected to the clock tile");
}

/// Finds the remaining tiles that wait for each other, and those that can't be taken at all.
Result BoardCheck::ValidateReach() const {
    // The set names each kind once and in alphabetical order, so the message does not depend on
    // the order of the search.
    std::set<std::string> names;
    for (const TilePtr& tile : FindOutOfReach(_played)) names.insert(KindOf(tile->SpecialTileType).Name);
    std::string list;
    for (const std::string& name : names) list += (list.empty() ? "" : ", ") + name;
    return names.empty() ? Result() : Result::Failure("Some tiles can never be reached: " + list);
}

// Each rule is evaluated even if an earlier one failed, and the messages keep this order. The
// tests compare whole lists of them, so moving a rule changes what they see.
Result BoardCheck::Validate() const {
    const int water = GetSpecialTilesCount(Water), barriers = GetSpecialTilesCount(Barrier),
              mallets = GetSpecialTilesCount(Bomb);
    const int keys = GetSpecialTilesCount(Key), switching = GetSpecialTilesCount(Switching),
              hammers = GetSpecialTilesCount(Hammer);
    const int fire = GetSpecialTilesCount(Fire), frozen = GetSpecialTilesCount(Frozen);
    // The tiles in play that have an icon, including those held in containers; the rules on
    // jokers, on threes and on empty boards build on it.
    int dealt = 0;
    const auto count = [&dealt](const TilePtr& tile) {
        dealt += KindOf(tile->SpecialTileType).HasIcon ? 1 : 0;
    };
    for (const TilePtr& tile : _played.Tiles()) {
        count(tile);
        for (const TilePtr& held : tile->GoodyBagTileDatas) count(held);
    }

    Result result;
    result.AssertError(water % 3 == 0, "Water tiles count must be multiple of 3.");
    result.AssertError(
        GetSpecialTilesExposedCount(Water, true) <= MostExposedWater,
        "We can't have more then " + std::to_string(MostExposedWater) + " exposed water tiles");
    result.AssertError(mallets == 0 || mallets == 3, "Mallet count must be 3.");
    result.AssertError(fire == 0 || fire == 3, "Fire count must be 3.");
    result.AssertError(_board.GoldenTilesCount % 3 == 0, "Golden tiles count must be multiple of 3.");
    // The total includes barriers in containers and the exposed count does not, so a barrier
    // inside a container breaks this rule too.
    result.AssertError(GetSpecialTilesExposedCount(Barrier, false) == barriers,
                       "Tiles can’t be placed on top of a Barrier");
    result.AssertError(barriers == 0 || mallets == 3, "Barrier is configured without Mallets");
    result.AssertError(barriers > 0 || mallets == 0, "Mallets are configured without Barrier");
    // Mallets are what clears a barrier, so they have to be reachable while it still stands; the
    // same goes for fire and ice below.
    result.AssertError(AreWithinReach(Bomb, {Barrier}), "Mallets are under the Barrier");
    result.AssertError(frozen == 0 || fire == 3, "Frozen is configured without Fire");
    result.AssertError(frozen > 0 || fire == 0, "Fire are configured without Frozen");
    result.AssertError(ColoursOf(Key) == ColoursOf(Lock),
                       "The number of Locks doesn't match the number of Keys.");
    result.AssertError(AreWithinReach(Fire, {Frozen}), "Fire tile can't be under the Frozen.");
    result.AssertError(keys == 0 || HasAccessibleKeys(),
                       "All Keys are inaccessible (e.g. all Keys are under the Locks).");
    result.AssertError(GetSpecialTilesExposedCount(Key, true) == 0, "Key tiles can't be exposed.");
    result.AssertError(GetSpecialTilesCount(Gift) <= 1, "You can't have more than 1 gift tile");
    result.AssertError(GetSpecialTilesExposedCount(Gift, false) == 0, "Gift tiles can't be exposed.");
    // Each joker needs two tiles with an icon: four jokers need eight, so six tiles are too few
    // and nine will do.
    result.AssertError(dealt >= 2 * GetSpecialTilesCount(Joker), "Too many jokers.");
    // Adds the drawn switching tiles to those that the deal hands out; only a sum of exactly 1 is
    // refused.
    result.AssertError(switching + _board.SwitchingTilesCount != 1, "You can't have only one switching tile");
    result.AssertError(hammers <= MostHammers,
                       "Too many hammers: their stones leave no room for three tiles.");
    result.AssertError(GetSpecialTilesCount(Yin) == GetSpecialTilesCount(Yang),
                       "Yin and Yang come in pairs.");
    for (const TileKind& kind : TileKinds()) {
        if (!kind.MatchesByKind || kind.Type == Bomb || kind.Type == Fire) continue;  // these come once
        result.AssertError(GetSpecialTilesCount(kind.Type) % 3 == 0,
                           std::string(EnumName(kind.Type)) + " tiles count must be multiple of 3.");
    }
    result.AssertError(HoldAtLeast(GoodyBag, 1), "Goody bags cannot be empty");
    result.AssertError(HoldAtLeast(Conveyor, 1), "Conveyor cannot be empty");
    result.AssertError(HoldAtLeast(MagicBox, 1), "Magic Box cannot be empty");
    result.AssertError(HoldAtLeast(Escalator, 2), "Escalator cannot have less then 2 tiles inside");
    result.AssertError(IsSpecialTilesExposed(Lock), "Tiles cannot be placed on the lock.");
    result.AssertError(IsSpecialTilesExposed(Curtains), "Tiles cannot be placed on the curtain.");
    result.AssertError(CanAllCurtainsOpen(), "The icons of a curtain must be within reach.");
    result.AssertError(AreExposed([](const TileData& tile) { return !tile.Connections.empty(); }),
                       "All connected tiles have to be exposed.");
    result.AssertError(IsSpecialTilesExposed(Conveyor), "All conveyor tiles have to be exposed.");
    result.AssertError(IsSpecialTilesExposed(Escalator), "All escalators tiles have to be exposed.");
    result.AssertError(HasEnoughAdjacentTilesForChain(),
                       "Chain doesn't have enough adjacent tiles to unlock");
    result.AssertError(dealt % 3 == 0, "The number of tiles must be a multiple of 3.");
    result.AssertError(dealt > 0 || GetSpecialTilesCount(Reward) > 0, "Sub-level can't have 0 tiles.");
    // Fire and hammers have no part in dealt but count towards what a clock may ask for.
    result.AddResult(ValidateSpecificTiles()).AddResult(ValidateCounterLocks(fire + hammers + dealt));
    // Run last and only on a board that passed so far, since most faults above also leave tiles
    // stuck and would be reported a second time in vaguer words.
    return result.Failed() ? result : ValidateReach();
}

}  // namespace

// Stops at the first board with a fault and puts its number, counted from 1, behind that board's
// messages. A level without boards passes.
Result LevelData::Validate() const {
    Result result;
    for (size_t i = 0; i < BoardsList.size() && result.Success(); ++i) {
        result.AddResult(BoardCheck(BoardsList[i]).Validate());
        if (result.Failed()) result.AddMessage("Board numbed " + std::to_string(i + 1));
    }
    return result;
}

}  // namespace vantrel
