/*
 * Decides which icon a joker takes and which tile leaves the board in its place. The icon comes
 * from runs of like tiles in the rack: what is left of a run after its triples shows whether a
 * pair or a single tile waits. `GiveTypeToJokers` works before the coming tile is in the rack, and
 * writes icons straight into the shared tiles. `GetRandomTileOfType` then takes away one tile with
 * such an icon.
 */
#include "game/level/match/joker_rules.h"

#include <algorithm>
#include <iterator>

#include "engine/base/random.h"
#include "game/level/levels/tile_board.h"
#include "game/level/match/rack.h"

namespace vantrel {

namespace {

bool IsJoker(const GameplayTileData& tile) { return tile.SpecialTileType == SpecialTileType::Joker; }

// A joker that has its icon counts like a plain tile with it. One that still waits has type 0 and
// ends a run.
bool LendsIcon(const GameplayTileData& tile) {
    return tile.TileType != 0 && (tile.IsPlain() || IsJoker(tile));
}

/// The icon of the first tiles side by side of which so many are left when their triples have gone. Those
/// that leave already may lie between others with their icon, which will close up.
TileType FindLeftOver(std::vector<TilePtr> tiles, size_t count) {
    // Works on a copy, so the rack itself keeps its tiles. Only those in these two states are
    // counted.
    std::erase_if(tiles, [](const TilePtr& tile) {
        return tile->State != TileItemState::MovingMatching && tile->State != TileItemState::Matching;
    });
    for (size_t begin = 0, end = 0; begin < tiles.size(); begin = end) {
        const auto isLike = [&](const TilePtr& tile) {
            return LendsIcon(*tile) && Rack::TryMatchTiles(*tiles[begin], *tile);
        };
        // Set before the `continue`, so that the loop also moves on past a tile that lends no
        // icon.
        end = begin + 1;
        if (!isLike(tiles[begin])) continue;
        while (end < tiles.size() && isLike(tiles[end])) ++end;
        // Five alike leave 2, four leave 1, three leave 0. The first run from the left that fits
        // wins: AABB gives A.
        if ((end - begin) % 3 == count) return tiles[begin]->TileType;
    }
    return 0;
}

}  // namespace

TileType FindPair(const std::vector<TilePtr>& rack) { return FindLeftOver(rack, 2); }

TileType TryGetAvailableTileType(const std::vector<TilePtr>& rack) {
    // A pair goes first because the joker completes it at once. AAAB has none, as its three A
    // leave 0, so the single B is taken.
    const TileType pair = FindPair(rack);
    return pair != 0 ? pair : FindLeftOver(rack, 1);
}

std::vector<TilePtr> GiveTypeToJokers(std::vector<TilePtr>& rack, const TilePtr& coming) {
    std::vector<TilePtr> typed;
    if (IsJoker(*coming)) {
        if (coming->TileType == 0) coming->TileType = TryGetAvailableTileType(rack);
        // A joker that comes with an icon already keeps it and is reported as well. Without one it
        // stays at 0 and waits.
        if (coming->TileType != 0) typed.push_back(coming);
    } else if (coming->IsPlain()) {
        std::ptrdiff_t place = -1;
        // Two at the most, since they make three with the coming tile. A third joker keeps
        // waiting.
        for (auto tile = rack.begin(); tile != rack.end() && typed.size() < 2; ++tile) {
            const bool isLeaving = (*tile)->State == TileItemState::MovingBoard;
            if (!IsJoker(**tile) || (*tile)->TileType != 0 || isLeaving) continue;
            (*tile)->TileType = coming->TileType;
            // Has to be noted before the rotation, after which this place holds another tile.
            typed.push_back(*tile);
            if (place < 0) place = tile - rack.begin();
            std::rotate(rack.begin() + place, tile, tile + 1);
        }
    }
    return typed;
}

TilePtr GetRandomTileOfType(TileBoard& board, TileType type, Random& random) {
    std::vector<TilePtr> alike;
    const auto gather = [&alike, type](const std::vector<TilePtr>& tiles) {
        std::ranges::copy_if(tiles, std::back_inserter(alike), [type](const TilePtr& tile) {
            const bool isOrdinary = tile->SpecialTileType != SpecialTileType::Reward && !IsJoker(*tile);
            return isOrdinary && tile->TileType == type;
        });
    };
    gather(board.Tiles());
    for (const SpecialTileType kind : {SpecialTileType::GoodyBag, SpecialTileType::MagicBox}) {
        if (!alike.empty()) break;
        for (const TilePtr& tile : board.Tiles()) {
            if (tile->SpecialTileType == kind) gather(tile->GoodyBagTileDatas);
        }
    }
    if (alike.empty()) return nullptr;
    const TilePtr chosen = random.GetRandom(alike);
    // Fails for a tile that lies in a bag or a box, as it isn't on the board itself. It is then
    // erased from whatever holds it.
    if (!board.Remove(*chosen)) {
        for (const TilePtr& holder : board.Tiles()) std::erase(holder->GoodyBagTileDatas, chosen);
    }
    return chosen;
}

}  // namespace vantrel
