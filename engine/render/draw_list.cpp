#include "engine/render/draw_list.h"

#include <algorithm>

#include "engine/render/texture.h"

namespace vantrel {

static uint32_t Byte(float part) { return static_cast<uint32_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); }

/// What both share, without any size when they do not meet.
static Box Common(const Box& a, const Box& b) {
    const Vec2 min{std::max(a.min.x, b.min.x), std::max(a.min.y, b.min.y)};
    return {min, {std::max(std::min(a.max.x, b.max.x), min.x), std::max(std::min(a.max.y, b.max.y), min.y)}};
}

uint32_t PackColor(Color color, bool isAdditive) {
    if (color == Color{} && !isAdditive) return 0xffffffff;
    const float alpha = std::clamp(color.a, 0.0f, 1.0f);
    return Byte(color.r * alpha) | Byte(color.g * alpha) << 8 | Byte(color.b * alpha) << 16 |
           (isAdditive ? 0 : Byte(alpha) << 24);
}

uint32_t PackEdge(float distance, float softness) {
    return std::max(Byte(distance), 1u) | Byte(softness) << 8;
}

void DrawList::Clear(const Box& visible) {
    _visible = _seen = visible;
    _used = _lookStart = 0;
    _batches.clear();
    _isBatchOver = true;
    _darkBatches = _shadeEnd = 0;
    _light = 1;
    _clips.clear();
    _clip = -1;
    _grey = 0;
    _isAdditive = false;
    _wave = {};
}

void DrawList::UseLook(float grey, bool isAdditive) {
    for (size_t i = _lookStart; i < _used && (_grey != 0 || _isAdditive); ++i) {
        _vertices[i].edge |= _grey << 16;
        if (_isAdditive) _vertices[i].color &= 0xffffff;
    }
    _lookStart = _used;
    _grey = Byte(grey);
    _isAdditive = isAdditive;
}

void DrawList::UseClip(int clip) {
    if (clip == _clip) return;
    _clip = clip;
    _seen = clip < 0 ? _visible : Common(_visible, _clips[static_cast<size_t>(clip)]);
}

std::span<Vertex> DrawList::AddQuads(const Texture* texture, int count) {
    const size_t first = _used;
    _used += static_cast<size_t>(count) * 4;
    if (_used > _vertices.size()) _vertices.resize(std::max(_used, _vertices.size() * 2));

    const bool isPlain = _grey == 0 && !(texture && texture->format == PixelFormat::Distance);
    const auto isLike = [&](const Batch& last) {
        return last.texture == texture && last.clip == _clip && last.isPlain == isPlain;
    };
    if (_isBatchOver || !isLike(_batches.back())) {
        _batches.push_back({texture, _clip, isPlain, static_cast<uint32_t>(first / 4), 0});
        _isBatchOver = false;
    }
    _batches.back().quads += static_cast<uint32_t>(count);
    return {_vertices.data() + first, static_cast<size_t>(count) * 4};
}

bool DrawList::Sees(const Affine& world, const Box& box) const {
    const Vec2 size = box.Size();
    return Sees(world.Point(box.min), world.xAxis * size.x, world.yAxis * size.y);
}

inline void DrawList::AddQuad(const Texture* texture, Vec2 corner, Vec2 right, Vec2 up, const Box& uv,
                              uint32_t color) {
    if (!Sees(corner, right, up)) return;
    Vertex* vertices = AddQuads(texture, 1).data();
    vertices[0] = {corner, {uv.min.x, uv.max.y}, color, 0};
    vertices[1] = {corner + right, {uv.max.x, uv.max.y}, color, 0};
    vertices[2] = {corner + right + up, {uv.max.x, uv.min.y}, color, 0};
    vertices[3] = {corner + up, {uv.min.x, uv.min.y}, color, 0};
}

void DrawList::AddSprite(const Sprite& sprite, const Affine& world, const Box& place, uint32_t color) {
    // The texture holds only the part of the picture that has colour.
    const Vec2 whole = place.Size(), low = place.min + sprite.visible.min * whole,
               size = sprite.visible.Size() * whole;
    const Vec2 corner = world.Point(low), right = world.xAxis * size.x, up = world.yAxis * size.y;
    AddQuad(sprite.texture, corner, right, up, sprite.uv, color);
}

void DrawList::AddColor(const Affine& world, const Box& place, uint32_t color) {
    constexpr float hardlyAny = 0.05f;
    const size_t before = _used;
    const Vec2 size = place.Size();
    AddQuad(nullptr, world.Point(place.min), world.xAxis * size.x, world.yAxis * size.y, {}, color);

    const Box covered{world.Point(place.min), world.Point(place.max)};
    const bool coversAll =
        _clip < 0 && world.xAxis.y == 0 && covered.Contains(_visible.min) && covered.Contains(_visible.max);
    if (!coversAll) return;
    const float through = 1 - static_cast<float>(color >> 24) / 255;
    _light = before == _shadeEnd ? _light * through : through;
    _shadeEnd = _used;
    if (_light >= hardlyAny) return;
    _darkBatches = _batches.size();
    _isBatchOver = true;
    _shadeEnd = 0;  // a colour right in front of it counts by itself
}

int DrawList::AddClip(const Box& world, int outer) {
    _clips.push_back(outer < 0 ? world : Common(world, _clips[static_cast<size_t>(outer)]));
    return static_cast<int>(_clips.size()) - 1;
}

bool DrawList::operator==(const DrawList& other) const {
    return _visible == other._visible && _batches == other._batches && _clips == other._clips &&
           std::ranges::equal(Vertices(), other.Vertices());
}

}  // namespace vantrel
