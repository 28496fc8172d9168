#include "engine/text/text_layout.h"

#include <algorithm>
#include <charconv>
#include <string>

#include "engine/records/color.h"
#include "engine/text/font.h"

namespace vantrel {

namespace {

struct Span {
    size_t firstByte;
    float scale = 1;
    Color color;
    bool hasOwnColor = false;
};

/// Takes the markup out of the text and notes what it changed from which byte on.
std::string TakeMarkup(std::string_view text, std::vector<Span>& spans) {
    std::string plain;
    Span now{0};
    spans.assign(1, now);
    for (size_t i = 0; i < text.size();) {
        const size_t end = text[i] == '<' ? text.find('>', i) : std::string_view::npos;
        const std::string_view tag = end == std::string_view::npos ? "" : text.substr(i + 1, end - i - 1);
        if (tag.starts_with("size=") && tag.ends_with("%")) {
            int percent = 100;
            std::from_chars(tag.data() + 5, tag.data() + tag.size() - 1, percent);
            now.scale = static_cast<float>(std::clamp(percent, 1, 1000)) / 100;
        } else if (tag == "/size") {
            now.scale = 1;
        } else if (tag.starts_with("color=") && ColorFromText(now.color, tag.substr(6))) {
            now.hasOwnColor = true;
        } else if (tag == "/color") {
            now.hasOwnColor = false;
        } else {
            plain += text[i++];
            continue;
        }
        now.firstByte = plain.size();
        spans.push_back(now);
        i = end + 1;
    }
    return plain;
}

}  // namespace

void TextLayout::Build(const Font& font, std::string_view text, const TextStyle& style, Vec2 room) {
    _glyphs.clear();
    _lines.clear();
    std::vector<Span> spans{{0}};
    const std::string plain = style.hasMarkup && text.find('<') != std::string_view::npos ? TakeMarkup(text, spans)
                                                                                          : std::string(text);
    std::vector<ShapedGlyph> shaped;
    const float lineHeight = (font.Ascent() + font.Descent()) * style.size * style.lineSpacing;
    for (size_t lineStart = 0; lineStart <= plain.size();) {
        const size_t lineEnd = std::min(plain.find('\n', lineStart), plain.size());
        shaped.clear();
        font.Shape(std::string_view(plain).substr(lineStart, lineEnd - lineStart), shaped);

        float x = 0, widthBeforeBlank = 0;
        size_t afterBlank = 0;  // glyph behind the last blank, where the line may be cut
        for (const ShapedGlyph& glyph : shaped) {
            const size_t byte = lineStart + glyph.byte;
            size_t span = 0;
            while (span + 1 < spans.size() && spans[span + 1].firstByte <= byte) ++span;
            const float size = style.size * spans[span].scale;
            const bool isBlank = plain[byte] == ' ';
            if (style.wraps && !isBlank && x + glyph.advance * size > room.x && afterBlank > 0) {
                const float start = afterBlank < _glyphs.size() ? _glyphs[afterBlank].pen.x : x;
                _lines.push_back({afterBlank, widthBeforeBlank});
                for (size_t i = afterBlank; i < _glyphs.size(); ++i) _glyphs[i].pen.x -= start;
                x -= start;
                afterBlank = 0;
            }
            _glyphs.push_back({glyph.index, Vec2{x, 0} + glyph.offset * size, size, spans[span].color,
                               spans[span].hasOwnColor});
            if (isBlank) {
                widthBeforeBlank = x;
                afterBlank = _glyphs.size();
            }
            x += glyph.advance * size;
        }
        _lines.push_back({_glyphs.size(), x});
        lineStart = lineEnd + 1;
    }

    _size = {0, lineHeight * static_cast<float>(_lines.size())};
    for (const Line& line : _lines) _size.x = std::max(_size.x, line.width);
    const float slack = room.y - _size.y;
    float top = room.y / 2 - (style.place == TextPlace::Top ? 0 : style.place == TextPlace::Middle ? slack / 2 : slack);
    size_t glyph = 0;
    for (const Line& line : _lines) {
        const float left = style.align == TextAlign::Left     ? -room.x / 2
                           : style.align == TextAlign::Center ? -line.width / 2
                                                              : room.x / 2 - line.width;
        const float baseline = top - font.Ascent() * style.size;
        for (; glyph < line.endGlyph; ++glyph) _glyphs[glyph].pen += {left, baseline};
        top -= lineHeight;
    }
}

}  // namespace vantrel
