#include "game/level/play/left_board.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/base/hash.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {

int64_t HashOfIcons(const GameplayLevel& level) {
    std::string icons;
    const auto add = [&icons](const TilePtr& tile) { icons += std::to_string(tile->TileType) + ' '; };
    for (const GameplayBoard& board : level.BoardsList) {
        for (const TilePtr& tile : board.TilesList) {
            add(tile);
            std::ranges::for_each(tile->GoodyBagTileDatas, add);
        }
    }
    return static_cast<int64_t>(Hash64(icons));
}

DealtBoard::DealtBoard(const TileBoard& board) {
    for (const TilePtr& tile : board.Tiles()) {
        _tiles.emplace_back(tile, *tile);
        for (const TilePtr& held : tile->GoodyBagTileDatas) _tiles.emplace_back(held, *held);
    }
}

void DealtBoard::Leave(const TileBoard& board, const std::vector<TilePtr>& rack,
                       TapIntoItChallengeLevelState& left) const {
    for (const TilePtr& tile : board.Tiles()) {
        left.boardTiles.push_back(tile->Id);
        for (const TilePtr& held : tile->GoodyBagTileDatas) left.heldTiles.push_back(held->Id);
    }
    for (const TilePtr& tile : rack) {
        if (tile->State < TileItemState::ThreeMatched) left.inventoryTiles.push_back(tile->Id);
    }
    for (const auto& [tile, dealt] : _tiles) {
        if (tile->State < TileItemState::ThreeMatched && *tile != dealt) left.changedTiles.push_back(*tile);
    }
}

std::vector<TilePtr> DealtBoard::ComeBack(const TapIntoItChallengeLevelState& left, TileBoard& board) const {
    std::vector<TilePtr> inRack;
    for (const auto& [tile, dealt] : _tiles) {
        std::erase_if(tile->GoodyBagTileDatas,
                      [&left](const TilePtr& held) { return !Contains(left.heldTiles, held->Id); });
        if (Contains(left.inventoryTiles, tile->Id)) inRack.push_back(tile);
        if (!Contains(left.boardTiles, tile->Id) && !Contains(left.inventoryTiles, tile->Id))
            board.Remove(*tile);
        else if (!Contains(board.Tiles(), tile))
            board.Add(tile, true);
    }
    for (const auto& [tile, dealt] : _tiles) {
        const auto changed = std::ranges::find(left.changedTiles, tile->Id, &PlayedTile::Id);
        if (changed != left.changedTiles.end()) static_cast<PlayedTile&>(*tile) = *changed;
    }
    // They cover nothing any more, so nothing comes free when they leave the board.
    for (const TilePtr& tile : inRack) tile->State = TileItemState::MovingBoard;
    board.RecalculateExposed();
    return inRack;
}

}  // namespace vantrel
