/*
 * Draws a sprite cut to an outline as a fan of triangles around the outline's first corner, or as
 * a plain image when the outline has fewer than three corners.
 */
#include "engine/ui/polygon_image.h"

#include <algorithm>

#include "engine/scene/scene_object.h"

namespace vantrel {

void PolygonImage::Draw(DrawList& list, Color color) {
    const Sprite* sprite = GetSprite();
    const int corners = static_cast<int>(_outline.size());
    if (!sprite || corners < 3) return Image::Draw(list, color);
    const Box place = LocalBounds(), &seen = sprite->visible;
    if (!list.Sees(Object().World(), place)) return;
    const uint32_t tint = PackColor(color);
    const auto corner = [&](int i) {
        // With an odd number of corners the last one is used twice: five need two quads, (0, 1, 2,
        // 3) and (0, 3, 4, 4), and half of the second is empty.
        const Vec2 point = _outline[static_cast<size_t>(std::min(i, corners - 1))];
        return VertexAt(
            place, {std::clamp(point.x, seen.min.x, seen.max.x), std::clamp(point.y, seen.min.y, seen.max.y)},
            tint);
    };
    // A fan of triangles, of which each quad holds two.
    const int quads = (corners - 1) / 2;
    Vertex* vertex = list.AddQuads(*sprite->texture, quads).data();
    for (int i = 0; i < quads; ++i) {
        for (const int number : {0, 2 * i + 1, 2 * i + 2, 2 * i + 3}) *vertex++ = corner(number);
    }
}

}  // namespace vantrel
