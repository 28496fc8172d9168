/*
 * Puts a sprite into a draw list as a flat colour, a whole quad, nine slices, or a quad or fan cut
 * down to the filled share. Draw settles the place and picks the way; the other methods are const
 * and just work out vertices. Places run upwards while texture rows run downwards, so y and v are
 * turned against each other.
 */
#include "engine/ui/image.h"

#include <algorithm>

#include "engine/scene/scene_object.h"
#include "engine/ui/nine_slice.h"

namespace vantrel {

Box Image::LocalBounds() const { return Object().Rect() ? Object().Rect()->LocalBox() : Box{}; }

void Image::Draw(DrawList& list, Color color) {
    if (!_sprite) return;
    Box place = LocalBounds();
    if (_keepAspect) {
        const Vec2 size = place.Size(), center = place.Center();
        // Half the scale, as the place is rebuilt from its centre to both sides. A 100 x 50 sprite
        // in 200 x 200 gives min(2, 4) / 2 = 1 and covers 200 x 100.
        const float scale = std::min(size.x / _sprite->size.x, size.y / _sprite->size.y) / 2;
        place = {center - _sprite->size * scale, center + _sprite->size * scale};
    }
    const uint32_t tint = PackColor(color);
    const bool hasBorder = _sprite->borderMin != Vec2{} || _sprite->borderMax != Vec2{};
    // White all over, so that the colour is all there is to see. Only a material needs the picture.
    const bool isWhite = _sprite->name == "white" && GetMaterial().IsPlain();
    // Slicing cuts for the fill amount by itself, so it comes before the checks of it. Without
    // borders a sliced image falls through to them.
    if (_type == ImageType::Sliced && hasBorder) {
        DrawSliced(list, place, tint, _isHollow && color.a >= 1);
    } else if (_fillAmount >= 1 && isWhite) {
        list.AddColor(Object().World(), place, tint);
    } else if (_fillAmount >= 1) {
        list.AddSprite(*_sprite, Object().World(), place, tint);
    } else if (_fillAmount > 0) {
        DrawFilled(list, place, tint);
    }
}

void Image::DrawSliced(DrawList& list, Box place, uint32_t color, bool isHollow) const {
    const Vec2 whole = place.Size(), borders = _sprite->borderMin + _sprite->borderMax;
    // Taken before the cut, so the frame stays equally fine at any amount. A 100 x 100 sprite with
    // borders of 20 in 200 x 50 gets min(1, 0.5, 5) = 0.5, so borders of 10.
    const float scale = std::min({1.0f, whole.y / _sprite->size.y, whole.x / std::max(borders.x, 1.0f)});
    if (_fillAmount < 1) {
        if (_fillAmount <= 0) return;
        float Vec2::*axis = _fillMethod == FillMethod::Vertical ? &Vec2::y : &Vec2::x;
        // Not shorter than both borders: width 200, borders of 20 + 20 and amount 0.1 give max(20,
        // 40) = 40.
        const float length = std::max(whole.*axis * _fillAmount, borders.*axis * scale);
        if (_fillFromEnd) {
            place.min.*axis = place.max.*axis - length;
        } else {
            place.max.*axis = place.min.*axis + length;
        }
    }
    const Vec2 low = _sprite->borderMin * scale, high = _sprite->borderMax * scale;
    const SliceLines x{place.min.x, place.min.x + low.x, place.max.x - high.x, place.max.x};
    const SliceLines y{place.min.y, place.min.y + low.y, place.max.y - high.y, place.max.y};
    const Vec2 perUnit{_sprite->uv.Size().x / _sprite->size.x, _sprite->uv.Size().y / _sprite->size.y};
    const Box& uv = _sprite->uv;
    const SliceLines u{uv.min.x, uv.min.x + _sprite->borderMin.x * perUnit.x,
                       uv.max.x - _sprite->borderMax.x * perUnit.x, uv.max.x};
    const SliceLines v{uv.max.y, uv.max.y - _sprite->borderMin.y * perUnit.y,
                       uv.min.y + _sprite->borderMax.y * perUnit.y, uv.min.y};
    AddNineSlice(list, *_sprite->texture, Object().World(), {x, y, u, v, isHollow}, color);
}

void Image::DrawFilled(DrawList& list, const Box& place, uint32_t color) const {
    if (_fillMethod == FillMethod::Radial) return DrawRadial(list, place, color);
    // The same picture with less of it in the texture.
    Sprite part = *_sprite;
    const bool isHorizontal = _fillMethod == FillMethod::Horizontal;
    float Vec2::*axis = isHorizontal ? &Vec2::x : &Vec2::y;
    const float cut = _fillFromEnd ? 1 - _fillAmount : _fillAmount;
    const float low = part.visible.min.*axis, high = part.visible.max.*axis;
    // With 0.3 from the end and 0.1 to 0.9 visible, the cut is at 0.7 and the share is 0.6 / 0.8 =
    // 0.75.
    const float edge = std::clamp(cut, low, high), share = (edge - low) / (high - low);
    // The texture's rows run from top to bottom, the picture's places from bottom to top.
    const float uvEdge =
        isHorizontal ? Lerp(part.uv.min.x, part.uv.max.x, share) : Lerp(part.uv.max.y, part.uv.min.y, share);
    // Named first: gcc 12 assigns to a copy when a member pointer follows the choice directly.
    Vec2& corner = _fillFromEnd ? part.visible.min : part.visible.max;
    // The picture's upper edge is uv.min.y, so a vertical cut swaps the ends: filling from below
    // moves uv.min.y, from above uv.max.y.
    Vec2& uvCorner = _fillFromEnd == isHorizontal ? part.uv.min : part.uv.max;
    corner.*axis = edge;
    uvCorner.*axis = uvEdge;
    if (edge > low || _fillFromEnd) list.AddSprite(part, Object().World(), place, color);
}

// The point is a share of the whole picture, but the texture holds the visible part alone: with
// 0.1 to 0.9 visible, 0.3 lies a quarter into the uv.
Vertex Image::VertexAt(const Box& place, Vec2 point, uint32_t color) const {
    const Box &seen = _sprite->visible, &uv = _sprite->uv;
    const Vec2 share = point - seen.min, size = seen.Size();
    return {Object().World().Point(place.min + place.Size() * point),
            {Lerp(uv.min.x, uv.max.x, share.x / size.x), Lerp(uv.max.y, uv.min.y, share.y / size.y)},
            color,
            0};
}

/// A clock's hand that uncovers the picture from the top on: a fan of triangles to the border of the part
/// that the texture holds.
void Image::DrawRadial(DrawList& list, const Box& place, uint32_t color) const {
    const Box& seen = _sprite->visible;
    const auto vertex = [&](Vec2 direction) {  // -1 to 1 within the picture
        return VertexAt(place, (direction + Vec2{1, 1}) * 0.5f, color);
    };
    const Vec2 low = seen.min * 2 - Vec2{1, 1}, high = seen.max * 2 - Vec2{1, 1};
    // How far a direction goes before it meets the border on one axis. One that runs along the
    // border gets 2, so that the other axis decides: straight up with a limit of 0.8 gives min(2,
    // 0.8).
    const auto reach = [](float way, float least, float most) {
        return std::abs(way) < 1e-4f ? 2.0f : std::max((way < 0 ? least : most) / way, 0.0f);
    };
    constexpr int Steps = 24;
    // An amount of 0.3 makes ceil(7.2) = 8 quads, and rim holds the last one back at 0.3 instead
    // of 8 / 24.
    const int steps = std::max(static_cast<int>(std::ceil(_fillAmount * Steps)), 1);
    const auto rim = [&](int step) {
        const float share = std::min(static_cast<float>(step) / Steps, _fillAmount);
        const float turn = share * 6.2831853f * (_fillFromEnd ? -1.0f : 1.0f);
        const Vec2 way{std::sin(turn), std::cos(turn)};
        return vertex(way * std::min(reach(way.x, low.x, high.x), reach(way.y, low.y, high.y)));
    };
    const Vertex middle = vertex({});
    Vertex* corner = list.AddQuads(*_sprite->texture, steps).data();
    for (int i = 0; i < steps; ++i, corner += 4) {
        corner[0] = middle;
        corner[1] = rim(i);
        // Two equal corners turn the quad into a triangle.
        corner[2] = corner[3] = rim(i + 1);
    }
}

}  // namespace vantrel
