#include "tools/editor/board_order.h"

#include <algorithm>
#include <optional>

#include "engine/base/contains.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {

namespace {

using Tiles = std::vector<TileData>;

/// The place in the order that brings the tile one step down.
std::optional<size_t> PlaceBelow(const Tiles& tiles, size_t index, const std::vector<int>& moving) {
    std::optional<size_t> place;
    for (size_t i = 0; i < index; ++i) {
        if (Contains(moving, tiles[i].Id) || !TileBoard::TileOverlaps(tiles[index], tiles[i])) continue;
        if (!place || tiles[i].Layer > tiles[*place].Layer) place = i;
    }
    return place;
}

std::optional<size_t> PlaceAbove(const Tiles& tiles, size_t index, const std::vector<int>& moving) {
    std::optional<size_t> place;
    for (size_t i = index + 1; i < tiles.size(); ++i) {
        if (Contains(moving, tiles[i].Id) || !TileBoard::TileOverlaps(tiles[index], tiles[i])) continue;
        if (place && tiles[i].Layer != tiles[*place].Layer) break;
        place = i;
    }
    return place;
}

std::vector<int> FromBelow(const Tiles& tiles, const std::vector<int>& ids) {
    std::vector<int> order;
    for (const TileData& tile : tiles) {
        if (Contains(ids, tile.Id)) order.push_back(tile.Id);
    }
    return order;
}

/// In the order in which the tiles make room for each other.
template <class FindPlace>
bool MoveEach(Tiles& tiles, const std::vector<int>& ids, const std::vector<int>& order,
              FindPlace&& findPlace) {
    bool hasMoved = false;
    for (const int id : order) {
        const auto at = std::ranges::find(tiles, id, &TileData::Id);
        const auto place = findPlace(tiles, static_cast<size_t>(at - tiles.begin()), ids);
        if (!place) continue;
        const auto to = tiles.begin() + static_cast<std::ptrdiff_t>(*place);
        if (to < at) {
            std::rotate(to, at, at + 1);
        } else {
            std::rotate(at, at + 1, to + 1);
        }
        hasMoved = true;
    }
    return hasMoved;
}

}  // namespace

std::set<int> TryFindDuplicatedTiles(const SingleBoard& board) {
    std::set<int> duplicated;
    const Tiles& tiles = board.TilesList;
    for (size_t i = 0; i < tiles.size(); ++i) {
        for (size_t below = 0; below < i; ++below) {
            if (tiles[i].Position == tiles[below].Position && tiles[i].TileSize == tiles[below].TileSize &&
                tiles[i].Layer == tiles[below].Layer + 1)
                duplicated.insert(tiles[i].Id);
        }
    }
    return duplicated;
}

bool IsExposed(const SingleBoard& board, const TileData& tile) {
    return std::ranges::none_of(board.TilesList, [&](const TileData& other) {
        return other.Layer > tile.Layer && TileBoard::TileOverlaps(tile, other);
    });
}

int GetTilesCount(const SingleBoard& board) {
    int count = 0;
    for (const TileData& tile : board.TilesList) count += tile.Stacked ? tile.StackSize : 1;
    return count;
}

int GetMaxLayer(const SingleBoard& board) {
    int layers = 0;
    for (const TileData& tile : board.TilesList) layers = std::max(layers, tile.Layer + 1);
    return layers;
}

bool LayerDownSelectedTiles(SingleBoard& board, const std::vector<int>& ids) {
    return MoveEach(board.TilesList, ids, FromBelow(board.TilesList, ids), PlaceBelow);
}

bool LayerUpSelectedTiles(SingleBoard& board, const std::vector<int>& ids) {
    std::vector<int> order = FromBelow(board.TilesList, ids);
    std::ranges::reverse(order);
    return MoveEach(board.TilesList, ids, order, PlaceAbove);
}

}  // namespace vantrel
