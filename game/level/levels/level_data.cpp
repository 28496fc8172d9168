#include "game/level/levels/level_data.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/records/json.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

constexpr int FarthestCell = 100, LargestNumber = 1'000'000;

bool IsWithin(int lowest, int value, int highest) { return lowest <= value && value <= highest; }

bool IsBoardWithinReason(const SingleBoard& board) {
    int64_t count = 0;
    for (const TileData& tile : board.TilesList) {
        for (const int cell : {tile.Position.x, tile.Position.y}) {
            if (!IsWithin(-FarthestCell, cell, FarthestCell)) return false;
        }
        for (const int cells : {tile.TileSize.x, tile.TileSize.y}) {
            if (!IsWithin(0, cells, FarthestCell)) return false;
        }
        for (const int number : {tile.Id, tile.Layer, tile.SpecialTileVariation}) {
            if (!IsWithin(-LargestNumber, number, LargestNumber)) return false;
        }
        if (!IsWithin(0, tile.StackSize, MostTilesOfBoard)) return false;
        count += tile.Stacked ? tile.StackSize : 1;
        for (const GoodyBagTiles& content : tile.GoodyBagTiles) {
            if (!IsWithin(0, content.TilesCount, MostTilesOfBoard)) return false;
            count += content.TilesCount;
        }
    }
    return count <= MostTilesOfBoard;
}

}  // namespace

bool TileData::HasSpecialTileEffect(SpecialTileEffect effect) const {
    return Contains(SpecialEffects, effect);
}

bool TileData::RemoveSpecialTileEffect(SpecialTileEffect effect) {
    return std::erase(SpecialEffects, effect) > 0;
}

std::string GetLevelName(const std::string& level, GameType gameType) {
    switch (gameType) {
        case GameType::DailyChallenge:
            return GetDCLevelName(level, false);
        case GameType::TapIntoItChallenge:
            return "tc_lvl_" + level;
        case GameType::ZenZone:
            return "zz_lvl_" + level;
        case GameType::SamuraiBlitz:
            return "sb_lvl_" + level;
        case GameType::CoinRush:
            return "cr_lvl_" + level;
        case GameType::Default:
            break;
    }
    return "lvl_" + level;
}

std::string GetDCLevelName(const std::string& level, bool isNewbie) {
    return (isNewbie ? "ndc_lvl_" : "dc_lvl_") + level;
}

bool LevelData::MoveBoardLeft(size_t index) {
    if (index == 0 || index >= BoardsList.size()) return false;
    std::swap(BoardsList[index - 1], BoardsList[index]);
    return true;
}

bool LevelData::MoveBoardRight(size_t index) { return MoveBoardLeft(index + 1); }

bool LevelData::IsWithinReason() const { return std::ranges::all_of(BoardsList, IsBoardWithinReason); }

bool ReadLevelData(std::string_view text, LevelData& level, std::string* error) {
    LevelData read;
    if (!FromJson(text, read, error)) return false;
    if (!read.IsWithinReason()) {
        *error = "it is larger than any level may be";
        return false;
    }
    level = std::move(read);
    return true;
}

bool TryParseLevelData(std::string_view text, LevelData& level) {
    LevelData read;
    std::string error;
    bool isPlayable = ReadLevelData(text, read, &error);
    if (isPlayable &&
        (read.BoardsList.empty() || std::ranges::any_of(read.BoardsList, [](const SingleBoard& board) {
             return board.TilesList.empty();
         }))) {
        error = "it has no tiles";
        isPlayable = false;
    }
    if (isPlayable) {
        level = std::move(read);
    } else {
        Debugger::LogError("Failed to parse a level data", error);
    }
    return isPlayable;
}

}  // namespace vantrel
