/*
 * Draws a text as layers of distance field quads and puts off the costly work until it is needed.
 * Shape turns the text into letters by way of the font, and Arrange then looks for a size that
 * fits and places the lines; Draw runs both, guarded by _isShaped and _isArranged. The setters
 * here merely reset one of these flags, and shaping anew resets the second one as well. Measuring
 * needs only Shape, so it may come before the first Draw.
 */
#include "engine/text/label.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/bundles/asset_source.h"
#include "engine/render/draw_list.h"
#include "engine/scene/scene.h"
#include "engine/text/font.h"
#include "engine/text/label_changes.h"
#include "engine/text/text_renderer.h"

namespace vantrel {

namespace {

/// In em: how much fatter each side of a bold stroke is, and how far an italic letter leans over for its
/// height.
constexpr float BoldWidth = 0.02f, ItalicLean = 0.2f;

/// The edge of letters that are fatter by `width`, in em. It stays within the field: beyond it there is
/// nothing to tell the letter from its surroundings.
uint32_t EdgeOf(float width, float softness) {
    // The outline itself lies at 0.5 and values fall outwards, so a fatter letter takes a lower
    // edge. The edge is also kept from sinking below the softness.
    constexpr float Outermost = 0.08f;
    return PackEdge(std::max({0.5f - width * FieldSlope, softness, Outermost}), softness);
}

}  // namespace

void Label::SetText(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    // _isArranged need not be reset here: Shape does that once it has handed the new text to the
    // layout.
    _isShaped = false;
    if (!OnAnyLabelChanged.IsEmpty()) OnAnyLabelChanged.Raise(*this);
}

void Label::SetFontSize(float size) {
    _fontSize = size;
    _isArranged = false;
}

void Label::SetAutoSize(float min, float max) {
    // The upper bound becomes the font size, from which Arrange works its way down. A lower bound
    // of 0 turns the shrinking off.
    _minFontSize = min;
    SetFontSize(max);
}

void Label::SetMarkup(bool hasMarkup) {
    _markup = hasMarkup;
    _isShaped = false;
}

void Label::SetSprites(std::shared_ptr<const SpriteSet> sprites) {
    _sprites = std::move(sprites);
    _isShaped = false;
}

Vec2 Label::Room() const { return Object().Rect() ? Object().Rect()->Size() : Vec2{}; }

Box Label::LocalBounds() const { return Object().Rect() ? Object().Rect()->LocalBox() : Box{}; }

Vec2 Label::PreferredSize() {
    return {SizeWithin(std::numeric_limits<float>::infinity()).x, SizeWithin(Room().x).y};
}

Vec2 Label::SizeWithin(float maxWidth) {
    Shape();
    // This rewrites the layout's line breaks but not the glyphs that Arrange has placed, so
    // measuring between two draws does not spoil what is drawn.
    return _layout.Measure(Style(), maxWidth);
}

void Label::Shape() {
    if (_isShaped) return;
    Font* font = Engine().text->GetFont(_font);
    // Without a font _isShaped stays false, so the next call tries again.
    if (!font) return;
    _layout.SetText(*font, _text, _markup, Engine().assets, _sprites.get());
    _isShaped = true;
    _isArranged = false;
}

void Label::Arrange() {
    Shape();
    if (_isArranged) return;
    // Set only after Shape, which may have cleared it.
    _isArranged = true;
    const Vec2 room = Room();
    TextStyle style = Style();
    // Unwrapped text scales evenly, so one step usually does. With sizes from 40 down to 10, a
    // text of 200 by 50 in a room of 100 by 60 goes to 40 * 0.5 * 0.999 = 19.98 and is then 99.9
    // wide. The half unit of tolerance keeps rounding from causing another step.
    while (_minFontSize > 0 && style.size > _minFontSize) {
        const Vec2 size = _layout.Measure(style, room.x);
        if (size.x <= room.x + 0.5f && size.y <= room.y + 0.5f) break;
        // A wrapped text changes its lines as it shrinks, so it goes there in small steps.
        const float factor = _wraps ? 0.97f : std::min(room.x / size.x, room.y / size.y) * 0.999f;
        // Stopping exactly at the smallest size ends the loop, even if the text still does not
        // fit.
        style.size = std::max(style.size * factor, _minFontSize);
    }
    _shrinking = style.size / _fontSize;
    _layout.Arrange(style, room);
}

Vec2 Label::ShiftToCaret() const {
    const Box caret = _layout.Caret(_writing->caret);
    const Vec2 half = Room() / 2;
    const auto shift = [](float low, float high, float end) {
        // The room reaches from -end to end. With an end of 50, a caret from 58 to 60 gives -10,
        // one from -70 to -68 gives 20, and one inside gives 0.
        return std::max(std::min(0.0f, end - high), -end - low);
    };
    return {shift(caret.min.x, caret.max.x, half.x), shift(caret.min.y, caret.max.y, half.y)};
}

void Label::DrawWriting(DrawList& list, Vec2 center, Color color) const {
    constexpr float selectionAlpha = 0.25f;
    const Sprite* ink = Engine().assets->FindSprite("white");
    if (!ink) return;
    const auto draw = [&](const Box& place, float alpha) {
        list.AddSprite(*ink, Object().World(), {center + place.min, center + place.max},
                       PackColor(color.WithAlpha(color.a * alpha)));
    };
    if (_writing->hasSelection) {
        for (const Box& line : _layout.Lines()) draw(line, selectionAlpha);
    } else if (_writing->hasCaret) {
        draw(_layout.Caret(_writing->caret), 1);
    }
}

void Label::Draw(DrawList& list, Color color) {
    // Has to come first: the caret, the selection and the pictures below are read from the
    // arranged layout.
    Arrange();
    Font* font = Engine().text->GetFont(_font);
    const Vec2 center = LocalBounds().Center() + (_writing ? ShiftToCaret() : Vec2{});
    if (_writing) DrawWriting(list, center, color);
    for (const PlacedPicture& picture : _layout.Pictures()) {
        // Only the alpha of the label's color reaches a picture, so tinting the text does not tint
        // its pictures.
        list.AddSprite(*picture.sprite, Object().World(),
                       {center + picture.place.min, center + picture.place.max},
                       PackColor(Color{}.WithAlpha(color.a)));
    }
    if (!font || _layout.Glyphs().empty()) return;

    const Affine& world = Object().World();
    const bool isBold = _fontStyle == FontStyle::Bold || _fontStyle == FontStyle::BoldItalic;
    const bool isItalic = _fontStyle == FontStyle::Italic || _fontStyle == FontStyle::BoldItalic;
    const float weight = isBold ? BoldWidth : 0, lean = isItalic ? ItalicLean : 0;
    float left = 0, width = 0;  // of the text, for a bent one
    if (_bend) {
        // Style() holds the full font size, so the measured width is brought down to the size that
        // is drawn.
        width = _layout.Measure(Style(), Room().x).x * _shrinking;
        const float side = _align == TextAlign::Left ? 0 : _align == TextAlign::Right ? 1 : 0.5f;
        left = LocalBounds().min.x + (Room().x - width) * side;
    }
    // One layer after the other, so that no outline covers its neighbour.
    const auto drawLayer = [&](Color tint, bool isFace, Vec2 shift, uint32_t edge) {
        // Unset shadows have an alpha of 0 and cost nothing beyond this test.
        if (tint.a <= 0) return;
        const uint32_t usual = PackColor(tint);
        for (const PlacedGlyph& glyph : _layout.Glyphs()) {
            const GlyphPicture* picture = font->Picture(glyph.index, Engine().text->Share());
            if (!picture || !picture->page) continue;
            // Colors from markup apply to the face alone; shadow and outline keep one color
            // throughout. The layer's alpha still counts, so such letters fade with the label.
            const uint32_t ink = isFace && glyph.hasOwnColor
                                     ? PackColor(glyph.color.WithAlpha(glyph.color.a * tint.a))
                                     : usual;
            const Vec2 pen = center + glyph.pen + shift;
            const Vec2 low = pen + picture->place.min * glyph.size,
                       high = pen + picture->place.max * glyph.size;
            // The lean grows with the height above the baseline: at 0.2, a corner 10 units above
            // it moves 2 to the right, and one below it moves to the left.
            const float leanLow = (low.y - pen.y) * lean, leanHigh = (high.y - pen.y) * lean;
            if (!list.Sees(world, {{low.x + leanLow, low.y}, {high.x + leanHigh, high.y}})) continue;
            // A bent letter turns about this point, the middle of its width on the baseline.
            const Vec2 foot{(low.x + high.x) / 2, pen.y};
            Bend bend{0, 0};
            // The shift is taken out again, so a shadow bends just like the letter that casts it.
            // A foot 25 units into a text 100 wide gives a place of 0.25.
            if (_bend && width > 0) bend = _bend((foot.x - shift.x - left) / width, width);
            const auto put = [&](Vec2 place) {
                if (!_bend) return world.Point(place);
                const float sine = std::sin(bend.angle), cosine = std::cos(bend.angle);
                const Vec2 arm = place - foot;
                return world.Point(
                    foot + Vec2{arm.x * cosine - arm.y * sine, arm.x * sine + arm.y * cosine + bend.lift});
            };
            const Box& uv = picture->uv;
            Vertex* corner = list.AddQuads(*picture->page, 1).data();
            // On the page y runs downwards, so the lower corners take the larger y of the uv box.
            corner[0] = {put({low.x + leanLow, low.y}), {uv.min.x, uv.max.y}, ink, edge};
            corner[1] = {put({high.x + leanLow, low.y}), uv.max, ink, edge};
            corner[2] = {put({high.x + leanHigh, high.y}), {uv.max.x, uv.min.y}, ink, edge};
            corner[3] = {put({low.x + leanHigh, high.y}), uv.min, ink, edge};
        }
    };
    const auto faded = [&](Color own) { return own.WithAlpha(own.a * color.a); };
    // The outline's width is given at the full font size and becomes em here, so it shrinks with
    // the text: 2 units at size 40 are 0.05 em, on top of the bold weight.
    const float outline = weight + _outlineWidth / _fontSize;
    // From back to front. The shadow is as fat as the outlined letter, and its offset, being in
    // canvas units, has to be shrunk by hand.
    drawLayer(faded(_shadowColor), false, _shadowOffset * _shrinking, EdgeOf(outline, _shadowSoftness));
    if (_outlineWidth > 0) drawLayer(faded(_outlineColor), false, {}, EdgeOf(outline, 0));
    drawLayer(color, true, {}, EdgeOf(weight, 0));
}

}  // namespace vantrel
