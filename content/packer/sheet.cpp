#include "content/packer/sheet.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>

namespace vantrel {

namespace {

constexpr int CellWidth = 120, CellHeight = 130, Margin = 8;
constexpr double TextSize = 13, TextHeight = 2.6 * TextSize;

void DrawArt(cairo_t* sheet, const Art& art) {
    std::string pixels = art.pixels;
    for (size_t i = 0; i < pixels.size(); i += 4)
        std::swap(pixels[i], pixels[i + 2]);  // cairo has blue first
    cairo_surface_t* picture =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()),
                                            CAIRO_FORMAT_ARGB32, art.width, art.height, art.width * 4);
    const double room = CellWidth - Margin, height = CellHeight - Margin - TextHeight;
    const double scale = std::min({1.0, room / art.width, height / art.height});
    cairo_save(sheet);
    cairo_translate(sheet, (room - art.width * scale) / 2, (height - art.height * scale) / 2);
    cairo_scale(sheet, scale, scale);
    cairo_set_source_surface(sheet, picture, 0, 0);
    cairo_paint(sheet);
    cairo_restore(sheet);
    cairo_surface_destroy(picture);
}

void DrawLine(cairo_t* sheet, const std::string& text, double y) {
    cairo_text_extents_t extents;
    cairo_set_font_size(sheet, TextSize);
    cairo_text_extents(sheet, text.c_str(), &extents);
    const double room = CellWidth - Margin, scale = std::min(1.0, room / std::max(extents.x_advance, 1.0));
    cairo_set_font_size(sheet, TextSize * scale);
    cairo_move_to(sheet, (room - extents.x_advance * scale) / 2, y);
    cairo_show_text(sheet, text.c_str());
}

}  // namespace

bool WriteSheet(const std::map<std::string, Art>& arts, const std::filesystem::path& file) {
    const int count = static_cast<int>(arts.size());
    const int columns = std::max(1, static_cast<int>(std::ceil(std::sqrt(count))));
    const int rows = (count + columns - 1) / columns;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_RGB24, columns * CellWidth + Margin,
                                                          rows * CellHeight + Margin);
    cairo_t* sheet = cairo_create(surface);
    cairo_set_source_rgb(sheet, 0.35, 0.47, 0.5);  // both white and black show on it
    cairo_paint(sheet);
    int cell = 0;
    for (const auto& [name, art] : arts) {
        cairo_save(sheet);
        cairo_translate(sheet, Margin + cell % columns * CellWidth, Margin + cell / columns * CellHeight);
        DrawArt(sheet, art);
        cairo_set_source_rgb(sheet, 1, 1, 1);
        DrawLine(sheet, name, CellHeight - Margin - 1.5 * TextSize);
        cairo_set_source_rgb(sheet, 0.8, 0.88, 0.9);
        DrawLine(sheet,
                 std::to_string(std::lround(art.size[0])) + " x " + std::to_string(std::lround(art.size[1])),
                 CellHeight - Margin - 0.3 * TextSize);
        cairo_restore(sheet);
        ++cell;
    }
    cairo_destroy(sheet);
    const bool isWritten = cairo_surface_write_to_png(surface, file.c_str()) == CAIRO_STATUS_SUCCESS;
    cairo_surface_destroy(surface);
    return isWritten;
}

}  // namespace vantrel
