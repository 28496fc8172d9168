/*
 * Draws a sprite as nine slices around a hole and decides which touches the cover takes. Drawing
 * and touching both use `HoleBounds`, so they agree while the hole moves.
 */
#include "engine/ui/hole_overlay.h"

#include <algorithm>

#include "engine/render/draw_list.h"
#include "engine/render/texture.h"
#include "engine/ui/nine_slice.h"

namespace vantrel {

Box HoleOverlay::LocalBounds() const { return Object().Rect() ? Object().Rect()->LocalBox() : Box{}; }

Box HoleOverlay::HoleBounds() const {
    if (!_hole || !_hole->Rect() || !_hole->IsActive()) return {};
    const Box own = _hole->Rect()->LocalBox();
    const Vec2 a = Object().ToLocal(_hole->ToWorld(own.min)), b = Object().ToLocal(_hole->ToWorld(own.max));
    // Sorted anew, because a mirrored scale can swap the corners.
    return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::max(a.x, b.x), std::max(a.y, b.y)}};
}

bool HoleOverlay::LetsTouch(Vec2 world) const {
    const Box hole = HoleBounds();
    // True means that the overlay takes the touch. Without an active hole the box is empty and the
    // whole cover takes touches.
    return hole.min == hole.max || !hole.Contains(Object().ToLocal(world));
}

void HoleOverlay::Draw(DrawList& list, Color color) {
    if (!_sprite) return;
    const Box place = LocalBounds(), hole = HoleBounds();
    const auto lines = [](float low, float holeLow, float holeHigh, float high) {
        // Keeps the lines in ascending order when the hole sticks out: an edge at 400 and a hole
        // up to 450 give 450 twice, an outer strip of no width.
        return SliceLines{std::min(low, holeLow), holeLow, holeHigh, std::max(high, holeHigh)};
    };
    // Inside the outermost pixels, so that nothing of the texture's neighbours is smeared over the screen.
    const Vec2 pixel{1.0f / static_cast<float>(_sprite->texture->width),
                     1.0f / static_cast<float>(_sprite->texture->height)};
    const Vec2 low = _sprite->uv.min + pixel, high = _sprite->uv.max - pixel;
    // Equal texture coordinates in pairs stretch the border pixels over the outer strips.
    AddNineSlice(list, *_sprite->texture, Object().World(),
                 {lines(place.min.x, hole.min.x, hole.max.x, place.max.x),
                  lines(place.min.y, hole.min.y, hole.max.y, place.max.y),
                  {low.x, low.x, high.x, high.x},
                  {high.y, high.y, low.y, low.y}},
                 PackColor(color));
}

}  // namespace vantrel
