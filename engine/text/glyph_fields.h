#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace vantrel {

/// Makes distance fields from a font's outlines. The bytes of the font must outlive it.
class GlyphFields {
public:
    struct Field {
        int width = 0, height = 0;
        std::vector<uint8_t> distances;                  ///< rows from top to bottom
        float left = 0, bottom = 0, right = 0, top = 0;  ///< around the pen, in em
    };

    explicit GlyphFields(std::string_view font);
    ~GlyphFields();
    GlyphFields(const GlyphFields&) = delete;

    bool IsOpen() const { return _face != nullptr; }
    float Ascent() const;
    float Descent() const;
    /// The glyph of a character, 0 when the font has none.
    uint32_t IndexOf(uint32_t character) const;
    /// The distance field of a glyph, empty for one without a shape.
    Field Make(uint32_t glyphIndex) const;

private:
    FT_LibraryRec_* _library = nullptr;
    FT_FaceRec_* _face = nullptr;
};

}  // namespace vantrel
