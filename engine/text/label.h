#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/render/drawable.h"
#include "engine/text/text_layout.h"

namespace vantrel {

class Font;

enum class FontStyle : uint8_t { Normal, Bold, Italic, BoldItalic };
BOOST_DESCRIBE_ENUM(FontStyle, Normal, Bold, Italic, BoldItalic)

/// A text in its object's rectangle.
class Label : public Drawable {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text);
    float FontSize() const { return _fontSize; }
    void SetFontSize(float size);
    /// Makes the text as large as fits the rectangle, between these two sizes.
    void SetAutoSize(float min, float max);
    /// Says whether the text has markup. Texts by players show their angle brackets instead of obeying them.
    void SetMarkup(bool hasMarkup);
    /// Sets the pictures for characters that no font has, for what players write. A copy of the label starts
    /// without.
    void SetSprites(std::shared_ptr<const SpriteSet> sprites);

    /// The room that the text would like at its full font size, in canvas units: the width without wrapping,
    /// and the height with it.
    Vec2 PreferredSize() override;
    /// The room that the text takes at its full font size when it may be at most so wide, if it wraps.
    Vec2 SizeWithin(float maxWidth);

    /// How each letter is put: lifted by so much and turned, in radians, by its place from 0 at the text's
    /// left end to 1 at the right one. Only for texts of one line without pictures.
    struct Bend {
        float lift, angle;
    };
    void SetBend(std::function<Bend(float place, float width)> bend) { _bend = std::move(bend); }

    /// How the text looks while it is written.
    struct Writing {
        size_t caret = 0;  ///< the byte in front of which the next letter goes
        bool hasCaret = false, hasSelection = false;
    };
    /// Makes it a text that is written here. Where it is larger than its rectangle, the place of the next
    /// letter stays within.
    void SetWriting(const Writing& writing) { _writing = writing; }

    void OnRectChanged() override { _isArranged = false; }
    Box LocalBounds() const override;
    void Draw(DrawList& list, Color color) override;

private:
    TextStyle Style() const { return {_fontSize, _align, _place, _wraps, _lineSpacing, _cutsWords}; }
    Vec2 Room() const;
    void Shape();
    void Arrange();
    /// How far the text moves so that the caret lies within the rectangle.
    Vec2 ShiftToCaret() const;
    void DrawWriting(DrawList& list, Vec2 center, Color color) const;

    std::string _text;
    std::string _font = "Quicksand";
    FontStyle _fontStyle = FontStyle::Normal;
    float _fontSize = 40;
    float _minFontSize = 0;  ///< above 0 the text shrinks down to this to fit its rectangle
    TextAlign _align = TextAlign::Center;
    TextPlace _place = TextPlace::Middle;
    bool _wraps = false, _markup = true;
    bool _cutsWords = false;  ///< with `_wraps`: a word that is too long for a line goes on in the next
    float _lineSpacing = 1;
    // In canvas units at the full font size; they shrink with the text.
    Color _outlineColor{0, 0, 0, 0};
    float _outlineWidth = 0;
    Color _shadowColor{0, 0, 0, 0};
    Vec2 _shadowOffset;
    float _shadowSoftness = 0;  ///< 0 to 0.5

    std::shared_ptr<const SpriteSet> _sprites;
    TextLayout _layout;
    bool _isShaped = false, _isArranged = false;
    float _shrinking = 1;  ///< of the font size, to fit the rectangle
    std::function<Bend(float, float)> _bend;
    std::optional<Writing> _writing;

    BOOST_DESCRIBE_CLASS(Label, (Drawable), (), (),
                         (_text, _font, _fontStyle, _fontSize, _minFontSize, _align, _place, _wraps, _markup,
                          _cutsWords, _lineSpacing, _outlineColor, _outlineWidth, _shadowColor, _shadowOffset,
                          _shadowSoftness))
};

}  // namespace vantrel
