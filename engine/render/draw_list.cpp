#include "engine/render/draw_list.h"

#include <algorithm>

#include "engine/render/texture.h"

namespace vantrel {

uint32_t PackColor(Color color, bool isLight) {
    const float alpha = std::clamp(color.a, 0.0f, 1.0f);
    const auto byte = [](float part) { return static_cast<uint32_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(color.r * alpha) | byte(color.g * alpha) << 8 | byte(color.b * alpha) << 16 |
           (isLight ? 0 : byte(alpha) << 24);
}

uint32_t PackEdge(float distance, float softness) {
    const auto byte = [](float part) { return static_cast<uint32_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); };
    return std::max(byte(distance), 1u) | byte(softness) << 8;
}

void DrawList::Clear(const Box& visible) {
    _visible = visible;
    _used = 0;
    _batches.clear();
    _clips.clear();
    _clip = -1;
}

std::span<Vertex> DrawList::AddQuads(const Texture& texture, int count) {
    const size_t first = _used;
    _used += static_cast<size_t>(count) * 4;
    if (_used > _vertices.size()) _vertices.resize(std::max(_used, _vertices.size() * 2));

    Batch* last = _batches.empty() ? nullptr : &_batches.back();
    const auto slot = texture.format == PixelFormat::Distance ? &Batch::distances : &Batch::picture;
    if (!last || last->clip != _clip || (last->*slot && last->*slot != &texture)) {
        last = &_batches.emplace_back();
        last->clip = _clip;
        last->firstQuad = static_cast<uint32_t>(first / 4);
    }
    last->*slot = &texture;
    last->quads += static_cast<uint32_t>(count);
    return {_vertices.data() + first, static_cast<size_t>(count) * 4};
}

void DrawList::AddSprite(const Sprite& sprite, const Affine& world, const Box& place, uint32_t color) {
    // The texture holds only the part of the picture that has colour.
    const Vec2 scale{place.Size().x / sprite.size.x, place.Size().y / sprite.size.y};
    const Vec2 low = place.min + sprite.visible.min * scale, size = sprite.visible.Size() * scale;
    const Vec2 corner = world.Point(low), right = world.xAxis * size.x, up = world.yAxis * size.y;
    const Vec2 corners[4] = {corner, corner + right, corner + right + up, corner + up};
    const auto [left, most] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    if (most < _visible.min.x || left > _visible.max.x || top < _visible.min.y || bottom > _visible.max.y) return;

    const Box& uv = sprite.uv;
    Vertex* vertices = AddQuads(*sprite.texture, 1).data();
    vertices[0] = {corners[0], {uv.min.x, uv.max.y}, color, 0};
    vertices[1] = {corners[1], {uv.max.x, uv.max.y}, color, 0};
    vertices[2] = {corners[2], {uv.max.x, uv.min.y}, color, 0};
    vertices[3] = {corners[3], {uv.min.x, uv.min.y}, color, 0};
}

int DrawList::AddClip(const Box& world) {
    _clips.push_back(world);
    return static_cast<int>(_clips.size()) - 1;
}

}  // namespace vantrel
