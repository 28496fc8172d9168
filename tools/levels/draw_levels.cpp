// Draws levels side by side, so that their author sees what the player will see: the lit tiles can be taken.
// Special tiles have a colour, and the mark that drawings have for them.

#include <cairo.h>

#include <cstdio>
#include <deque>
#include <exception>
#include <filesystem>
#include <string_view>

#include "engine/base/random.h"
#include "engine/storage/files.h"
#include "game/level/levels/level_drawing.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {
namespace {

// Width and Height are the pixels of one board's field, and Cell those of one board unit: a field
// has room for about 15 units across and 19 down.
constexpr int Columns = 10, Width = 190, Height = 230;
constexpr double Cell = 12;

// Titles and boards grow together, one of each per board, since Draw finds both by the same index.
struct Sheet {
    std::vector<std::string> titles;
    // A deque can grow at its end without moving or copying the boards that are already in it.
    std::deque<TileBoard> boards;

    void Add(const std::filesystem::path& file) {
        const LevelData level = ReadLevelFile(ReadFile(file).value_or(""));
        // The fixed seed gives the same drawing for the same level in each run.
        Random random(1);
        for (const GameplayBoard& board : GameplayLevel(level, random).BoardsList) {
            boards.emplace_back(board);
            titles.push_back(file.stem().string() + (level.IsHardLevel ? " hard: " : ": ") +
                             std::to_string(board.TilesList.size()) + " tiles, " +
                             std::to_string(board.UniqueTiles) + " icons");
        }
    }
};

void DrawTile(cairo_t* picture, const GameplayTileData& tile) {
    const Vec2i size = tile.TileSize;
    // Board positions count upwards and Cairo's downwards, so y is negated together with the
    // tile's height. A 2 by 2 tile at (2, 3) starts at x = 24, y = -60 and ends at y = -36.
    const double x = tile.Position.x * Cell, y = -(tile.Position.y + size.y) * Cell;
    // Half a pixel inwards, a line of width 1 covers whole pixels, and neighbours keep outlines of
    // their own.
    cairo_rectangle(picture, x + 0.5, y + 0.5, size.x * Cell - 1, size.y * Cell - 1);
    const std::vector<SpecialTileType> kinds = KindsOf(tile);
    const double light = tile.State == TileItemState::Exposed ? 1 : 0.75;
    cairo_set_source_rgb(picture, light, (kinds.empty() ? 0.97 : 0.8) * light,
                         (kinds.empty() ? 0.86 : 0.5) * light);
    // The path has to survive the filling, because the stroke below draws the outline along it.
    cairo_fill_preserve(picture);
    cairo_set_source_rgb(picture, 0.36, 0.29, 0.2);
    cairo_stroke(picture);
    if (kinds.empty()) return;
    // Only the first kind is marked; one without a mark of its own gets "=".
    const std::string marks = KindOf(kinds.front()).Marks;
    cairo_move_to(picture, x + 3, y + size.y * Cell - 4);
    cairo_show_text(picture, marks.empty() ? "=" : marks.substr(0, 1).c_str());
}

bool Draw(const Sheet& sheet, const char* file) {
    // Rounded up, so that a last row that is not full gets its space: 23 boards need (23 + 9) / 10
    // = 3 rows.
    const int rows = (static_cast<int>(sheet.boards.size()) + Columns - 1) / Columns;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, Columns * Width, rows * Height);
    cairo_t* picture = cairo_create(surface);
    cairo_set_source_rgb(picture, 0.25, 0.44, 0.4);
    cairo_paint(picture);
    cairo_set_line_width(picture, 1);
    for (size_t i = 0; i < sheet.boards.size(); ++i) {
        const int column = static_cast<int>(i) % Columns, row = static_cast<int>(i) / Columns;
        cairo_save(picture);
        // The origin moves to the middle of the field, 8 pixels lower to leave room for the title,
        // which then starts 6 pixels from the left and 16 from the top.
        cairo_translate(picture, (column + 0.5) * Width, (row + 0.5) * Height + 8);
        cairo_set_source_rgb(picture, 1, 1, 1);
        cairo_move_to(picture, 6 - Width / 2, 8 - Height / 2);
        cairo_show_text(picture, sheet.titles[i].c_str());
        for (const TilePtr& tile : sheet.boards[i].Tiles()) {
            const bool isInLine = tile->IsConveyorTile && tile->State != TileItemState::Exposed;
            if (!isInLine) DrawTile(picture, *tile);
        }
        cairo_restore(picture);
    }
    cairo_destroy(picture);
    const bool isWritten = cairo_surface_write_to_png(surface, file) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    return isWritten;
}

}  // namespace
}  // namespace vantrel

int main(int argc, char** argv) {
    // The picture's name is easily forgotten, and then a level would be written over.
    if (argc < 3 || !std::string_view(argv[1]).ends_with(".png")) {
        std::fputs("draw_levels PICTURE.png content/levels/lvl_1.json ...\n", stderr);
        return 2;
    }
    vantrel::Sheet sheet;
    for (int i = 2; i < argc; ++i) {
        try {
            sheet.Add(argv[i]);
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s: %s\n", argv[i], error.what());
        }
    }
    // Files that failed were reported above and do not count here: one board that could be read is
    // enough for a picture and for success.
    if (!sheet.boards.empty() && vantrel::Draw(sheet, argv[1])) return 0;
    std::fprintf(stderr, "%s cannot be drawn.\n", argv[1]);
    return 1;
}
