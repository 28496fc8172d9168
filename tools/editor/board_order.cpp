/*
 * Answers questions about the tiles of a board and moves selected tiles down or up in its list,
 * where a later place means lying higher. A move first puts the selected ids into a working order,
 * then finds a new place for one after the other and shifts the list. Layers are read but not
 * recalculated here, so the searches of one call all see the layers from before it.
 */
#include "tools/editor/board_order.h"

#include <algorithm>
#include <optional>

#include "engine/base/contains.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {

namespace {

using Tiles = std::vector<TileData>;

/// The place in the order of the highest tile under this one, where it goes to lie one step lower. None if
/// nothing lies under it.
std::optional<size_t> PlaceBelow(const Tiles& tiles, size_t index, const std::vector<int>& moving) {
    std::optional<size_t> place;
    for (size_t i = 0; i < index; ++i) {
        if (Contains(moving, tiles[i].Id) || !TileBoard::TileOverlaps(tiles[index], tiles[i])) continue;
        // On equal layers the first one stays: with overlapped tiles on layers 0, 1 and 1 the
        // place is that of the second, so the tile gets below both on layer 1.
        if (!place || tiles[i].Layer > tiles[*place].Layer) place = i;
    }
    return place;
}

// The counterpart for going up: the last tile of the lowest layer over this one. With overlapped
// tiles on layers 2, 2 and 3 it is the second, as the third ends the search.
std::optional<size_t> PlaceAbove(const Tiles& tiles, size_t index, const std::vector<int>& moving) {
    std::optional<size_t> place;
    for (size_t i = index + 1; i < tiles.size(); ++i) {
        if (Contains(moving, tiles[i].Id) || !TileBoard::TileOverlaps(tiles[index], tiles[i])) continue;
        if (place && tiles[i].Layer != tiles[*place].Layer) break;
        place = i;
    }
    return place;
}

// The order comes from the board, not from `ids`, and an id that no tile has is dropped.
std::vector<int> FromBelow(const Tiles& tiles, const std::vector<int>& ids) {
    std::vector<int> order;
    for (const TileData& tile : tiles) {
        if (Contains(ids, tile.Id)) order.push_back(tile.Id);
    }
    return order;
}

/// Brings a tile to another place in the order. Those of `moving` that it overlaps on the way go with it.
void Move(Tiles& tiles, size_t from, size_t to, const std::vector<int>& moving) {
    const bool isDown = to < from;
    std::vector<TileData> group{tiles[from]};
    for (size_t i = from; i != to;) {
        const TileData& next = tiles[isDown ? --i : ++i];
        // The group grows on the way, so a tile also comes along if it touches one that was picked
        // up before, not just the first.
        if (Contains(moving, next.Id) && std::ranges::any_of(group, [&next](const TileData& tile) {
                return TileBoard::TileOverlaps(tile, next);
            }))
            group.push_back(next);
    }
    // Going down, the group is put in front of the others, going up behind them. With A B C,
    // moving C to place 0 gives C A B, and moving A to place 2 gives B C A.
    const auto comesFirst = [&](const TileData& tile) { return Contains(group, tile) == isDown; };
    const auto at = [&tiles](size_t index) { return tiles.begin() + static_cast<std::ptrdiff_t>(index); };
    std::stable_partition(at(std::min(from, to)), at(std::max(from, to) + 1), comesFirst);
}

/// Moves the tiles where `findPlace` says. `order` begins with those that have to make room for the others.
template <class FindPlace>
bool MoveEach(Tiles& tiles, const std::vector<int>& ids, const std::vector<int>& order,
              FindPlace&& findPlace) {
    bool hasMoved = false;
    for (const int id : order) {
        // Looked up anew for each id, because the moves before may have shifted it.
        const auto at = static_cast<size_t>(std::ranges::find(tiles, id, &TileData::Id) - tiles.begin());
        const auto place = findPlace(tiles, at, ids);
        if (!place) continue;
        Move(tiles, at, *place, ids);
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
            // Reports the upper one of a pair. Three equal tiles on layers 0, 1 and 2 give the ids
            // of the upper two.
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
    // Layers count from 0, so the highest plus one is their number. A board without tiles has 0.
    for (const TileData& tile : board.TilesList) layers = std::max(layers, tile.Layer + 1);
    return layers;
}

bool LayerDownSelectedTiles(SingleBoard& board, const std::vector<int>& ids) {
    return MoveEach(board.TilesList, ids, FromBelow(board.TilesList, ids), PlaceBelow);
}

bool LayerUpSelectedTiles(SingleBoard& board, const std::vector<int>& ids) {
    std::vector<int> order = FromBelow(board.TilesList, ids);
    // Going up, the highest has to leave first to make room for those below it.
    std::ranges::reverse(order);
    return MoveEach(board.TilesList, ids, order, PlaceAbove);
}

}  // namespace vantrel
