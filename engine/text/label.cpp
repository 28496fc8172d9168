#include "engine/text/label.h"

#include <algorithm>

#include "engine/render/draw_list.h"
#include "engine/scene/scene.h"
#include "engine/text/font.h"
#include "engine/text/text_renderer.h"

namespace vantrel {

void Label::SetText(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    _isBuilt = false;
}

void Label::SetFontSize(float size) {
    _fontSize = size;
    _isBuilt = false;
}

void Label::SetMarkup(bool hasMarkup) {
    _markup = hasMarkup;
    _isBuilt = false;
}

Vec2 Label::Room() const { return Object().Rect() ? Object().Rect()->Size() : Vec2{}; }

Box Label::LocalBounds() const { return Object().Rect() ? Object().Rect()->LocalBox() : Box{}; }

Vec2 Label::PreferredSize() {
    Build();
    return _layout.Size();
}

void Label::Build() {
    if (_isBuilt) return;
    Font* font = Engine().text->GetFont(_font);
    if (!font) return;
    _isBuilt = true;
    const Vec2 room = Room();
    TextStyle style{_fontSize, _align, _place, _wraps, _markup, _lineSpacing};
    _layout.Build(*font, _text, style, room);
    if (_minFontSize <= 0) return;
    const auto fits = [&] { return _layout.Size().x <= room.x + 0.5f && _layout.Size().y <= room.y + 0.5f; };
    while (!fits() && style.size > _minFontSize) {
        const Vec2 size = _layout.Size();
        // A wrapped text changes its lines as it shrinks, so it goes there in small steps.
        const float factor = _wraps ? 0.93f : std::min(room.x / size.x, room.y / size.y) * 0.999f;
        style.size = std::max(style.size * factor, _minFontSize);
        _layout.Build(*font, _text, style, room);
    }
}

void Label::Draw(DrawList& list, Color color) {
    Build();
    Font* font = Engine().text->GetFont(_font);
    if (!font || _layout.Glyphs().empty()) return;

    const Affine& world = Object().World();
    const Vec2 center = LocalBounds().Center();
    bool isWaiting = false;
    // One layer after the other, so that no outline covers its neighbour.
    const auto drawLayer = [&](Color tint, bool isFace, Vec2 shift, float width, float softness) {
        if (tint.a <= 0) return;
        const uint32_t usual = PackColor(tint);
        for (const PlacedGlyph& glyph : _layout.Glyphs()) {
            const GlyphPicture* picture = font->Picture(glyph.index, Engine().text->Share(), isWaiting);
            if (!picture || !picture->page) continue;
            const uint32_t ink = isFace && glyph.hasOwnColor ? PackColor(glyph.color.WithAlpha(glyph.color.a * tint.a)) : usual;
            const uint32_t edge = PackEdge(0.5f - width / glyph.size * FieldSlope, softness);
            const Vec2 pen = center + glyph.pen + shift;
            const Vec2 low = pen + picture->place.min * glyph.size, high = pen + picture->place.max * glyph.size;
            if (!list.Sees(world, {low, high})) continue;
            const Box& uv = picture->uv;
            Vertex* corner = list.AddQuads(*picture->page, 1).data();
            corner[0] = {world.Point(low), {uv.min.x, uv.max.y}, ink, edge};
            corner[1] = {world.Point({high.x, low.y}), uv.max, ink, edge};
            corner[2] = {world.Point(high), {uv.max.x, uv.min.y}, ink, edge};
            corner[3] = {world.Point({low.x, high.y}), uv.min, ink, edge};
        }
    };
    const auto faded = [&](Color own) { return own.WithAlpha(own.a * color.a); };
    drawLayer(faded(_shadowColor), false, _shadowOffset, _outlineWidth, _shadowSoftness);
    if (_outlineWidth > 0) drawLayer(faded(_outlineColor), false, {}, _outlineWidth, 0);
    drawLayer(color, true, {}, 0, 0);
}

}  // namespace vantrel
