#include <algorithm>
#include <map>

#include "engine/base/random.h"
#include "framework/core/enum_names.h"
#include "framework/core/result.h"
#include "game/level/levels/level_data.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {

namespace {

using enum SpecialTileType;

constexpr int MostExposedWater = 4;

TileContent ContentOf(const TileData& tile) { return KindOf(tile.SpecialTileType).Content; }

int CountContent(const TileData& container) {
    int count = 0;
    for (const GoodyBagTiles& content : container.GoodyBagTiles) count += content.TilesCount;
    return count;
}

int CountOf(const TileData& tile) { return tile.Stacked ? tile.StackSize : 1; }

bool IsOrCarries(const TileData& tile, SpecialTileType kind) {
    const SpecialTileEffect effect = ToSpecialTileEffect(kind);
    return tile.SpecialTileType == kind ||
           (effect != SpecialTileEffect::Undefined && tile.HasSpecialTileEffect(effect));
}

/// A magic box lets its tiles out below itself, so it also covers what lies there, whatever the layers.
bool HasMagicBoxOverlap(const TileData& tile, const TileData& box) {
    if (box.SpecialTileType != MagicBox) return false;
    TileData area;
    area.TileSize = box.TileSize == Vec2i{} ? TileSize : box.TileSize;
    area.Position = {box.Position.x, box.Position.y - area.TileSize.y};
    return TileBoard::TileOverlaps(tile, area);
}

/// The rules for whoever draws a board. They go by the layers of the file, not by those of play.
class BoardCheck {
public:
    explicit BoardCheck(const SingleBoard& board)
        : _board(board), _tiles(board.TilesList), _chance(1), _played(board, _chance) {}

    Result Validate() const;

private:
    /// As many as there are in play, with all that others hold.
    int GetSpecialTilesCount(SpecialTileType kind) const { return _played.GetSpecialTilesCount(kind); }
    int GetSpecialTilesExposedCount(SpecialTileType kind, bool skipBlocked) const;
    std::vector<TileData> GetSpecialTiles(SpecialTileType kind) const;
    /// Everything that has to go before the tile can be taken, looked for behind a place in the list.
    std::vector<const TileData*> GetAllOverlaps(const TileData& tile, size_t index) const;
    template <class Condition>
    bool AreExposed(Condition condition) const;
    bool IsSpecialTilesExposed(SpecialTileType kind) const {
        return AreExposed([kind](const TileData& tile) { return tile.SpecialTileType == kind; });
    }
    bool IsNoneUnder(SpecialTileType kind, SpecialTileType cover) const;
    bool HasAccessibleKeys() const;
    bool HasEnoughAdjacentTilesForChain() const;
    bool HoldAtLeast(SpecialTileType container, int count) const;
    Result ValidateSpecificTiles() const;
    Result ValidateCounterLocks(int tilesCount) const;

