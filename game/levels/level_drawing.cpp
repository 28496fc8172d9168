#include "game/levels/level_drawing.h"

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/records/json.h"
#include "engine/records/value.h"
#include "game/levels/tile_board.h"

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

constexpr int MostColumns = 7, MostRows = 8;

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
            if (width > MostColumns || height > MostRows)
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

LevelData ReadLevelDrawing(std::string_view text) {
    LevelDrawing drawing;
    std::string error;
    if (!FromJson(text, drawing, &error)) throw std::runtime_error(error);
    LevelData level;
    level.IsHardLevel = drawing.hard;
    for (const BoardDrawing& board : drawing.boards) level.BoardsList.push_back(ReadBoard(board));
    return level;
}

/// Without what follows from the tile's place in the list, and with old names for things replaced.
TileData Essence(const TileData& tile) {
    TileData essence = GameplayTileData(0, tile, 0);
    essence.Layer = 0;
    return essence;
}

/// A tile as a drawing has it: a mark in a cell.
struct DrawnTile {
    char mark;
    Vec2i cell;
};

std::optional<DrawnTile> DrawTile(const TileData& tile) {
    std::string marks = "o123456789";
    for (const SpecialMark& special : SpecialMarks) marks += special.mark;
    const std::string wanted = ToJson(Essence(tile));
    for (const char mark : marks) {
        TileData drawn;
        drawn.TileSize = TileSize;
        ReadMark(mark, drawn);
        const Vec2i cell = tile.Position - drawn.Position;
        drawn.Position = tile.Position;
        if (ToJson(Essence(drawn)) == wanted) return DrawnTile{mark, cell};
    }
    return std::nullopt;
}

/// Marks by row, from the top, and by column. Rows and their tiles stand two cells apart.
using DrawnLayer = std::map<int, std::map<int, char>, std::greater<>>;

bool Fits(const DrawnLayer& layer, Vec2i cell) {
    if (layer.empty()) return true;
    if ((layer.begin()->first - cell.y) % 2 != 0) return false;
    const auto row = layer.find(cell.y);
    return row == layer.end() || (row->second.begin()->first - cell.x) % 2 == 0;
}

/// The fewest tiles in a line, centred, that reach from the first cell to the last one.
int LengthAround(int first, int last) { return std::max(-first, last + 2); }

/// None for a layer that is larger than a drawing. One that does not fill its rows gets as many of them as
/// the lowest layer where that is possible, since authors see better then what lies on what.
std::optional<std::vector<std::string>> DrawRows(const DrawnLayer& layer, int usualHeight) {
    const int top = layer.begin()->first, bottom = layer.rbegin()->first;
    int height = LengthAround(bottom, top);
    if (top + 2 != -bottom && usualHeight > height && (usualHeight - height) % 2 == 0) height = usualHeight;
    if (height > MostRows) return std::nullopt;
    std::vector<std::string> rows(static_cast<size_t>(height));
    for (const auto& [y, marks] : layer) {
        const int width = LengthAround(marks.begin()->first, marks.rbegin()->first);
        if (width > MostColumns) return std::nullopt;
        std::string& row = rows[static_cast<size_t>((height - y) / 2 - 1)];
        row.assign(static_cast<size_t>(width), '.');
        for (const auto& [x, mark] : marks) row[static_cast<size_t>((x + width) / 2)] = mark;
    }
    return rows;
}

std::optional<BoardDrawing> DrawBoard(const SingleBoard& board) {
    std::vector<DrawnLayer> layers;
    std::vector<size_t> layerOf;
    for (size_t i = 0; i < board.TilesList.size(); ++i) {
        const TileData& tile = board.TilesList[i];
        const auto drawn = DrawTile(tile);
        if (!drawn) return std::nullopt;
        size_t layer = 0;
        for (size_t below = 0; below < i; ++below) {
            if (TileBoard::TileOverlaps(tile, board.TilesList[below]))
                layer = std::max(layer, layerOf[below] + 1);
        }
        while (layer < layers.size() && !Fits(layers[layer], drawn->cell)) ++layer;
        if (layer >= layers.size()) layers.resize(layer + 1);
        layers[layer][drawn->cell.y][drawn->cell.x] = drawn->mark;
        layerOf.push_back(layer);
    }
    BoardDrawing drawing{.icons = board.UniqueTiles, .layers = {}};
    for (const DrawnLayer& layer : layers) {
        const auto rows =
            DrawRows(layer, drawing.layers.empty() ? 0 : static_cast<int>(drawing.layers[0].size()));
        if (!rows) return std::nullopt;
        drawing.layers.push_back(*rows);
    }
    return drawing;
}

