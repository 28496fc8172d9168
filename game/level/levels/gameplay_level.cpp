#include "game/level/levels/gameplay_level.h"

#include <algorithm>

#include "engine/base/random.h"

namespace vantrel {

namespace {

/// The tiles that a container brings along, numbered from `id`.
std::vector<TilePtr> ContentOf(const TileData& container, int id) {
    std::vector<TilePtr> tiles;
    for (const GoodyBagTiles& content : container.GoodyBagTiles) {
        for (int i = 0; i < content.TilesCount; ++i) {
            TileData tile;
            tile.Position = container.Position;
            tile.Layer = container.Layer;
            tile.SpecialTileType = content.SpecialTileType;
            tile.SpecialTileVariation = content.SpecialTileVariation;
            // Rewards are told apart by their icon, and containers name none.
            if (content.SpecialTileType == SpecialTileType::Reward)
                tile.IconIndex = content.SpecialTileVariation + 1;
            tiles.push_back(std::make_shared<GameplayTileData>(id++, tile, 0));
        }
    }
    return tiles;
}

std::vector<TilePtr> ConveyorContent(const TileData& conveyor, int id, Random& random) {
    std::vector<TilePtr> tiles = ContentOf(conveyor, id);
    random.Shuffle(tiles);
    for (size_t i = 0; i < tiles.size(); ++i) {
        GameplayTileData& tile = *tiles[i];
        tile.Id = id++;
        tile.Position = PlaceOnConveyor(conveyor, static_cast<int>(i));
        tile.Layer = conveyor.Layer + 1;
        tile.IsConveyorTile = true;
    }
    return tiles;
}

std::vector<TilePtr> EscalatorContent(const TileData& escalator, int id, Random& random) {
    std::vector<TilePtr> tiles = ContentOf(escalator, id);
    random.Shuffle(tiles);
    for (size_t i = 0; i < tiles.size(); ++i) {
        tiles[i]->Stacked = tiles[i]->IsEscalatorTile = true;
        tiles[i]->StackLayer = static_cast<int>(i);
    }
    return tiles;
}

}  // namespace

TileData MouthOf(const TileData& box) {
    TileData mouth;
    mouth.Position = box.Position - Vec2i{0, box.TileSize.y};
    mouth.TileSize = box.TileSize;
    return mouth;
}

Vec2i PlaceOnConveyor(const TileData& conveyor, int index) {
    const bool isHorizontal = conveyor.ConveyorOrientation == ConveyorOrientation::Horizontal;
    const bool runsUpwards = conveyor.ConveyorMoveDirection == ConveyorMoveDirection::Right ||
                             conveyor.ConveyorMoveDirection == ConveyorMoveDirection::Up;
    const int length = (isHorizontal ? conveyor.TileSize.x : conveyor.TileSize.y) / 2;
    const int way = 2 * (runsUpwards ? length - 1 - index : index);
    return conveyor.Position + (isHorizontal ? Vec2i{way, 0} : Vec2i{0, way});
}

GameplayTileData::GameplayTileData(int id, const TileData& tileData, int stackLayer) : PlayedTile{tileData} {
    Id = id;
    StackLayer = stackLayer;
    if (TileSize == Vec2i{}) TileSize = vantrel::TileSize;
    // Nothing shows a lift of another size, nor a wider curtain.
    if (SpecialTileType == SpecialTileType::Escalator) TileSize = KindOf(SpecialTileType).Size;
    if (SpecialTileType == SpecialTileType::Curtains) TileSize.x = KindOf(SpecialTileType).Size.x;
    if (SpecialTileType == vantrel::SpecialTileType::Reward) TileType = IconIndex;
    // Older files have as kinds what are effects now.
    const SpecialTileEffect effect = ToSpecialTileEffect(SpecialTileType);
    if (effect == SpecialTileEffect::Undefined) return;
    SpecialTileType = vantrel::SpecialTileType::Undefined;
    if (!HasSpecialTileEffect(effect)) SpecialEffects.push_back(effect);
    if (effect == SpecialTileEffect::Chain) BambooLockLevel = SpecialTileVariation + 1;
    if (effect == SpecialTileEffect::TickingBomb) TickingBombTaps = SpecialTileVariation;
}

GameplayBoard::GameplayBoard(const SingleBoard& board, Random& random)
    : UniqueTiles(board.UniqueTiles),
      GoldenTilesCount(board.GoldenTilesCount),
      SwitchingTilesCount(board.SwitchingTilesCount),
      SecondsToAdd(board.SecondsToAdd) {
    int next = 1;
    for (const TileData& tile : board.TilesList) next = std::max(next, tile.Id + 1);

    const auto append = [&](const std::vector<TilePtr>& tiles) {
        std::vector<int> ids;
        for (const TilePtr& tile : tiles) ids.push_back(tile->Id);
        TilesList.insert(TilesList.end(), tiles.begin(), tiles.end());
        next += static_cast<int>(tiles.size());
        return ids;
    };
    for (const TileData& data : board.TilesList) {
        const TileContent content = KindOf(data.SpecialTileType).Content;
        if (data.Stacked && data.SpecialTileType != SpecialTileType::Escalator) {
            for (int i = 0; i < data.StackSize; ++i)
                TilesList.push_back(std::make_shared<GameplayTileData>(next++, data, i));
            continue;
        }
        const TilePtr tile = std::make_shared<GameplayTileData>(data.Id == 0 ? next++ : data.Id, data, 0);
        std::vector<TilePtr> carried;
        if (content == TileContent::Inside) {
            tile->GoodyBagTileDatas = ContentOf(data, next);
            // Which icon comes when is dealt by chance anyway.
            if (data.GoodyBagTiles.size() > 1) random.Shuffle(tile->GoodyBagTileDatas);
            next += static_cast<int>(tile->GoodyBagTileDatas.size());
        } else if (content == TileContent::OnShow) {
            const bool isBelt = data.SpecialTileType == SpecialTileType::Conveyor;
            carried = isBelt ? ConveyorContent(data, next, random) : EscalatorContent(data, next, random);
            if (carried.empty()) continue;  // it would never leave
        }
        TilesList.push_back(tile);
        tile->CarriedTiles = append(carried);
    }
}

int CountTiles(const std::vector<TilePtr>& tiles, SpecialTileType kind) {
    const SpecialTileEffect effect = ToSpecialTileEffect(kind);
    int count = 0;
    for (const TilePtr& tile : tiles) {
        const bool is = effect == SpecialTileEffect::Undefined ? tile->SpecialTileType == kind
                                                               : tile->HasSpecialTileEffect(effect);
        count += (is ? 1 : 0) + CountTiles(tile->GoodyBagTileDatas, kind);
    }
    return count;
}

GameplayLevel::GameplayLevel(const LevelData& level, Random& random)
    : Time(level.Time), IsHardLevel(level.IsHardLevel), IsCoinRush(level.IsCoinRush) {
    for (const SingleBoard& board : level.BoardsList) BoardsList.emplace_back(board, random);
}

}  // namespace vantrel
