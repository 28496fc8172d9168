#include "tools/editor/level_table.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <stdexcept>

#include "game/level/levels/gameplay_level.h"

namespace vantrel {

namespace {

/// In the order of the fields.
constexpr std::string_view ColumnNames[] = {
    "Level",       "Unique Tiles",  "Total Tiles", "Water",          "Flower", "Connected",    "Lock & Key",
    "Joker(mask)", "Gong (V or X)", "Switching",   "Hammer & Stone", "Hidden", "Hidden Stack", "Big Tiles",
    "Curtains",    "Bamboo",        "Jumping",     "Goody bag",      "Gift",   "Conveyer",     "Ticking bomb",
    "Escalator",   "Fire&Ice",      "TickerBlock", "MagicBox",       "Hard",   "Coin Rush",    ""};

const std::vector<FieldInfo>& Columns() { return RecordOf<LevelDesignData>().fields; }

std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> parts(1);
    for (const char c : text) {
        if (c == separator) {
            parts.emplace_back();
        } else {
            parts.back() += c;
        }
    }
    return parts;
}

}  // namespace

LevelDesignData Summarize(const std::string& name, const LevelData& level) {
    using enum SpecialTileType;
    const auto count = [&level](const std::function<bool(const TileData&)>& isOne) {
        int tiles = 0;
        for (const SingleBoard& board : level.BoardsList) {
            for (const TileData& tile : board.TilesList) {
                if (isOne(tile)) tiles += tile.Stacked ? tile.StackSize : 1;
            }
        }
        return tiles ? std::to_string(tiles) : std::string();
    };
    const auto countKindsOf = [&count](std::string_view column) {
        return count([column](const TileData& tile) {
            const auto& effects = tile.SpecialEffects;
            return KindOf(tile.SpecialTileType).Column == column ||
                   std::ranges::any_of(effects, [column](SpecialTileEffect effect) {
                       return KindOf(ToSpecialTileType(effect)).Column == column;
                   });
        });
    };
    LevelDesignData row;
    row.Level = name;
    for (const SingleBoard& board : level.BoardsList)
        row.UniqueTiles += (row.UniqueTiles.empty() ? "" : "+") + std::to_string(board.UniqueTiles);
    row.TotalTiles = count([](const TileData&) { return true; });
    for (const TileKind& kind : TileKinds()) {
        for (const FieldInfo& column : Columns()) {
            if (column.name == std::string_view(kind.Column))
                *static_cast<std::string*>(column.In(&row)) = countKindsOf(column.name);
        }
    }
    // Boards deal some of these by number.
    const auto addDealt = [&level](std::string& column, int SingleBoard::*number) {
        int tiles = std::atoi(column.c_str());
        for (const SingleBoard& board : level.BoardsList) tiles += board.*number;
        if (tiles) column = std::to_string(tiles);
    };
    addDealt(row.WaterTiles, &SingleBoard::GoldenTilesCount);
    addDealt(row.SwitchingTiles, &SingleBoard::SwitchingTilesCount);
    row.HasGong = row.HasGong.empty() ? "X" : "V";
    row.FlowerTiles = count([](const TileData& tile) {
        return tile.SpecialTileType == Reward && tile.IconIndex == static_cast<int>(RewardTileType::Flower);
    });
    row.ConnectedTiles = count([](const TileData& tile) { return !tile.Connections.empty(); });
    row.HiddenTiles =
        count([](const TileData& tile) { return tile.SpecialTileType == Flipped && !tile.Stacked; });
    row.HiddenStack =
        count([](const TileData& tile) { return tile.SpecialTileType == Flipped && tile.Stacked; });
    row.BigTiles = count([](const TileData& tile) { return tile.IsBigTile(); });
    row.Hard = level.IsHardLevel ? "V" : "";
    row.CoinRush = level.IsCoinRush ? "V" : "";
    return row;
}

std::string CsvSerializer::Serialize(char separator, const std::vector<LevelDesignData>& rows) {
    std::string text;
    for (const std::string_view name : ColumnNames) (text += name) += separator;
    text += '\n';
    for (const LevelDesignData& row : rows) {
        for (const FieldInfo& column : Columns()) {
            for (const char c : *static_cast<const std::string*>(column.In(static_cast<const void*>(&row)))) {
                if (c != '\n' && c != '\r') text += c == separator ? ' ' : c;
            }
            text += separator;
        }
        text += '\n';
    }
    return text;
}

std::vector<LevelDesignData> CsvSerializer::Deserialize(char separator, const std::string& text) {
    const std::vector<std::string> lines = Split(text, '\n');
    const std::vector<std::string> names = Split(lines.front(), separator);
    std::vector<LevelDesignData> rows;
    for (size_t line = 1; line + 1 < lines.size(); ++line) {
        const std::vector<std::string> values = Split(lines[line], separator);
        if (values.size() > names.size())
            throw std::runtime_error("line " + std::to_string(line + 1) + " is longer than the header");
        LevelDesignData& row = rows.emplace_back();
        // Every value ends with a separator, so what follows the last one is none.
        for (size_t i = 0; i + 1 < values.size(); ++i) {
            for (size_t column = 0; column < Columns().size(); ++column) {
                if (ColumnNames[column] == names[i] || Columns()[column].name == names[i])
                    *static_cast<std::string*>(Columns()[column].In(&row)) = values[i];
            }
        }
    }
    return rows;
}

}  // namespace vantrel
