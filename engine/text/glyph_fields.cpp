/*
 * Renders single glyphs of a font as distance fields through FreeType. The constructor opens the
 * face and fixes its size, and Make then loads, renders and copies out one glyph at a time through
 * the face's one slot. IndexOf and Make cope with a font that did not open, but Ascent and Descent
 * read the face directly, so IsOpen has to hold before they are called.
 */
#include "engine/text/glyph_fields.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include "engine/text/font_file.h"

namespace vantrel {

GlyphFields::GlyphFields(std::string_view font) {
    if (FT_Init_FreeType(&_library) != 0) return;
    const FT_Int reach = FieldReach;
    // Set before anything is rendered, so that the fields fall off at the rate that FieldSlope
    // assumes.
    FT_Property_Set(_library, "sdf", "spread", &reach);
    if (FT_New_Memory_Face(_library, reinterpret_cast<const FT_Byte*>(font.data()),
                           static_cast<FT_Long>(font.size()), 0, &_face) != 0) {
        _face = nullptr;
    }
    if (_face) FT_Set_Pixel_Sizes(_face, 0, FieldPixels);
}

GlyphFields::~GlyphFields() {
    // The face goes first, because closing the library also frees the faces that belong to it.
    if (_face) FT_Done_Face(_face);
    if (_library) FT_Done_FreeType(_library);
}

float GlyphFields::Ascent() const {
    return static_cast<float>(_face->ascender) / static_cast<float>(_face->units_per_EM);
}
float GlyphFields::Descent() const {
    return -static_cast<float>(_face->descender) / static_cast<float>(_face->units_per_EM);
}

uint32_t GlyphFields::IndexOf(uint32_t character) const {
    return _face ? FT_Get_Char_Index(_face, character) : 0;
}

GlyphFields::Field GlyphFields::Make(uint32_t glyphIndex) const {
    Field field;
    if (!_face || FT_Load_Glyph(_face, glyphIndex, FT_LOAD_NO_HINTING) != 0) return field;
    const FT_GlyphSlot slot = _face->glyph;
    if (slot->outline.n_points == 0 || FT_Render_Glyph(slot, FT_RENDER_MODE_SDF) != 0) return field;
    const FT_Bitmap& bitmap = slot->bitmap;
    field.width = static_cast<int>(bitmap.width);
    field.height = static_cast<int>(bitmap.rows);
    for (int y = 0; y < field.height; ++y) {
        // Rows in the bitmap may lie further apart than the width, so each is found by its pitch.
        const uint8_t* row = bitmap.buffer + y * bitmap.pitch;
        field.distances.insert(field.distances.end(), row, row + field.width);
    }
    // Turns pixels into em: with 64 pixels to one em, a bitmap_left of -8 becomes -0.125.
    constexpr float Em = 1.0f / FieldPixels;
    field.left = static_cast<float>(slot->bitmap_left) * Em;
    field.top = static_cast<float>(slot->bitmap_top) * Em;
    field.right = field.left + static_cast<float>(field.width) * Em;
    field.bottom = field.top - static_cast<float>(field.height) * Em;
    return field;
}

}  // namespace vantrel