/// "[", the items on lines of their own, and "]".
template <class T, class Write>
std::string Lines(const std::vector<T>& items, const std::string& indent, Write&& write) {
    std::string text = "[";
    for (const T& item : items) text += (text == "[" ? "\n" : ",\n") + indent + "  " + write(item);
    return text + "\n" + indent + "]";
}

std::string WriteDrawing(const LevelDrawing& drawing) {
    const auto boards = Lines(drawing.boards, "  ", [](const BoardDrawing& board) {
        const auto layers = Lines(board.layers, "      ", [](const std::vector<std::string>& rows) {
            return Lines(rows, "        ", [](const std::string& row) { return '"' + row + '"'; });
        });
        const std::string icons = board.icons ? " \"icons\": " + std::to_string(board.icons) + "," : "";
        return "{" + icons + "\n      \"layers\": " + layers + "\n    }";
    });
    return std::string("{\n") + (drawing.hard ? "  \"hard\": true,\n" : "") + "  \"boards\": " + boards +
           "\n}\n";
}

/// The fields that differ from those of a new record, but for the one that is written by other means.
template <class T>
std::string Differences(const T& record, std::string_view leftOut = {}) {
    Value fields, usual;
    FromJson(ToJson(record), fields);
    FromJson(ToJson(T()), usual);
    std::string text;
    for (const auto& [name, value] : *fields.As<Value::Map>()) {
        if (name == leftOut || value == *usual.Find(name)) continue;
        text += (text.empty() ? "\"" : ", \"") + name + "\": " + ToJson(value);
    }
    return text;
}

std::string WriteFields(const LevelData& level) {
    const auto boards = Lines(level.BoardsList, "  ", [](const SingleBoard& board) {
        const auto tiles = Lines(board.TilesList, "      ",
                                 [](const TileData& tile) { return "{" + Differences(tile) + "}"; });
        const std::string fields = Differences(board, "TilesList");
        return "{ " + fields + (fields.empty() ? "" : ",\n      ") + "\"TilesList\": " + tiles + "\n    }";
    });
    const std::string fields = Differences(level, "BoardsList");
    return "{\n  " + fields + (fields.empty() ? "" : ",\n  ") + "\"BoardsList\": " + boards + "\n}\n";
}

/// Two levels that play alike have the same one: tiles that do not touch may stand in any order.
std::string Meaning(LevelData level) {
    for (SingleBoard& board : level.BoardsList) {
        for (TileData& tile : board.TilesList) tile = Essence(tile);
        RecalculateLayers(board);
        std::stable_sort(board.TilesList.begin(), board.TilesList.end(),
                         [](const TileData& a, const TileData& b) {
                             return std::tie(a.Layer, a.Position.y, a.Position.x) <
                                    std::tie(b.Layer, b.Position.y, b.Position.x);
                         });
    }
    return ToJson(level);
}

std::optional<std::string> WriteAsDrawing(const LevelData& level) {
    LevelDrawing drawing{.hard = level.IsHardLevel, .boards = {}};
    for (const SingleBoard& board : level.BoardsList) {
        const auto drawn = DrawBoard(board);
        if (!drawn) return std::nullopt;
        drawing.boards.push_back(*drawn);
    }
    const std::string text = WriteDrawing(drawing);
    try {
        if (Meaning(ReadLevelDrawing(text)) == Meaning(level)) return text;
    } catch (const std::runtime_error&) {
        // A board that can't be cleared yet: its author goes on tomorrow.
    }
    return std::nullopt;
}

}  // namespace

LevelData ReadLevelFile(std::string_view text) {
    Value content;
    std::string error;
    if (!FromJson(text, content, &error)) throw std::runtime_error(error);
    if (!content.Find("BoardsList")) return ReadLevelDrawing(text);
    LevelData level;
    if (!TryParseLevelData(text, level)) throw std::runtime_error("it is no level that the game can read");
    return level;
}

std::string WriteLevelFile(const LevelData& level) {
    const auto drawing = WriteAsDrawing(level);
    return drawing ? *drawing : WriteFields(level);
}

void RecalculateLayers(SingleBoard& board) {
    auto& tiles = board.TilesList;
    for (size_t i = 0; i < tiles.size(); ++i) {
        tiles[i].Layer = 0;
        for (size_t below = 0; below < i; ++below) {
            if (TileBoard::TileOverlaps(tiles[i], tiles[below]))
                tiles[i].Layer = std::max(tiles[i].Layer, tiles[below].Layer + 1);
        }
    }
}

}  // namespace vantrel
