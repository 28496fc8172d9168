#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include <boost/describe/enum.hpp>

#include "engine/base/math.h"

namespace vantrel {

class AssetSource;
class Font;
struct Sprite;

/// Pictures in place of characters that no font has: what is written, and the sprite's name.
using SpriteSet = std::map<std::string, std::string>;

enum class TextAlign : uint8_t { Left, Center, Right };
enum class TextPlace : uint8_t { Top, Middle, Bottom };
BOOST_DESCRIBE_ENUM(TextAlign, Left, Center, Right)
BOOST_DESCRIBE_ENUM(TextPlace, Top, Middle, Bottom)

struct TextStyle {
    float size = 40;
    TextAlign align = TextAlign::Center;
    TextPlace place = TextPlace::Middle;
    bool wraps = false;
    float lineSpacing = 1;   ///< 1 is the font's own
    bool cutsWords = false;  ///< when a word alone is too long for a line
};

struct PlacedGlyph {
    uint32_t index;
    Vec2 pen;
    float size;
    Color color;  ///< of the markup
    bool hasOwnColor;
};

struct PlacedPicture {
    const Sprite* sprite;
    Box place;
};

/// A text cut into lines and put in its place. Understands <size=80%>…</size>, <color=#RRGGBB>…</color> and
/// <sprite=icon_star>, a picture that stands in the line like a letter.
///
/// Only `SetText` looks for glyphs and allocates. A text that changes its size or its room is cheap.
class TextLayout {
public:
    /// Without markup the angle brackets are shown: for what players have written.
    /// Pictures come from `assets`; where there is a set, its characters become pictures in any text.
    void SetText(Font& font, std::string_view text, bool hasMarkup, AssetSource* assets = nullptr,
                 const SpriteSet* sprites = nullptr);

    /// The room that the text takes when its lines may be at most so wide; that counts only for a style that
    /// wraps.
    Vec2 Measure(const TextStyle& style, float maxWidth);
    /// Puts the letters in their places. `room` is the size of the box around (0, 0) that the text is aligned
    /// to; only its width wraps lines.
    void Arrange(const TextStyle& style, Vec2 room);

    const std::vector<PlacedGlyph>& Glyphs() const { return _glyphs; }
    const std::vector<PlacedPicture>& Pictures() const { return _pictures; }

    /// What each line covers.
    const std::vector<Box>& Lines() const { return _places; }
    /// A caret in front of the letter that begins at this byte of the text, or behind the last one.
    Box Caret(size_t byte) const;

private:
    enum class Kind : uint8_t { Ink, Blank, NewLine, Picture };
    /// Lengths are in em of the text, the markup's size included.
    struct Letter {
        Kind kind;
        uint32_t index;  ///< of the glyph, or in `_sprites`
        Vec2 offset;
        float advance, scale;
        Color color;
        bool hasOwnColor;
        uint32_t byte = 0;  ///< of the text, where it begins
        Vec2 pen;           ///< where it stands
    };
    struct Line {
        size_t end;  ///< behind its last letter
        float width;
    };

    void BreakLines(float maxWidth, bool cutsWords);
    /// Makes the same number of lines about equally long, so that no word stands alone on the last one.
    void BalanceLines();
    float WidestLine() const;

    std::vector<Letter> _letters;
    std::vector<const Sprite*> _sprites;
    std::vector<Line> _lines;
    std::vector<PlacedGlyph> _glyphs;
    std::vector<PlacedPicture> _pictures;
    std::vector<Box> _places;  ///< of the lines
    Vec2 _end;                 ///< the pen behind the last letter
    float _size = 0;           ///< of the font
    float _ascent = 0, _lineHeight = 0;
};

}  // namespace vantrel
