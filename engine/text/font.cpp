#include "engine/text/font.h"

#include <hb-ot.h>
#include <hb.h>

#include <algorithm>
#include <cstdio>
#include <utility>

#include "engine/base/log.h"
#include "engine/bundles/asset_source.h"
#include "engine/render/texture.h"
#include "engine/text/glyph_fields.h"
#include "engine/text/skyline_packer.h"
#include "engine/text/utf8.h"

namespace vantrel {

/// Marks the index of a glyph that belongs to the fallback font.
constexpr uint32_t FromFallback = 1u << 31;

/// An atlas for glyphs that the build has not prepared, such as those of players' names.
class Font::GlyphAtlas {
public:
    static constexpr int Size = FieldWidth;

    const GlyphPicture* Add(const GlyphFields::Field& field, GlyphPicture& picture) {
        const auto place = _packer.Place(field.width + 1, field.height + 1);
        if (!place) return nullptr;
        for (int row = 0; row < field.height; ++row) {
            std::copy_n(field.distances.begin() + row * field.width, field.width,
                        _pixels.begin() + (place->y + row) * Size + place->x);
        }
        ++_texture.version;
        constexpr float Pixel = 1.0f / Size;
        const Vec2 corner{static_cast<float>(place->x) * Pixel, static_cast<float>(place->y) * Pixel};
        picture = {&_texture,
                   {corner,
                    corner + Vec2{static_cast<float>(field.width), static_cast<float>(field.height)} * Pixel},
                   {{field.left, field.bottom}, {field.right, field.top}}};
        return &picture;
    }

private:
    SkylinePacker _packer{Size, Size};
    std::string _pixels = std::string(size_t{Size} * Size, '\0');
    Texture _texture{Size, Size, PixelFormat::Distance, [this] { return _pixels; }};
};

Font::Font(std::string name, FontFile file, const std::string& distances, AssetSource& assets)
    : _name(std::move(name)),
      _spacing(std::move(file.spacing)),
      _ascent(file.ascent),
      _descent(file.descent),
      _assets(assets) {
    _page = std::make_unique<Texture>(file.width, file.height, PixelFormat::Distance,
                                      [&distances] { return distances; });
    for (const FontGlyph& glyph : file.glyphs) {
        if (glyph.place.size() != 4 || glyph.uv.size() != 4) {
            _glyphs[glyph.index] = {};
            continue;
        }
        const auto box = [](const std::vector<float>& v) { return Box{{v[0], v[1]}, {v[2], v[3]}}; };
        _glyphs[glyph.index] = {_page.get(), box(glyph.uv), box(glyph.place)};
    }
    hb_blob_t* blob = hb_blob_create(_spacing.data(), static_cast<unsigned>(_spacing.size()),
                                     HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    _shaper = hb_font_create(face);
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    _buffer = hb_buffer_create();
}

Font::~Font() {
    hb_buffer_destroy(_buffer);
    hb_font_destroy(_shaper);
}

static bool IsMissing(const ShapedGlyph& glyph) { return glyph.index == 0; }

void Font::Shape(std::string_view text, std::vector<ShapedGlyph>& glyphs) {
    ShapeAlone(text, glyphs);
    if (std::ranges::any_of(glyphs, IsMissing)) ApplyFallback(text, glyphs);
}

void Font::ApplyFallback(std::string_view text, std::vector<ShapedGlyph>& glyphs) {
    const std::vector<ShapedGlyph> own = std::exchange(glyphs, {});
    const bool isForward = own.front().byte <= own.back().byte;
    std::vector<ShapedGlyph> borrowed;
    for (auto glyph = own.begin(), next = glyph; glyph != own.end(); glyph = next) {
        // An accent belongs to its letter, so both come from one font.
        const uint32_t start = glyph->byte;
        next = std::find_if(glyph, own.end(), [start](const ShapedGlyph& g) { return g.byte != start; });
        const size_t end = next == own.end() ? text.size() : next->byte;
        const bool isGap = std::any_of(glyph, next, IsMissing);
        if (isGap && isForward && _fallback) _fallback->ShapeAlone(text.substr(start, end - start), borrowed);
        if (!isGap || borrowed.empty() || std::ranges::any_of(borrowed, IsMissing)) {
            if (isGap) ReportUnknown(text.substr(start));
            glyphs.insert(glyphs.end(), glyph, next);
            continue;
        }
        for (const ShapedGlyph& g : borrowed)
            glyphs.push_back({g.index | FromFallback, start + g.byte, g.offset, g.advance});
    }
}

void Font::ShapeAlone(std::string_view text, std::vector<ShapedGlyph>& glyphs) {
    glyphs.clear();
    hb_buffer_clear_contents(_buffer);
    hb_buffer_add_utf8(_buffer, text.data(), static_cast<int>(text.size()), 0, -1);
    hb_buffer_guess_segment_properties(_buffer);
    hb_shape(_shaper, _buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(_buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(_buffer, &count);
    const float em = 1 / static_cast<float>(hb_face_get_upem(hb_font_get_face(_shaper)));
    for (unsigned i = 0; i < count; ++i) {
        glyphs.push_back(
            {infos[i].codepoint,
             infos[i].cluster,
             {static_cast<float>(positions[i].x_offset) * em, static_cast<float>(positions[i].y_offset) * em},
             static_cast<float>(positions[i].x_advance) * em});
    }
}

void Font::ReportUnknown(std::string_view text) {
    const uint32_t character = NextCharacter(text);
    if (!_unknownCharacters.insert(character).second) return;
    char number[16];
    std::snprintf(number, sizeof number, "U+%04X", character);
    LogWarning("the font " + _name + " has no glyph for " + number);
}

const GlyphPicture* Font::Picture(uint32_t index, int& share) {
    if (index & FromFallback) return _fallback->Picture(index & ~FromFallback, share);
    const auto known = _glyphs.find(index);
    if (known != _glyphs.end()) return &known->second;
    if (share <= 0) return nullptr;
    --share;
    if (!_fields) {
        const std::string* outlines = _assets.FindData("fontOutlines", _name);
        _fields = std::make_unique<GlyphFields>(outlines ? *outlines : std::string_view());
        _atlas = std::make_unique<GlyphAtlas>();
    }
    GlyphPicture& picture = _glyphs[index];
    const GlyphFields::Field field = _fields->Make(index);
    if (!field.distances.empty() && !_atlas->Add(field, picture)) {
        LogWarning("glyph atlas is full");
        picture = _glyphs[0];
    }
    return &picture;
}

}  // namespace vantrel
