#include "game/level/match/power_up_hint.h"

#include <algorithm>
#include <map>

namespace vantrel {

namespace {

using Kind = SpecialTileType;

/// Tiles that match have the same: their icon, or their kind when they have none.
std::pair<TileType, Kind> LikenessOf(const GameplayTileData& tile) {
    return {tile.TileType, tile.TileType == 0 ? tile.SpecialTileType : Kind::Undefined};
}

/// Whether nobody knows yet what the tile shows.
bool IsHidden(const TilePtr& tile) { return KindOf(tile->SpecialTileType).HasIcon && !tile->IsForRack(); }

}  // namespace

bool IsHintRequired(const TileBoard& board, const Rack& rack) {
    std::map<std::pair<TileType, Kind>, int> held, within;
    std::map<Kind, int> symbols;  // in the rack
    int count = 0, jokers = 0;
    for (const TilePtr& tile : rack.Tiles()) {
        if (tile->State != TileItemState::MovingMatching && tile->State != TileItemState::Matching) continue;
        ++held[LikenessOf(*tile)];
        ++symbols[tile->SpecialTileType];
        ++count;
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
    const int surplus = symbols[Kind::Yin] - symbols[Kind::Yang];
    if ((surplus > 0 && isYangWithin) || (surplus < 0 && isYinWithin)) return false;
    return std::ranges::none_of(held, [&](const auto& entry) {
        const auto& [likeness, alike] = entry;
        const bool isHelpedByJokers =
            likeness.first != 0 && ((alike == 2 && jokers > 0) || (alike == 1 && free == 2 && jokers == 2));
        return alike + std::min(within[likeness], free) >= 3 || isHelpedByJokers;
    });
}

}  // namespace vantrel
