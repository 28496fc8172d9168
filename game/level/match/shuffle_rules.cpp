#include "game/level/match/shuffle_rules.h"

#include <algorithm>
#include <tuple>

#include "engine/base/random.h"

namespace vantrel {

namespace {

/// Whether a shuffle must leave the tile where it is. Tiles that a curtain waits for could get lost behind
/// it, or behind a lock whose key lies there, and the way out of a magic box could be blocked.
bool IsInFixedPlace(const TileBoard& board, const GameplayTileData& tile) {
    const bool hangsCurtain = std::ranges::any_of(board.Tiles(), [](const TilePtr& other) {
        return other->SpecialTileType == SpecialTileType::Curtains;
    });
    return std::ranges::any_of(board.Tiles(), [&](const TilePtr& other) {
        const SpecialTileType kind = other->SpecialTileType;
        const bool hides =
            hangsCurtain && (kind == SpecialTileType::Curtains || kind == SpecialTileType::Lock);
        return (hides && board.IsBuriedUnder(tile, *other)) ||
               (kind == SpecialTileType::MagicBox && TileBoard::TileOverlaps(MouthOf(*other), tile));
    });
}

}  // namespace

bool CanBeShuffled(const TileBoard& board, const GameplayTileData& tile) {
    // A larger tile would cover what lies beside the place of a small one.
    const bool isFree = !tile.IsFixed && !tile.HasLockedEffect() && tile.TileSize == TileSize &&
                        KindOf(tile.SpecialTileType).Shuffle != TileShuffle::Never;
    return isFree && board.FindConnected(tile).empty() && !IsInFixedPlace(board, tile);
}

std::vector<TilePtr> ExchangeFaces(const std::vector<TilePtr>& tiles, Random& random) {
    using Place = std::tuple<int, int, Vec2i, bool, int, StackDirection, int, bool, bool>;
    const auto placeOf = [](GameplayTileData& tile) {
        return std::tie(tile.Id, tile.Layer, tile.Position, tile.Stacked, tile.StackSize, tile.StackDirection,
                        tile.StackLayer, tile.IsConveyorTile, tile.IsEscalatorTile);
    };
    std::vector<std::pair<TilePtr, GameplayTileData>> faces;
    for (const TilePtr& tile : tiles) faces.emplace_back(tile, *tile);
    random.ChangePlaces(faces);
    std::vector<TilePtr> before;
    for (size_t i = 0; i < tiles.size(); ++i) {
        const Place place = placeOf(*tiles[i]);
        *tiles[i] = faces[i].second;
        placeOf(*tiles[i]) = place;
        before.push_back(faces[i].first);
    }
    return before;
}

}  // namespace vantrel
