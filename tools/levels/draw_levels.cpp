// Draws all levels side by side, so that their author sees what the player will see: the lit tiles can be
// taken.

#include <cairo.h>

#include <cstdio>
#include <deque>
#include <filesystem>

#include "engine/base/random.h"
#include "engine/bundles/assets.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {
namespace {

constexpr int Columns = 10, Width = 190, Height = 230;
constexpr double Cell = 12;

struct Sheet {
    std::vector<std::string> titles;
    std::deque<TileBoard> boards;
};

Sheet ReadLevels(Assets& assets) {
    Sheet sheet;
    Random random(1);
    for (int number = 1;; ++number) {
        const std::string* text =
            assets.FindData("levels", GetLevelName(std::to_string(number), GameType::Default));
        LevelData level;
        if (!text || !TryParseLevelData(*text, level)) return sheet;
        const GameplayLevel play(level, random);
        for (const GameplayBoard& board : play.BoardsList) {
            sheet.boards.emplace_back(board);
            sheet.titles.push_back(std::to_string(number) + (level.IsHardLevel ? " hard: " : ": ") +
                                   std::to_string(board.TilesList.size()) + " tiles, " +
                                   std::to_string(board.UniqueTiles) + " icons");
        }
    }
}

void DrawTile(cairo_t* picture, const GameplayTileData& tile) {
    const Vec2i size = tile.TileSize;
    const double x = tile.Position.x * Cell, y = -(tile.Position.y + size.y) * Cell;
    cairo_rectangle(picture, x + 0.5, y + 0.5, size.x * Cell - 1, size.y * Cell - 1);
    const double light = tile.State == TileItemState::Exposed ? 1 : 0.75;
    cairo_set_source_rgb(picture, light, 0.97 * light, 0.86 * light);
    cairo_fill_preserve(picture);
    cairo_set_source_rgb(picture, 0.36, 0.29, 0.2);
    cairo_stroke(picture);
}

bool Draw(const Sheet& sheet, const char* file) {
    const int rows = (static_cast<int>(sheet.boards.size()) + Columns - 1) / Columns;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, Columns * Width, rows * Height);
    cairo_t* picture = cairo_create(surface);
    cairo_set_source_rgb(picture, 0.25, 0.44, 0.4);
    cairo_paint(picture);
    cairo_set_line_width(picture, 1);
    for (size_t i = 0; i < sheet.boards.size(); ++i) {
        const int column = static_cast<int>(i) % Columns, row = static_cast<int>(i) / Columns;
        cairo_save(picture);
        cairo_translate(picture, (column + 0.5) * Width, (row + 0.5) * Height + 8);
        cairo_set_source_rgb(picture, 1, 1, 1);
        cairo_move_to(picture, 6 - Width / 2, 8 - Height / 2);
        cairo_show_text(picture, sheet.titles[i].c_str());
        for (const TilePtr& tile : sheet.boards[i].Tiles()) DrawTile(picture, *tile);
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
    if (argc != 3) {
        std::puts("draw_levels PACKED_CONTENT PICTURE.png");
        return 2;
    }
    vantrel::Assets assets;
    const std::filesystem::path bundles = std::filesystem::path(argv[1]) / "EmbeddedAssetBundles";
    std::error_code error;
    for (const auto& file : std::filesystem::directory_iterator(bundles, error)) {
        if (file.path().filename().string().starts_with("levels")) assets.Open(file.path());
    }
    const vantrel::Sheet sheet = vantrel::ReadLevels(assets);
    if (sheet.boards.empty()) {
        std::fprintf(stderr, "There are no levels in %s.\n", bundles.c_str());
        return 1;
    }
    if (vantrel::Draw(sheet, argv[2])) return 0;
    std::fprintf(stderr, "%s cannot be written.\n", argv[2]);
    return 1;
}
