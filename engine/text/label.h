#pragma once

#include <string>

#include "engine/render/drawable.h"
#include "engine/text/text_layout.h"

namespace vantrel {

class Font;

/// A text in its object's rectangle.
class Label : public Drawable {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text);
    float FontSize() const { return _fontSize; }
    void SetFontSize(float size);
    /// Texts by players show their angle brackets instead of obeying them.
    void SetMarkup(bool hasMarkup);
    /// The room that the text would like, in canvas units.
    Vec2 PreferredSize() override;

    void OnRectChanged() override { _isBuilt = false; }
    Box LocalBounds() const override;
    void Draw(DrawList& list, Color color) override;

private:
    void Build();
    Vec2 Room() const;

    std::string _text;
    std::string _font = "Quicksand";
    float _fontSize = 40;
    float _minFontSize = 0;  ///< above 0 the text shrinks down to this to fit its rectangle
    TextAlign _align = TextAlign::Center;
    TextPlace _place = TextPlace::Middle;
    bool _wraps = false, _markup = true;
    float _lineSpacing = 1;
    Color _outlineColor{0, 0, 0, 0};
    float _outlineWidth = 0;  ///< in canvas units
    Color _shadowColor{0, 0, 0, 0};
    Vec2 _shadowOffset;
    float _shadowSoftness = 0;

    TextLayout _layout;
    bool _isBuilt = false;

    BOOST_DESCRIBE_CLASS(Label, (Drawable), (), (),
                         (_text, _font, _fontSize, _minFontSize, _align, _place, _wraps, _markup, _lineSpacing,
                          _outlineColor, _outlineWidth, _shadowColor, _shadowOffset, _shadowSoftness))
};

}  // namespace vantrel
