#pragma once

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/math.h"
#include "engine/text/font_file.h"

struct hb_buffer_t;
struct hb_font_t;

namespace vantrel {

class AssetSource;
class GlyphFields;
class Texture;

/// A glyph as it is drawn: which part of which page, and where around the pen (in em).
struct GlyphPicture {
    const Texture* page = nullptr;  ///< none for a glyph without a shape
    Box uv, place;
};

struct ShapedGlyph {
    uint32_t index;
    uint32_t byte;  ///< of the text, at which its character begins
    Vec2 offset;    ///< in em
    float advance;
};

/// Shapes text into glyphs, and has their pictures.
class Font {
public:
    /// `distances` is the atlas of prepared distance fields; it and `assets`, which have the font itself,
    /// must outlive this.
    Font(std::string name, FontFile file, const std::string& distances, AssetSource& assets);
    ~Font();

    float Ascent() const { return _ascent; }
    float Descent() const { return _descent; }

    /// The font whose glyphs are used where this one has none. It must outlive this.
    void SetFallback(Font* other) { _fallback = other; }

    /// Finds the glyphs of a line of text without markup, with ligatures, kerning and right-to-left scripts.
    /// A character that no font has is reported once, and becomes the font's box for such cases.
    void Shape(std::string_view text, std::vector<ShapedGlyph>& glyphs);

    /// The picture of a glyph. One that the build has not prepared is made now, as long as this frame's share
    /// allows; until then there is none.
    const GlyphPicture* Picture(uint32_t index, int& share);

private:
    class GlyphAtlas;

    void ShapeAlone(std::string_view text, std::vector<ShapedGlyph>& glyphs);
    /// Puts the fallback font's glyphs in the place of those that are missing.
    void ApplyFallback(std::string_view text, std::vector<ShapedGlyph>& glyphs);
    void ReportUnknown(std::string_view text);

    const std::string _name, _spacing;
    const float _ascent, _descent;
    AssetSource& _assets;
    std::unique_ptr<Texture> _page;
    std::unordered_map<uint32_t, GlyphPicture> _glyphs;
    std::unique_ptr<GlyphFields> _fields;
    std::unique_ptr<GlyphAtlas> _atlas;
    std::set<uint32_t> _unknownCharacters;
    hb_font_t* _shaper = nullptr;
    hb_buffer_t* _buffer = nullptr;
    Font* _fallback = nullptr;
};

}  // namespace vantrel