    const SingleBoard& _board;
    const std::vector<TileData>& _tiles;
    Random _chance;
    const GameplayBoard _played;
};

int BoardCheck::GetSpecialTilesExposedCount(SpecialTileType kind, bool skipBlocked) const {
    int count = 0;
    for (const TileData& tile : _tiles) {
        if (!IsOrCarries(tile, kind)) continue;
        if (skipBlocked && tile.HasLockedEffect()) continue;
        const bool isCovered = std::ranges::any_of(_tiles, [&](const TileData& other) {
            return &other != &tile && ((other.Layer > tile.Layer && TileBoard::TileOverlaps(tile, other)) ||
                                       HasMagicBoxOverlap(tile, other));
        });
        if (!isCovered) count += CountOf(tile);
    }
    return count;
}

std::vector<TileData> BoardCheck::GetSpecialTiles(SpecialTileType kind) const {
    std::vector<TileData> found;
    for (const TileData& tile : _tiles) {
        if (tile.SpecialTileType == kind) {
            found.push_back(tile);
        } else if (ContentOf(tile) == TileContent::Inside) {
            for (const GoodyBagTiles& content : tile.GoodyBagTiles) {
                if (content.SpecialTileType != kind) continue;
                found.push_back(tile);
                found.back().SpecialTileType = kind;
                found.back().SpecialTileVariation = content.SpecialTileVariation;
            }
        }
    }
    return found;
}

std::vector<const TileData*> BoardCheck::GetAllOverlaps(const TileData& tile, size_t index) const {
    std::vector<bool> isAbove(_tiles.size()), isFollowed(_tiles.size());
    const auto follow = [&](const auto& self, const TileData& below, size_t from) -> void {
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

/// What others carry or hold lies on the tile as well, at once or later.
bool BoardCheck::IsNoneUnder(SpecialTileType kind, SpecialTileType cover) const {
    const auto covers = [cover](const TileData& above) {
        return IsOrCarries(above, cover) ||
               std::ranges::any_of(above.GoodyBagTiles, [cover](const GoodyBagTiles& held) {
                   return held.SpecialTileType == cover;
               });
    };
    for (const TileData& tile : GetSpecialTiles(kind)) {
        for (const TileData* above : GetAllOverlaps(tile, 0)) {
            if (covers(*above)) return false;
        }
    }
    return true;
}

bool BoardCheck::HasAccessibleKeys() const {
    bool isOneFree = false;
    for (const TileData& key : GetSpecialTiles(Key)) {
        bool isLocked = false;
        for (const TileData* above : GetAllOverlaps(key, 0)) {
            if (above->SpecialTileType != Lock) continue;
            if (above->SpecialTileVariation == key.SpecialTileVariation) return false;
            isLocked = true;
        }
        isOneFree = isOneFree || !isLocked;
    }
    return isOneFree;
}

bool BoardCheck::HasEnoughAdjacentTilesForChain() const {
    const auto helps = [](SpecialTileType kind) { return KindOf(kind).HasIcon && kind != Frozen; };
    return std::ranges::all_of(_tiles, [&](const TileData& chain) {
        if (chain.SpecialTileType != Chain) return true;
        const auto count = std::ranges::count_if(_tiles, [&](const TileData& tile) {
            return tile.Layer == chain.Layer && helps(tile.SpecialTileType) &&
                   TileBoard::IsAdjacentTile(chain, tile);
        });
        return count > chain.SpecialTileVariation;
    });
}

bool BoardCheck::HoldAtLeast(SpecialTileType container, int count) const {
    return std::ranges::all_of(_tiles, [&](const TileData& tile) {
        return tile.SpecialTileType != container || CountContent(tile) >= count;
    });
}

Result BoardCheck::ValidateSpecificTiles() const {
    std::map<int, int> counts;
    for (const TileData& tile : _tiles) {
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

Result BoardCheck::ValidateCounterLocks(int tilesCount) const {
    if (!IsSpecialTilesExposed(TickerBlock) || !IsSpecialTilesExposed(TickerBlockClock)) {
        return Result::Failure("All counter lock tiles must be exposed");
    }
    const std::vector<TileData> clocks = GetSpecialTiles(TickerBlockClock);
    std::vector<TileData> locks = GetSpecialTiles(TickerBlock);
    for (const TileData& clock : clocks) {
        if (clock.SpecialTileVariation >= tilesCount)
            return Result::Failure("Counter lock requires more tile than available on the board");
    }
    for (const TileData& clock : clocks) {
        std::vector<TileData> chain{clock};
        for (size_t i = 0; i < chain.size(); ++i) {
            const auto joined = std::stable_partition(locks.begin(), locks.end(), [&](const TileData& lock) {
                return !TileBoard::IsAdjacentTile(chain[i], lock);
            });
            chain.insert(chain.end(), joined, locks.end());
            locks.erase(joined, locks.end());
        }
    }
    return locks.empty() ? Result() : Result::Failure("Counter lock must be connected to the clock tile");
}

Result BoardCheck::Validate() const {
    const int water = GetSpecialTilesCount(Water), barriers = GetSpecialTilesCount(Barrier),
              mallets = GetSpecialTilesCount(Bomb);
    const int keys = GetSpecialTilesCount(Key), switching = GetSpecialTilesCount(Switching),
              hammers = GetSpecialTilesCount(Hammer);
    const int fire = GetSpecialTilesCount(Fire), frozen = GetSpecialTilesCount(Frozen);
    int dealt = 0, ordinary = 0;
    const auto count = [&](const TilePtr& tile) {
        if (!KindOf(tile->SpecialTileType).HasIcon) return;
        ++dealt;
        ordinary += tile->HasLockedEffect() || tile->HasSpecialTileEffect(SpecialTileEffect::Water) ? 0 : 1;
    };
    for (const TilePtr& tile : _played.TilesList) {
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
    result.AssertError(GetSpecialTilesExposedCount(Barrier, false) == barriers,
                       "Tiles can’t be placed on top of a Barrier");
    result.AssertError(barriers == 0 || mallets == 3, "Barrier is configured without Mallets");
    result.AssertError(barriers > 0 || mallets == 0, "Mallets are configured without Barrier");
    result.AssertError(IsNoneUnder(Bomb, Barrier), "Mallets are under the Barrier");
    result.AssertError(frozen == 0 || fire == 3, "Frozen is configured without Fire");
    result.AssertError(frozen > 0 || fire == 0, "Fire are configured without Frozen");
    result.AssertError(keys == GetSpecialTilesCount(Lock),
                       "The number of Locks doesn't match the number of Keys.");
    result.AssertError(IsNoneUnder(Fire, Frozen), "Fire tile can't be under the Frozen.");
    result.AssertError(keys == 0 || HasAccessibleKeys(),
                       "All Keys are inaccessible (e.g. all Keys are under the Locks).");
    result.AssertError(GetSpecialTilesExposedCount(Key, true) == 0, "Key tiles can't be exposed.");
    result.AssertError(GetSpecialTilesCount(Gift) <= 1, "You can't have more than 1 gift tile");
    result.AssertError(GetSpecialTilesExposedCount(Gift, false) == 0, "Gift tiles can't be exposed.");
    result.AssertError(ordinary >= 2 * GetSpecialTilesCount(Joker), "Too many jokers.");
    result.AssertError(switching + _board.SwitchingTilesCount != 1, "You can't have only one switching tile");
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
    result.AssertError(AreExposed([](const TileData& tile) { return !tile.Connections.empty(); }),
                       "All connected tiles have to be exposed.");
    result.AssertError(IsSpecialTilesExposed(Conveyor), "All conveyor tiles have to be exposed.");
    result.AssertError(IsSpecialTilesExposed(Escalator), "All escalators tiles have to be exposed.");
    result.AssertError(HasEnoughAdjacentTilesForChain(),
                       "Chain doesn't have enough adjacent tiles to unlock");
    result.AssertError(dealt % 3 == 0, "The number of tiles must be a multiple of 3.");
    result.AssertError(dealt > 0 || GetSpecialTilesCount(Reward) > 0, "Sub-level can't have 0 tiles.");
    return result + ValidateSpecificTiles() + ValidateCounterLocks(fire + hammers + dealt);
}

}  // namespace

Result LevelData::Validate() const {
    Result result;
    for (size_t i = 0; i < BoardsList.size() && result.Success(); ++i) {
        result.AddResult(BoardCheck(BoardsList[i]).Validate());
        if (result.Failed()) result.AddMessage("Board numbed " + std::to_string(i + 1));
    }
    return result;
}

}  // namespace vantrel
