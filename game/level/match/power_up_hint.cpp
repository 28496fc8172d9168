#include "game/level/match/power_up_hint.h"

#include <algorithm>
#include <map>

namespace vantrel {

namespace {

using Kind = SpecialTileType;

/// Tiles that match have the same: their icon, or their kind when they have none. Rewards have numbers of
/// their own, so they need both.
std::pair<TileType, Kind> LikenessOf(const GameplayTileData& tile) {
    const bool hasIcon = tile.TileType != 0 && tile.SpecialTileType != Kind::Reward;
    return {tile.TileType, hasIcon ? Kind::Undefined : tile.SpecialTileType};
}

/// Whether nobody knows yet what the tile shows.
bool IsHidden(const TilePtr& tile) { return KindOf(tile->SpecialTileType).HasIcon && !tile->IsForRack(); }

}  // namespace

bool IsHintRequired(const TileBoard& board, const Rack& rack) {
    std::map<std::pair<TileType, Kind>, int> held, within;
    int count = 0, jokers = 0;
    int lonelyYins = 0;  // in the rack; below 0 when it has more yangs
    for (const TilePtr& tile : rack.Tiles()) {
        if (tile->State != TileItemState::MovingMatching && tile->State != TileItemState::Matching) continue;
        ++count;
        if (tile->IsYinYangTile()) {
            lonelyYins += tile->SpecialTileType == Kind::Yin ? 1 : -1;
        } else {
            ++held[LikenessOf(*tile)];
        }
    }
    const int free = rack.SlotsCount() - count;
    if (free != 1 && free != 2) return false;

    bool isYinWithin = false, isYangWithin = false;
    for (const TilePtr& tile : free == 2 ? board.GetTopTwoLayersTiles() : board.GetExposedOnly()) {
        if (IsHidden(tile)) continue;
        if (tile->SpecialTileType == Kind::Joker) {
            ++jokers;
        } else if (tile->SpecialTileType == Kind::Yin) {
            isYinWithin = true;
        } else if (tile->SpecialTileType == Kind::Yang) {
            isYangWithin = true;
        } else {
            ++within[LikenessOf(*tile)];
        }
    }
    if ((lonelyYins > 0 && isYangWithin) || (lonelyYins < 0 && isYinWithin)) return false;
    return std::ranges::none_of(held, [&](const auto& entry) {
        const auto& [likeness, alike] = entry;
        const bool isHelpedByJokers =
            likeness.second == Kind::Undefined &&
            ((alike == 2 && jokers > 0) || (alike == 1 && free == 2 && jokers == 2));
        return alike + std::min(within[likeness], free) >= 3 || isHelpedByJokers;
    });
}

}  // namespace vantrel
