#include "game/level/match/shuffle_rules.h"

#include <algorithm>
#include <tuple>

#include "engine/base/random.h"

namespace vantrel {

namespace {

/// What a curtain wants matched could get lost behind it, and the way out of a magic box could be blocked.
bool IsInFixedPlace(const TileBoard& board, const GameplayTileData& tile) {
    return std::any_of(board.Tiles().begin(), board.Tiles().end(), [&](const TilePtr& other) {
        const SpecialTileType kind = other->SpecialTileType;
        return (kind == SpecialTileType::Curtains && TileBoard::TileOverlaps(*other, tile)) ||
               (kind == SpecialTileType::MagicBox && TileBoard::TileOverlaps(MouthOf(*other), tile));
    });
}

}  // namespace

std::vector<TilePtr> FindShuffled(const TileBoard& board) {
    std::vector<TilePtr> shuffled;
    std::copy_if(board.Tiles().begin(), board.Tiles().end(), std::back_inserter(shuffled),
                 [&](const TilePtr& tile) {
                     const bool isFree = !tile->IsFixed && !tile->IsHeld() &&
                                         KindOf(tile->SpecialTileType).Shuffle != TileShuffle::Never;
                     return isFree && board.FindConnected(*tile).empty() && !IsInFixedPlace(board, *tile);
                 });
    return shuffled;
}

void ExchangePlaces(const std::vector<TilePtr>& tiles, Random& random) {
    const auto placeOf = [](GameplayTileData& tile) {
        return std::tie(tile.Id, tile.Layer, tile.Position, tile.Stacked, tile.StackSize, tile.StackDirection,
                        tile.StackLayer, tile.IsConveyorTile, tile.IsEscalatorTile);
    };
    std::vector<std::tuple<int, int, Vec2i, bool, int, StackDirection, int, bool, bool>> places;
    for (const TilePtr& tile : tiles) places.push_back(placeOf(*tile));
    random.ChangePlaces(places);
    for (size_t i = 0; i < tiles.size(); ++i) placeOf(*tiles[i]) = places[i];
}

}  // namespace vantrel
