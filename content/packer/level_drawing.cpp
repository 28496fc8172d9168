#include "content/packer/level_drawing.h"

#include <map>
#include <stdexcept>

#include "engine/records/json.h"

namespace vantrel {

namespace {

struct BoardDrawing {
    int icons = 0;
    std::vector<std::vector<std::string>> layers;
};
BOOST_DESCRIBE_STRUCT(BoardDrawing, (), (icons, layers))

struct LevelDrawing {
    bool hard = false;
    std::vector<BoardDrawing> boards;
};
BOOST_DESCRIBE_STRUCT(LevelDrawing, (), (hard, boards))

struct SpecialMark {
    char mark;
    SpecialTileType kind;
    int variation = 0;
    bool hasIcon = true;
};
constexpr SpecialMark SpecialMarks[] = {
    {'*', SpecialTileType::Frozen},         {'f', SpecialTileType::Fire, 0, false},
    {'?', SpecialTileType::Flipped},        {'c', SpecialTileType::Chain},
    {'C', SpecialTileType::Chain, 1},       {'k', SpecialTileType::Key, 0, false},
    {'L', SpecialTileType::Lock, 0, false}, {'m', SpecialTileType::Key, 1, false},
    {'M', SpecialTileType::Lock, 1, false}, {'V', SpecialTileType::Curtains, 0, false}};

/// Makes the tile what its mark says. True when it gets one of the board's icons.
bool ReadMark(char mark, TileData& tile) {
    if (mark == 'o') return true;
    if (mark >= '1' && mark <= '9') {
        tile.IconIndex = mark - '0';
        return true;
    }
    for (const SpecialMark& special : SpecialMarks) {
        if (special.mark != mark) continue;
        tile.SpecialTileType = special.kind;
        tile.SpecialTileVariation = special.variation;
        tile.IsFixed = true;
        if (special.kind == SpecialTileType::Curtains) {
            tile.UniqueIcons = 2;
            tile.TileSize.y *= 2;
            tile.Position.y -= TileSize.y;
        }
        return special.hasIcon;
    }
    throw std::runtime_error(std::string("there is no tile with the mark ") + mark);
}

SingleBoard ReadBoard(const BoardDrawing& drawing) {
    SingleBoard board;
    board.UniqueTiles = drawing.icons;
    std::map<int, int> counts;  // by icon, 0 for the free ones
    for (size_t layer = 0; layer < drawing.layers.size(); ++layer) {
        const auto& rows = drawing.layers[layer];
        const int height = static_cast<int>(rows.size());
        for (int row = 0; row < height; ++row) {
            const std::string& text = rows[static_cast<size_t>(row)];
            const int width = static_cast<int>(text.size());
            if (width > 7 || height > 8)
                throw std::runtime_error("the drawing is larger than the board, which has 7 x 8 tiles");
            for (int column = 0; column < width; ++column) {
                const char mark = text[static_cast<size_t>(column)];
                if (mark == '.') continue;
                TileData tile;
                tile.Id = static_cast<int>(board.TilesList.size()) + 1;
                tile.Layer = static_cast<int>(layer);
                tile.TileSize = TileSize;
                tile.Position = {2 * column - width, height - 2 * (row + 1)};
                if (ReadMark(mark, tile)) ++counts[tile.IconIndex];
                board.TilesList.push_back(tile);
            }
        }
    }
    for (const auto& [icon, count] : counts) {
        if (count % 3 == 0) continue;
        throw std::runtime_error(
            (icon == 0 ? "there are " : "of icon " + std::to_string(icon) + " there are ") +
            std::to_string(count) + " tiles, which is no multiple of three");
    }
    if (counts[0] > 0 && (drawing.icons < 1 || drawing.icons > counts[0] / 3)) {
        throw std::runtime_error("so many icons do not fit on the board");
    }
    return board;
}

}  // namespace

LevelData ReadLevelDrawing(std::string_view text) {
    LevelDrawing drawing;
    std::string error;
    if (!FromJson(text, drawing, &error)) throw std::runtime_error(error);
    LevelData level;
    level.IsHardLevel = drawing.hard;
    for (const BoardDrawing& board : drawing.boards) level.BoardsList.push_back(ReadBoard(board));
    return level;
}

}  // namespace vantrel
