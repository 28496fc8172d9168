/*
 * Draws a picture cut into three by three parts as textured quads. The four lines each way are the
 * borders of the parts, so neighbours share their edges exactly. Nothing goes into the draw list
 * when the box around the picture misses the visible area.
 */
#include "engine/ui/nine_slice.h"

#include "engine/render/draw_list.h"

namespace vantrel {

namespace {

bool IsOnScreen(const DrawList& list, const Affine& world, const NineSlice& slices) {
    const Vec2 right = world.xAxis * (slices.x[3] - slices.x[0]),
               up = world.yAxis * (slices.y[3] - slices.y[0]);
    const Vec2 center = world.Point({slices.x[0], slices.y[0]}) + (right + up) * 0.5f;
    // Half the box around the picture: turned by a quarter, 100 x 50 reaches 25 across and 50 up.
    const Vec2 reach = Vec2{std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)} * 0.5f;
    return list.Visible().Overlaps({center - reach, center + reach});
}

}  // namespace

void AddNineSlice(DrawList& list, const Texture& texture, const Affine& world, const NineSlice& slices,
                  uint32_t color) {
    if (!IsOnScreen(list, world, slices)) return;
    Vertex* corner = list.AddQuads(texture, slices.isHollow ? 8 : 9).data();
    const auto at = [&](size_t i, size_t j) {
        return Vertex{world.Point({slices.x[i], slices.y[j]}), {slices.u[i], slices.v[j]}, color, 0};
    };
    for (size_t row = 0; row < 3; ++row) {
        for (size_t column = 0; column < 3; ++column) {
            // Skipped before the pointer moves on, so that the eight quads asked for are filled
            // without a gap.
            if (slices.isHollow && row == 1 && column == 1) continue;
            corner[0] = at(column, row);
            corner[1] = at(column + 1, row);
            corner[2] = at(column + 1, row + 1);
            corner[3] = at(column, row + 1);
            corner += 4;
        }
    }
}

}  // namespace vantrel
