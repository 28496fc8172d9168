#include "engine/render/draw_list.h"

#include <algorithm>

#include "engine/render/texture.h"

namespace vantrel {

uint32_t PackColor(Color color, bool isLight) {
    if (color == Color{} && !isLight) return 0xffffffff;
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
    _used = _marked = 0;
    _batches.clear();
    _clips.clear();
    _clip = -1;
    _isBatchOpen = false;
}

void DrawList::MarkTexture() {
    if (_texture != 0) {
        for (size_t i = _marked; i < _used; ++i) _vertices[i].edge |= _texture << 24;
    }
    _marked = _used;
}

std::span<Vertex> DrawList::AddQuads(const Texture& texture, int count) {
    MarkTexture();
    const size_t first = _used;
    _used += static_cast<size_t>(count) * 4;
    if (_used > _vertices.size()) _vertices.resize(std::max(_used, _vertices.size() * 2));

    Batch* last = _isBatchOpen ? &_batches.back() : nullptr;
    size_t place = 0;
    if (last) {
        while (place < last->textureCount && last->textures[place] != &texture) ++place;
    }
    if (!last || last->clip != _clip || place == MostTextures) {
        last = &_batches.emplace_back();
        last->clip = _clip;
        last->firstQuad = static_cast<uint32_t>(first / 4);
        _isBatchOpen = true;
        place = 0;
    }
    if (place == last->textureCount) {
        last->textures[last->textureCount++] = &texture;
        last->hasDistances |= texture.format == PixelFormat::Distance;
    }
    last->quads += static_cast<uint32_t>(count);
    _texture = static_cast<uint32_t>(place);
    return {_vertices.data() + first, static_cast<size_t>(count) * 4};
}

void DrawList::AddSprite(const Sprite& sprite, const Affine& world, const Box& place, uint32_t color) {
    // The texture holds only the part of the picture that has colour.
    const Vec2 whole = place.Size(), low = place.min + sprite.visible.min * whole, size = sprite.visible.Size() * whole;
    const Vec2 corner = world.Point(low), right = world.xAxis * size.x, up = world.yAxis * size.y;
    const Vec2 center = corner + (right + up) * 0.5f;
    const Vec2 reach{(std::abs(right.x) + std::abs(up.x)) * 0.5f, (std::abs(right.y) + std::abs(up.y)) * 0.5f};
    if (center.x + reach.x < _visible.min.x || center.x - reach.x > _visible.max.x ||
        center.y + reach.y < _visible.min.y || center.y - reach.y > _visible.max.y) {
        return;
    }

    const Box& uv = sprite.uv;
    Vertex* vertices = AddQuads(*sprite.texture, 1).data();
    vertices[0] = {corner, {uv.min.x, uv.max.y}, color, 0};
    vertices[1] = {corner + right, {uv.max.x, uv.max.y}, color, 0};
    vertices[2] = {corner + right + up, {uv.max.x, uv.min.y}, color, 0};
    vertices[3] = {corner + up, {uv.min.x, uv.min.y}, color, 0};
}

int DrawList::AddClip(const Box& world) {
    _clips.push_back(world);
    return static_cast<int>(_clips.size()) - 1;
}

}  // namespace vantrel
