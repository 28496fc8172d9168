#pragma once

#include <string_view>
#include <vector>

#include <boost/describe/enum.hpp>

#include "engine/base/math.h"

namespace vantrel {

class Font;

enum class TextAlign : uint8_t { Left, Center, Right };
enum class TextPlace : uint8_t { Top, Middle, Bottom };
BOOST_DESCRIBE_ENUM(TextAlign, Left, Center, Right)
BOOST_DESCRIBE_ENUM(TextPlace, Top, Middle, Bottom)

struct TextStyle {
    float size = 40;
    TextAlign align = TextAlign::Center;
    TextPlace place = TextPlace::Middle;
    bool wraps = false;
    bool hasMarkup = true;  ///< off for what players have written
    float lineSpacing = 1;  ///< 1 is the font's own
};

struct PlacedGlyph {
    uint32_t index;
    Vec2 pen;
    float size;
    Color color;       ///< of the markup
    bool hasOwnColor;
};

/// A text cut into lines and put in its place. Understands <size=80%>…</size> and <color=#RRGGBB>…</color>.
class TextLayout {
public:
    /// `room` is the size of the box around (0, 0) that the text is aligned to; only its width wraps lines.
    void Build(const Font& font, std::string_view text, const TextStyle& style, Vec2 room);

    const std::vector<PlacedGlyph>& Glyphs() const { return _glyphs; }
    /// Of the text itself.
    Vec2 Size() const { return _size; }

private:
    struct Line {
        size_t endGlyph;
        float width;
    };

    std::vector<PlacedGlyph> _glyphs;
    std::vector<Line> _lines;
    Vec2 _size;
};

}  // namespace vantrel
