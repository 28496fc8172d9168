#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <stdexcept>

#include "content/packer/art.h"
#include "engine/storage/files.h"
#include "engine/text/utf8.h"

namespace vantrel {

struct GlyphArtist::Face {
    std::string bytes;
    FT_Library library = nullptr;
    FT_Face face = nullptr;
};

GlyphArtist::GlyphArtist(const std::filesystem::path& font) : _face(std::make_unique<Face>()) {
    _face->bytes = ReadFile(font).value_or("");
    FT_Init_FreeType(&_face->library);
    if (FT_New_Memory_Face(_face->library, reinterpret_cast<const FT_Byte*>(_face->bytes.data()),
                           static_cast<FT_Long>(_face->bytes.size()), 0, &_face->face) != 0 ||
        _face->face->num_fixed_sizes == 0 || FT_Select_Size(_face->face, 0) != 0) {
        throw std::runtime_error(
            "the emoji font can't be used; it comes with the package fonts-noto-color-emoji");
    }
}

GlyphArtist::~GlyphArtist() {
    FT_Done_Face(_face->face);
    FT_Done_FreeType(_face->library);
}

Art GlyphArtist::Draw(std::string_view characters) const {
    const FT_Face face = _face->face;
    const uint32_t glyph = FT_Get_Char_Index(face, NextCharacter(characters));
    if (glyph == 0 || FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) != 0 ||
        face->glyph->bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) {
        throw std::runtime_error("the emoji font has no such picture");
    }
    const FT_Bitmap& bitmap = face->glyph->bitmap;
    const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    std::string pixels;
    for (int y = 0; y < height; ++y) {
        const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
        for (int x = 0; x < width; ++x) {
            for (const int channel : {2, 1, 0, 3}) pixels += static_cast<char>(row[x * 4 + channel]);
        }
    }
    Art art = Trim(width, height, std::move(pixels), {128, 128});
    // In the middle of a square, which it fills one way.
    const auto most = static_cast<float>(std::max(art.width, art.height));
    const float x = static_cast<float>(art.width) / most / 2, y = static_cast<float>(art.height) / most / 2;
    art.visible = {0.5f - x, 0.5f - y, 0.5f + x, 0.5f + y};
    return art;
}

}  // namespace vantrel
