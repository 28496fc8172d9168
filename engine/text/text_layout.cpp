#include "engine/text/text_layout.h"

#include <algorithm>
#include <charconv>
#include <limits>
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

void TextLayout::SetText(Font& font, std::string_view text, bool hasMarkup) {
    _letters.clear();
    _ascent = font.Ascent();
    _lineHeight = font.Ascent() + font.Descent();
    std::vector<Span> spans{{0}};
    const std::string plain =
        hasMarkup && text.find('<') != std::string_view::npos ? TakeMarkup(text, spans) : std::string(text);
    std::vector<ShapedGlyph> shaped;
    for (size_t start = 0; start <= plain.size();) {
        if (start > 0) _letters.push_back({.kind = Kind::NewLine});
        const size_t end = std::min(plain.find('\n', start), plain.size());
        shaped.clear();
        font.Shape(std::string_view(plain).substr(start, end - start), shaped);
        for (const ShapedGlyph& glyph : shaped) {
            const size_t byte = start + glyph.byte;
            size_t span = 0;
            while (span + 1 < spans.size() && spans[span + 1].firstByte <= byte) ++span;
            const auto& [firstByte, scale, color, hasOwnColor] = spans[span];
            _letters.push_back({plain[byte] == ' ' ? Kind::Blank : Kind::Ink, glyph.index,
                                glyph.offset * scale, glyph.advance * scale, scale, color, hasOwnColor});
        }
        start = end + 1;
    }
}

void TextLayout::BreakLines(float maxWidth) {
    constexpr float Tolerance = 0.01f;  // a text must fit into the width that was measured for it
    _lines.clear();
    size_t lineStart = 0, afterBlank = 0;  // behind the last blank the line may be cut
    float x = 0, widthBeforeBlank = 0, widthAfterBlank = 0;
    for (size_t i = 0; i < _letters.size(); ++i) {
        const Letter& letter = _letters[i];
        if (letter.kind == Kind::NewLine) {
            _lines.push_back({i, x});
            lineStart = i + 1;
            x = 0;
        } else if (letter.kind == Kind::Blank) {
            widthBeforeBlank = x;
            widthAfterBlank = x + letter.advance;
            afterBlank = i + 1;
        } else if (x + letter.advance > maxWidth + Tolerance && afterBlank > lineStart) {
            _lines.push_back({afterBlank, widthBeforeBlank});
            lineStart = afterBlank;
            x -= widthAfterBlank;
        }
        x += letter.advance;
    }
    _lines.push_back({_letters.size(), x});
}

Vec2 TextLayout::Measure(const TextStyle& style, float maxWidth) {
    BreakLines(style.wraps ? maxWidth / style.size : std::numeric_limits<float>::infinity());
    float width = 0;
    for (const Line& line : _lines) width = std::max(width, line.width);
    return Vec2{width, _lineHeight * style.lineSpacing * static_cast<float>(_lines.size())} * style.size;
}

void TextLayout::Arrange(const TextStyle& style, Vec2 room) {
    _glyphs.clear();
    const float slack = room.y - Measure(style, room.x).y;
    float top = room.y / 2 - (style.place == TextPlace::Top      ? 0
                              : style.place == TextPlace::Middle ? slack / 2
                                                                 : slack);
    size_t next = 0;
    for (const Line& line : _lines) {
        const float width = line.width * style.size;
        Vec2 pen{style.align == TextAlign::Left     ? -room.x / 2
                 : style.align == TextAlign::Center ? -width / 2
                                                    : room.x / 2 - width,
                 top - _ascent * style.size};
        for (; next < line.end; ++next) {
            const Letter& letter = _letters[next];
            if (letter.kind == Kind::Ink) {
                _glyphs.push_back({letter.index, pen + letter.offset * style.size, letter.scale * style.size,
                                   letter.color, letter.hasOwnColor});
            }
            pen.x += letter.advance * style.size;
        }
        top -= _lineHeight * style.lineSpacing * style.size;
    }
}

}  // namespace vantrel
