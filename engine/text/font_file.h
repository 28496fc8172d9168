#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include <boost/describe/class.hpp>

#include "engine/records/type_info.h"
#include "engine/render/draw_list.h"

namespace vantrel {

/// One glyph's distance field. Boxes are left, bottom, right, top; lengths are in em, the size of the font.
struct FontGlyph {
    uint32_t index = 0;        ///< in the font, not a character
    std::vector<float> place;  ///< around the pen; empty for a glyph without a shape, such as a blank
    std::vector<float> uv;     ///< left, top, right, bottom on the page

    static constexpr FieldNote fieldNotes[] = {{"place", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(FontGlyph, (), (index, place, uv))

/// A font as the build has prepared it. In a bundle this lies under the kind "fonts", the page with the
/// fields of our own texts' characters under "fontFields", and the whole font, which is large and only needed
/// for other characters, under "fontOutlines".
struct FontFile {
    float ascent = 0, descent = 0;  ///< above and below the line, both positive
    int32_t width = 0, height = 0;  ///< of the page
    std::vector<FontGlyph> glyphs;
    std::string spacing;  ///< the font without its outlines: enough to set a line

    static constexpr FieldNote fieldNotes[] = {{.field = "glyphs", .most = 100'000},
                                               {.field = "spacing", .most = 100'000'000}};
};
BOOST_DESCRIBE_STRUCT(FontFile, (), (ascent, descent, width, height, glyphs, spacing))

/// How many pixels of a field make one em, and how far the field reaches beyond the outline.
inline constexpr int FieldPixels = 64, FieldReach = FieldRange / 2;
/// How much the field's value (0 to 1) changes over one em.
inline constexpr float FieldSlope = 0.5f * FieldPixels / FieldReach;

}  // namespace vantrel
