#include "game/level/levels/level_drawing.h"

#include <algorithm>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/records/json.h"
#include "engine/records/lined_text.h"
#include "engine/records/unknown_keys.h"
#include "engine/records/value.h"
#include "engine/text/utf8.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {

namespace {

struct BoardDrawing {
    static constexpr bool hasUnsavedFields = true;
    int icons = 0, water = 0, pile = 0, seconds = 0;
    std::vector<std::vector<std::string>> layers;
    std::map<std::string, int> numbers;  ///< those of special tiles, which stand beside the others
};
BOOST_DESCRIBE_STRUCT(BoardDrawing, (), (icons, water, pile, seconds, layers))

struct LevelDrawing {
    bool hard = false;
    int coinRush = 0;
    std::vector<BoardDrawing> boards;
};
BOOST_DESCRIBE_STRUCT(LevelDrawing, (), (hard, coinRush, boards))

constexpr int MostColumns = 7, MostRows = 8;

constexpr std::string_view Ropes = "xyz";
constexpr char Pile = 'P';

/// One of the looks that its kind can have, in the order of their marks.
void SetVariation(TileData& tile, int variation) {
    switch (tile.SpecialTileType) {
        case SpecialTileType::Reward:
            tile.IconIndex = variation + 1;
            break;
        case SpecialTileType::Jumping:
            tile.Revealed = variation > 0;
            break;
        case SpecialTileType::Conveyor:
            tile.ConveyorMoveDirection = static_cast<ConveyorMoveDirection>(variation);
            tile.ConveyorOrientation = tile.ConveyorMoveDirection <= ConveyorMoveDirection::Left
                                           ? ConveyorOrientation::Horizontal
                                           : ConveyorOrientation::Vertical;
            tile.TileSize = TileSize;  // each of its marks makes it longer
            break;
        default:
            if (variation > 0) tile.SpecialTileVariation = variation;
    }
}

/// Where a tile keeps the number that drawings have for its kind.
int& NumberOf(TileData& tile) {
    if (KindOf(tile.SpecialTileType).Content == TileContent::None) return tile.SpecialTileVariation;
    if (tile.GoodyBagTiles.empty()) tile.GoodyBagTiles.emplace_back();
    return tile.GoodyBagTiles[0].TilesCount;
}

[[noreturn]] void RefuseMark(std::string_view mark) {
    throw std::runtime_error("there is no tile with the mark " + std::string(mark));
}

/// What begins at this place of a row. Only marks that nobody knows are longer than one byte.
std::string_view CharacterAt(std::string_view row, size_t place) {
    std::string_view rest = row.substr(place);
    NextCharacter(rest);
    return row.substr(place, row.size() - rest.size() - place);
}

/// The tile with this mark, hanging down from the cell (0, 0) when it is higher than others.
TileData ReadMark(char mark, const BoardDrawing& drawing) {
    TileData tile = MakeTile(SpecialTileType::Undefined);
    if (mark == 'o' || Ropes.find(mark) != std::string_view::npos) return tile;
    if (mark == Pile) {
        tile.Stacked = true;
        tile.StackSize = drawing.pile;
        return tile;
    }
    if (mark >= '1' && mark <= '9') {
        tile.IconIndex = mark - '0';
        return tile;
    }
    for (const TileKind& kind : TileKinds()) {
        const size_t variation = std::string_view(kind.Marks).find(mark);
        if (variation == std::string_view::npos) continue;
        tile = MakeTile(kind.Type);
        SetVariation(tile, static_cast<int>(variation));
        if (const auto number = drawing.numbers.find(kind.Number); number != drawing.numbers.end())
            NumberOf(tile) = number->second;
        tile.Position.y = TileSize.y - tile.TileSize.y;
        return tile;
    }
    RefuseMark({&mark, 1});
}

/// A belt of several marks is one tile. True when this was one of its later marks.
bool Lengthen(std::vector<TileData>& tiles, const TileData& mark) {
    if (mark.SpecialTileType != SpecialTileType::Conveyor) return false;
    const bool isRow = mark.ConveyorOrientation == ConveyorOrientation::Horizontal;
    for (TileData& belt : tiles) {
        const Vec2i next =
            isRow ? belt.Position + Vec2i{belt.TileSize.x, 0} : belt.Position - Vec2i{0, TileSize.y};
        if (belt.SpecialTileType != mark.SpecialTileType || belt.Layer != mark.Layer ||
            belt.ConveyorMoveDirection != mark.ConveyorMoveDirection || next != mark.Position)
            continue;
        (isRow ? belt.TileSize.x : belt.TileSize.y) += 2;
        if (!isRow) belt.Position = mark.Position;
        return true;
    }
    return false;
}

SingleBoard ReadBoard(const BoardDrawing& drawing) {
    SingleBoard board;
    board.UniqueTiles = drawing.icons;
    board.GoldenTilesCount = drawing.water;
    board.SecondsToAdd = drawing.seconds;
    std::map<int, int> counts;     // by icon, 0 for the free ones
    std::map<char, size_t> ropes;  // on which tile each one ends
    for (size_t layer = 0; layer < drawing.layers.size(); ++layer) {
        const auto& rows = drawing.layers[layer];
        const int height = static_cast<int>(rows.size());
        if (height == 0) throw std::runtime_error("there is an empty layer");
        for (int row = 0; row < height; ++row) {
            const std::string& text = rows[static_cast<size_t>(row)];
            const int width = static_cast<int>(text.size());
            if (width > MostColumns || height > MostRows)
                throw std::runtime_error("the drawing is larger than the board, which has 7 x 8 tiles");
            for (int column = 0; column < width; ++column) {
                const char mark = text[static_cast<size_t>(column)];
                if (mark == '.') continue;
                const std::string_view character = CharacterAt(text, static_cast<size_t>(column));
                if (character.size() > 1) RefuseMark(character);
                TileData tile = ReadMark(mark, drawing);
                tile.Id = static_cast<int>(board.TilesList.size()) + 1;
                tile.Layer = static_cast<int>(layer);
                tile.Position = tile.Position + Vec2i{2 * column - width, height - 2 * (row + 1)};
                if (KindOf(tile.SpecialTileType).HasIcon)
                    counts[tile.IconIndex] += tile.Stacked ? tile.StackSize : 1;
                if (Lengthen(board.TilesList, tile)) continue;
                for (const GoodyBagTiles& content : tile.GoodyBagTiles) counts[0] += content.TilesCount;
                if (Ropes.find(mark) != std::string_view::npos) {
                    const auto [end, isNew] = ropes.emplace(mark, board.TilesList.size());
                    if (!isNew) {
                        TileData& other = board.TilesList[std::exchange(end->second, board.TilesList.size())];
                        other.Connections.push_back(tile.Id);
                        tile.Connections.push_back(other.Id);
                    }
                }
                board.TilesList.push_back(tile);
            }
        }
    }
    if (board.TilesList.empty()) throw std::runtime_error("there are no tiles");
    for (const auto& [icon, count] : counts) {
        if (count % 3 == 0) continue;
        throw std::runtime_error(
            (icon == 0 ? "there are " : "of icon " + std::to_string(icon) + " there are ") +
            std::to_string(count) + " tiles, which is no multiple of three");
    }
    const int mostIcons = counts[0] / 3;
    if (mostIcons > 0 && (drawing.icons < 1 || drawing.icons > mostIcons))
        throw std::runtime_error("\"icons\" must be 1 to " + std::to_string(mostIcons));
    return board;
}

LevelData ReadLevelDrawing(std::string_view text) {
    LevelDrawing drawing;
    std::string error;
    if (!FromJson(text, drawing, &error)) throw std::runtime_error(error);
    const LinedText content(text);
    LevelData level;
    level.IsHardLevel = drawing.hard;
    level.IsCoinRush = drawing.coinRush > 0;
    level.Time = drawing.coinRush;
    for (BoardDrawing& board : drawing.boards) {
        const Value& fields = (*content.Content().Find("boards")->As<Value::List>())[level.BoardsList.size()];
        for (const TileKind& kind : TileKinds()) {
            if (const Value* number = fields.Find(kind.Number))
                board.numbers[kind.Number] = static_cast<int>(number->Number());
        }
        const auto refuse = [&content](const std::string& fault, const Value::Map::value_type& entry) {
            throw std::runtime_error(fault + ", line " + std::to_string(content.LineOf(entry)));
        };
        for (const auto& entry : *fields.As<Value::Map>()) {
            if (entry.second.Number() < 0)
                refuse("\"" + entry.first + "\" can't be less than nothing", entry);
            if (entry.second.Number() > MostTilesOfBoard)
                refuse("\"" + entry.first + "\" can't be more than " + std::to_string(MostTilesOfBoard),
                       entry);
        }
        try {
            level.BoardsList.push_back(ReadBoard(board));
        } catch (const std::runtime_error& fault) {
            if (fields.As<Value::Map>()->empty()) throw;
            refuse(std::string(fault.what()) + " in the board", fields.As<Value::Map>()->front());
        }
    }
    return level;
}

/// A misspelt key would leave out what it says without a word.
void RefuseUnknownKeys(std::string_view text, const std::vector<std::string>& keys) {
    for (const std::string& key : keys) {
        const auto isNumber = [&key](const TileKind& kind) { return kind.Number == key; };
        if (std::ranges::any_of(TileKinds(), isNumber)) continue;
        const std::string_view before = text.substr(0, text.find('"' + key + '"'));
        throw std::runtime_error("levels have no \"" + key + "\", line " +
                                 std::to_string(1 + std::ranges::count(before, '\n')));
    }
}

/// Without what follows from the tile's place in the list or means nothing, and with old names for things
/// replaced.
TileData Canonical(const TileData& tile) {
    TileData canonical = GameplayTileData(0, tile, 0);
    canonical.Layer = 0;
    if (canonical.SpecialTileType == SpecialTileType::Undefined) canonical.SpecialTileVariation = 0;
    if (!canonical.HasSpecialTileEffect(SpecialTileEffect::Chain)) canonical.BambooLockLevel = 0;
    if (!canonical.HasSpecialTileEffect(SpecialTileEffect::TickingBomb)) canonical.TickingBombTaps = 0;
    return canonical;
}

/// A tile as a drawing has it: a mark in a cell.
struct DrawnTile {
    char mark;
    Vec2i cell;
};

/// `rope` is the mark of the one that it hangs on, 0 for none.
std::optional<DrawnTile> DrawTile(const TileData& tile, const BoardDrawing& board, char rope) {
    std::string marks = std::string("o123456789") + Pile;
    for (const TileKind& kind : TileKinds()) marks += kind.Marks;
    if (rope) marks = rope;
    TileData canonical = Canonical(tile);
    canonical.Connections.clear();
    const std::string wanted = ToJson(canonical);
    for (const char mark : marks) {
        TileData drawn = ReadMark(mark, board);
        const Vec2i cell = tile.Position - drawn.Position;
        drawn.Position = tile.Position;
        if (ToJson(Canonical(drawn)) == wanted) return DrawnTile{mark, cell};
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

/// The tiles, with each belt as the tiles that it is drawn with.
std::vector<TileData> SplitBelts(const std::vector<TileData>& tiles) {
    std::vector<TileData> split;
    for (const TileData& tile : tiles) {
        split.push_back(tile);
        if (tile.SpecialTileType != SpecialTileType::Conveyor) continue;
        TileData piece = tile;
        piece.TileSize = TileSize;
        split.pop_back();
        for (int x = 0; x < tile.TileSize.x; x += TileSize.x) {
            for (int y = 0; y < tile.TileSize.y; y += TileSize.y) {
                piece.Position = tile.Position + Vec2i{x, y};
                split.push_back(piece);
            }
        }
    }
    return split;
}

/// What all tiles of a kind have in common when the board can be drawn.
BoardDrawing Draft(const SingleBoard& board) {
    BoardDrawing drawing{.icons = board.UniqueTiles,
                         .water = board.GoldenTilesCount,
                         .pile = 0,
                         .seconds = board.SecondsToAdd,
                         .layers = {},
                         .numbers = {}};
    for (TileData tile : board.TilesList) {
        if (tile.Stacked) drawing.pile = tile.StackSize;
        if (tile.HasSpecialTileEffect(SpecialTileEffect::TickingBomb)) {
            tile.SpecialTileType = SpecialTileType::TickingBomb;
            tile.SpecialTileVariation = tile.TickingBombTaps;
        }
        if (const char* name = KindOf(tile.SpecialTileType).Number; *name)
            drawing.numbers[name] = NumberOf(tile);
    }
    return drawing;
}

std::optional<BoardDrawing> DrawBoard(const SingleBoard& board) {
    BoardDrawing drawing = Draft(board);
    const std::vector<TileData> tiles = SplitBelts(board.TilesList);
    std::vector<DrawnLayer> layers;
    std::vector<size_t> layerOf;
    std::map<int, char> ropes;  // by number of the tile that hangs on them
    size_t ropesCount = 0;
    for (size_t i = 0; i < tiles.size(); ++i) {
        const TileData& tile = tiles[i];
        char rope = 0;
        for (const int other : tile.Connections) {
            if (ropes.contains(other)) rope = ropes[other];
        }
        if (!tile.Connections.empty()) {
            if (!rope && ropesCount == Ropes.size()) return std::nullopt;
            if (!rope) rope = Ropes[ropesCount++];
            ropes[tile.Id] = rope;
        }
        const auto drawn = DrawTile(tile, drawing, rope);
        if (!drawn) return std::nullopt;
        size_t layer = 0;
        for (size_t below = 0; below < i; ++below) {
            if (TileBoard::TileOverlaps(tile, tiles[below])) layer = std::max(layer, layerOf[below] + 1);
        }
        while (layer < layers.size() && !Fits(layers[layer], drawn->cell)) ++layer;
        if (layer >= layers.size()) layers.resize(layer + 1);
        layers[layer][drawn->cell.y][drawn->cell.x] = drawn->mark;
        layerOf.push_back(layer);
    }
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
        std::string numbers;
        const auto write = [&numbers](const std::string& name, int number) {
            if (number) numbers += " \"" + name + "\": " + std::to_string(number) + ",";
        };
        write("icons", board.icons);
        for (const auto& [name, number] : board.numbers) write(name, number);
        write("water", board.water);
        write("pile", board.pile);
        write("seconds", board.seconds);
        return "{" + numbers + "\n      \"layers\": " + layers + "\n    }";
    });
    const std::string rush =
        drawing.coinRush ? "  \"coinRush\": " + std::to_string(drawing.coinRush) + ",\n" : "";
    return std::string("{\n") + (drawing.hard ? "  \"hard\": true,\n" : "") + rush +
           "  \"boards\": " + boards + "\n}\n";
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
std::string CanonicalText(LevelData level) {
    for (SingleBoard& board : level.BoardsList) {
        for (TileData& tile : board.TilesList) tile = Canonical(tile);
        RecalculateLayers(board);
        std::ranges::stable_sort(board.TilesList, [](const TileData& a, const TileData& b) {
            return std::tie(a.Layer, a.Position.y, a.Position.x) <
                   std::tie(b.Layer, b.Position.y, b.Position.x);
        });
    }
    return ToJson(level);
}

std::optional<std::string> WriteAsDrawing(const LevelData& level) {
    LevelDrawing drawing{
        .hard = level.IsHardLevel, .coinRush = level.IsCoinRush ? level.Time : 0, .boards = {}};
    for (const SingleBoard& board : level.BoardsList) {
        const auto drawn = DrawBoard(board);
        if (!drawn) return std::nullopt;
        drawing.boards.push_back(*drawn);
    }
    const std::string text = WriteDrawing(drawing);
    try {
        if (CanonicalText(ReadLevelDrawing(text)) == CanonicalText(level)) return text;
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
    const bool isDrawing = !content.Find("BoardsList");
    RefuseUnknownKeys(text,
                      isDrawing ? FindUnknownKeys<LevelDrawing>(text) : FindUnknownKeys<LevelData>(text));
    LevelData level;
    if (isDrawing) {
        level = ReadLevelDrawing(text);
    } else if (!ReadLevelData(text, level, &error)) {
        throw std::runtime_error(error);
    }
    if (level.BoardsList.empty()) throw std::runtime_error("it has no boards");
    if (!level.IsWithinReason()) throw std::runtime_error("it is larger than any level may be");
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
