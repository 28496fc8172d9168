/*
 * Turns a text into placed glyphs and pictures. SetText strips the markup and shapes the text into
 * letters measured in em, BreakLines divides these into lines, and Arrange gives them pens in
 * canvas units around the middle of the room, with y upwards. A new size or room therefore needs
 * no new shaping. Measure rewrites the line breaks on each call, and Arrange calls it itself to
 * get those for its own style. Caret reads the pens and the size that the last Arrange left
 * behind.
 */
#include "engine/text/text_layout.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <string>

#include "engine/bundles/asset_source.h"
#include "engine/records/color.h"
#include "engine/render/sprite.h"
#include "engine/text/font.h"

namespace vantrel {

namespace {

/// Of a line's height: a picture touches neither the line above nor the one below.
constexpr float PictureHeight = 0.9f;

// The look of the plain text from firstByte up to the next span. Spans are in order of their first
// byte; where several start at the same byte, the last one counts.
struct Span {
    size_t firstByte;
    float scale = 1;
    Color color;
    bool hasOwnColor = false;
    const Sprite* picture = nullptr;  ///< stands in place of a blank
};

/// Takes markup and pictures out of the text and notes what they changed from which byte on.
class PlainText {
public:
    PlainText(AssetSource* assets, const SpriteSet* sprites) : _assets(assets), _sprites(sprites) {}

    void Add(std::string_view text, bool hasMarkup) {
        for (size_t i = 0; i < text.size();) {
            // Markup is tried before sprites, and what neither takes is copied byte by byte.
            size_t taken = hasMarkup && text[i] == '<' ? TakeMark(text.substr(i)) : 0;
            if (taken == 0 && _sprites) taken = TakeCharacter(text.substr(i));
            if (taken == 0) plain += text[i];
            // Fills in just the bytes added in this round, none for a mark without output.
            // "a<size=50%>b" becomes "ab" with the origins 0 and 11.
            origins.resize(plain.size(), static_cast<uint32_t>(i));
            i += std::max<size_t>(taken, 1);
        }
    }

    std::string plain;
    std::vector<uint32_t> origins;  ///< where each byte of `plain` comes from; empty if nothing was taken out
    std::vector<Span> spans{{0}};

private:
    /// This and `TakeCharacter` give the number of bytes that they have taken, 0 for plain text.
    size_t TakeMark(std::string_view text) {
        const size_t end = text.find('>');
        if (end == std::string_view::npos) return 0;
        const std::string_view tag = text.substr(1, end - 1);
        if (tag.starts_with("size=") && tag.ends_with("%")) {
            // A number that cannot be read leaves 100. The clamp keeps the scale between 0.01 and
            // 10, so "size=0%" still gives letters a width.
            int percent = 100;
            std::from_chars(tag.data() + 5, tag.data() + tag.size() - 1, percent);
            _now.scale = static_cast<float>(std::clamp(percent, 1, 1000)) / 100;
        } else if (tag == "/size") {
            // Marks do not nest: the end of an inner size goes back to 1, not to the size around
            // it.
            _now.scale = 1;
        } else if (tag.starts_with("color=") && ColorFromText(_now.color, tag.substr(6))) {
            _now.hasOwnColor = true;
        } else if (tag == "/color") {
            _now.hasOwnColor = false;
        } else {
            // An unknown tag or sprite gives 0, so its "<" stays in the text as a letter.
            // AddPicture starts its own spans, hence the return before StartSpan.
            return tag.starts_with("sprite=") && AddPicture(tag.substr(7)) ? end + 1 : 0;
        }
        StartSpan();
        return end + 1;
    }

    /// The longest one: some characters only add to the one before them.
    size_t TakeCharacter(std::string_view text) {
        const SpriteSet::value_type* longest = nullptr;
        for (const auto& entry : *_sprites) {
            if (text.starts_with(entry.first) && (!longest || entry.first.size() > longest->first.size()))
                longest = &entry;
        }
        return longest && AddPicture(longest->second) ? longest->first.size() : 0;
    }

    bool AddPicture(std::string_view name) {
        // A picture becomes one blank with a span to itself: the first StartSpan carries the
        // picture, the second ends it right behind the blank and keeps the current scale and
        // color.
        _now.picture = _assets ? _assets->FindSprite(name) : nullptr;
        if (!_now.picture) return false;
        StartSpan();
        plain += ' ';
        _now.picture = nullptr;
        StartSpan();
        return true;
    }

    void StartSpan() {
        _now.firstByte = plain.size();
        spans.push_back(_now);
    }

    AssetSource* const _assets;
    const SpriteSet* const _sprites;
    Span _now{0};
};

}  // namespace

void TextLayout::SetText(Font& font, std::string_view text, bool hasMarkup, AssetSource* assets,
                         const SpriteSet* sprites) {
    _letters.clear();
    _sprites.clear();
    _ascent = font.Ascent();
    _lineHeight = font.Ascent() + font.Descent();
    PlainText content(assets, sprites);
    if (sprites || (hasMarkup && text.find('<') != std::string_view::npos)) {
        content.Add(text, hasMarkup);
    } else {
        // The common case: the text is copied as it is, and the empty origins make each byte its
        // own origin.
        content.plain = text;
    }
    const std::string& plain = content.plain;
    const std::vector<Span>& spans = content.spans;
    std::vector<ShapedGlyph> shaped;
    const auto origin = [&](size_t byte) {
        return content.origins.empty() ? static_cast<uint32_t>(byte) : content.origins[byte];
    };
    // Runs up to and including the size, so that an empty text is shaped once and "a\n" still gets
    // its new line letter, with an empty line behind it.
    for (size_t start = 0; start <= plain.size();) {
        if (start > 0) _letters.push_back({.kind = Kind::NewLine, .byte = origin(start - 1)});
        const size_t end = std::min(plain.find('\n', start), plain.size());
        font.Shape(std::string_view(plain).substr(start, end - start), shaped);
        for (const ShapedGlyph& glyph : shaped) {
            const size_t byte = start + glyph.byte;
            // The last span that starts at or before the byte counts. The search begins anew for
            // each glyph, so it does not rely on the order in which the font gives them.
            size_t span = 0;
            while (span + 1 < spans.size() && spans[span + 1].firstByte <= byte) ++span;
            const auto& [firstByte, scale, color, hasOwnColor, picture] = spans[span];
            if (picture) {
                // Keeps the sprite's proportions: with a line height of 1.25 em, one twice as wide
                // as high gets 0.9 * 1.25 * 2 = 2.25 em.
                const float width = PictureHeight * _lineHeight * picture->size.x / picture->size.y;
                _letters.push_back({.kind = Kind::Picture,
                                    .index = static_cast<uint32_t>(_sprites.size()),
                                    .advance = width * scale,
                                    .scale = scale,
                                    .byte = origin(byte)});
                _sprites.push_back(picture);
                continue;
            }
            // Offset and advance take in the markup's scale here, so later steps multiply them by
            // the font size alone.
            _letters.push_back({plain[byte] == ' ' ? Kind::Blank : Kind::Ink, glyph.index,
                                glyph.offset * scale, glyph.advance * scale, scale, color, hasOwnColor,
                                origin(byte)});
        }
        start = end + 1;
    }
}

// Goes through the letters once, with x as the width of the current line so far, in em. If each
// letter of "aaa bbb" is 1 wide and the limit is 5, the blank puts the cut at 4; the second b
// would reach 6, so the first line ends there with a width of 3, and x falls from 5 to 1.
void TextLayout::BreakLines(float maxWidth, bool cutsWords) {
    constexpr float Tolerance = 0.01f;  // a text must fit into the width that was measured for it
    _lines.clear();
    size_t lineStart = 0, cut = 0;  // where the line may end: behind its last blank, or before a picture
    float x = 0, widthBeforeCut = 0, widthAfterCut = 0;
    const auto cutHere = [&](size_t next, float blank) {
        // The blank at a break counts for neither line: the one before ends in front of it, and
        // the next starts behind it.
        widthBeforeCut = x;
        widthAfterCut = x + blank;
        cut = next;
    };
    for (size_t i = 0; i < _letters.size(); ++i) {
        const Letter& letter = _letters[i];
        if (letter.kind == Kind::NewLine) {
            _lines.push_back({i, x});
            lineStart = i + 1;
            x = 0;
        } else if (letter.kind == Kind::Blank) {
            cutHere(i + 1, letter.advance);
        } else {
            const bool isTooLong = x + letter.advance > maxWidth + Tolerance;
            // A cut at or before lineStart is used up. Then a long word may be cut in front of
            // this letter, but not when the letter is the line's first, so a line holds at least
            // one.
            if (letter.kind == Kind::Picture || (isTooLong && cutsWords && cut <= lineStart)) cutHere(i, 0);
            // Without a usable cut the word simply runs past the limit.
            if (isTooLong && cut > lineStart) {
                _lines.push_back({cut, widthBeforeCut});
                lineStart = cut;
                x -= widthAfterCut;
            }
        }
        x += letter.advance;
    }
    // Added even when there are no letters, so an empty text still has the height of one line.
    _lines.push_back({_letters.size(), x});
}

float TextLayout::WidestLine() const {
    float width = 0;
    for (const Line& line : _lines) width = std::max(width, line.width);
    return width;
}

// Looks by halving for the narrowest width that needs no more lines than now, so that centered
// lines come out about equally long. Eight steps narrow the range to 1/256 of the widest line. A
// try also fails if a word sticks out of it.
void TextLayout::BalanceLines() {
    constexpr int Steps = 8;
    const size_t count = _lines.size();
    float tooNarrow = 0, width = WidestLine();
    for (int i = 0; i < Steps; ++i) {
        const float tried = (tooNarrow + width) / 2;
        BreakLines(tried, false);
        (_lines.size() <= count && WidestLine() <= tried ? width : tooNarrow) = tried;
    }
    // The last try may have failed, so the lines are broken once more at the best width found.
    BreakLines(width, false);
}

Vec2 TextLayout::Measure(const TextStyle& style, float maxWidth) {
    // Lines are broken in em: a room 100 wide at size 40 allows 2.5 em.
    BreakLines(style.wraps ? maxWidth / style.size : std::numeric_limits<float>::infinity(), style.cutsWords);
    if (style.wraps && style.align == TextAlign::Center && !style.cutsWords && _lines.size() > 1)
        BalanceLines();
    return Vec2{WidestLine(), _lineHeight * style.lineSpacing * static_cast<float>(_lines.size())} *
           style.size;
}

void TextLayout::Arrange(const TextStyle& style, Vec2 room) {
    _glyphs.clear();
    _pictures.clear();
    _places.clear();
    // Measure also leaves _lines as the loop below needs them.
    const float slack = room.y - Measure(style, room.x).y;
    // In a room 100 high with a text 60 high, the first line's top is at 50, 30 or 10. With a
    // negative slack, text in the middle sticks out equally above and below.
    float top = room.y / 2 - (style.place == TextPlace::Top      ? 0
                              : style.place == TextPlace::Middle ? slack / 2
                                                                 : slack);
    _size = style.size;
    const float height = _lineHeight * style.lineSpacing * style.size;
    // Runs on across the lines, since each one stores only where it ends.
    size_t next = 0;
    for (const Line& line : _lines) {
        const float width = line.width * style.size;
        Vec2 pen{style.align == TextAlign::Left     ? -room.x / 2
                 : style.align == TextAlign::Center ? -width / 2
                                                    : room.x / 2 - width,
                 top - _ascent * style.size};
        _places.push_back({{pen.x, top - height}, {pen.x + width, top}});
        for (; next < line.end; ++next) {
            Letter& letter = _letters[next];
            // Its pen was set when that line ended, so skipping it here keeps a caret before the
            // new line on the right line.
            if (letter.kind == Kind::NewLine) continue;  // it stands at the end of the line before
            letter.pen = pen;
            if (letter.kind == Kind::Ink) {
                _glyphs.push_back({letter.index, pen + letter.offset * style.size, letter.scale * style.size,
                                   letter.color, letter.hasOwnColor});
            } else if (letter.kind == Kind::Picture) {
                // In the middle of its line's height, as far as its own size goes.
                const float scale = letter.scale * style.size, middle = _ascent - _lineHeight / 2;
                // The advance already contains the letter's scale, but the height does not, so
                // only the latter uses `scale`.
                const Vec2 half{letter.advance * style.size / 2, PictureHeight * _lineHeight * scale / 2};
                const Vec2 center = pen + Vec2{half.x, middle * scale};
                _pictures.push_back({_sprites[letter.index], {center - half, center + half}});
            }
            pen.x += letter.advance * style.size;
        }
        (next < _letters.size() ? _letters[next].pen : _end) = pen;
        top -= height;
    }
}

Box TextLayout::Caret(size_t byte) const {
    constexpr float width = 0.06f;
    // A byte inside a mark leads to the next letter behind it, and one past the last letter to the
    // end of the text.
    const auto letter = std::ranges::find_if(_letters, [byte](const Letter& l) { return l.byte >= byte; });
    const Vec2 pen = letter == _letters.end() ? _end : letter->pen;
    return {pen + Vec2{0, _ascent - _lineHeight} * _size, pen + Vec2{width, _ascent} * _size};
}

}  // namespace vantrel
