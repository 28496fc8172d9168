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

uint32_t PackColor(Color color, bool isLight) {
    if (color == Color{} && !isLight) return 0xffffffff;
    const float alpha = std::clamp(color.a, 0.0f, 1.0f);
    return Byte(color.r * alpha) | Byte(color.g * alpha) << 8 | Byte(color.b * alpha) << 16 |
           (isLight ? 0 : Byte(alpha) << 24);
}

uint32_t PackEdge(float distance, float softness) {
    return std::max(Byte(distance), 1u) | Byte(softness) << 8;
}

void DrawList::Clear(const Box& visible) {
    _visible = _seen = visible;
    _used = _lookStart = 0;
    _runs.clear();
    _batches.clear();
    _clips.clear();
    _clip = -1;
    _grey = 0;
    _isLight = false;
    _wave = {};
}

void DrawList::UseLook(float grey, bool isLight) {
    for (size_t i = _lookStart; i < _used && (_grey != 0 || _isLight); ++i) {
        _vertices[i].edge |= _grey << 16;
        if (_isLight) _vertices[i].color &= 0xffffff;
    }
    _lookStart = _used;
    _grey = Byte(grey);
    _isLight = isLight;
}

void DrawList::UseClip(int clip) {
    if (clip == _clip) return;
    _clip = clip;
    _seen = clip < 0 ? _visible : Common(_visible, _clips[static_cast<size_t>(clip)]);
}

std::span<Vertex> DrawList::AddQuads(const Texture& texture, int count) {
    const size_t first = _used;
    _used += static_cast<size_t>(count) * 4;
    if (_used > _vertices.size()) _vertices.resize(std::max(_used, _vertices.size() * 2));

    const bool isPlain = texture.format != PixelFormat::Distance && _grey == 0;
    const Run* last = _runs.empty() ? nullptr : &_runs.back();
    if (!last || last->texture != &texture || last->clip != _clip || last->isPlain != isPlain) {
        _runs.push_back({&texture, _clip, isPlain, static_cast<uint32_t>(first / 4), 0});
    }
    _runs.back().quads += static_cast<uint32_t>(count);
    return {_vertices.data() + first, static_cast<size_t>(count) * 4};
}

bool DrawList::IsAlone(const Run& run) const {
    constexpr uint32_t LongRun = 64;
    constexpr float LargePart = 0.01f;  // of the screen, a little more than a tile
    if (run.quads >= LongRun) return true;
    const auto areaOf = [](const Box& box) { return box.Size().x * box.Size().y; };
    float area = 0;
    for (const Vertex *corner = &_vertices[size_t{run.firstQuad} * 4], *end = corner + run.quads * 4;
         corner != end; corner += 4) {
        const auto [left, right] = std::minmax(
            {corner[0].position.x, corner[1].position.x, corner[2].position.x, corner[3].position.x});
        const auto [bottom, top] = std::minmax(
            {corner[0].position.y, corner[1].position.y, corner[2].position.y, corner[3].position.y});
        area += areaOf(Common(_visible, {{left, bottom}, {right, top}}));
    }
    return area > LargePart * areaOf(_visible);
}

void DrawList::Finish() {
    UseLook(0, false);
    bool isShared = false;  // whether the last batch takes in others
    for (const Run& run : _runs) {
        const bool isAlone = IsAlone(run);
        size_t place = 0;
        if (isShared && !isAlone && _batches.back().clip == run.clip) {
            const Batch& last = _batches.back();
            while (place < last.textureCount && last.textures[place] != run.texture) ++place;
        } else {
            place = MostTextures;
        }
        if (place == MostTextures) {
            Batch& batch = _batches.emplace_back();
            batch.clip = run.clip;
            batch.firstQuad = run.firstQuad;
            isShared = !isAlone;
            place = 0;
        }
        Batch& batch = _batches.back();
        if (place == batch.textureCount) batch.textures[batch.textureCount++] = run.texture;
        batch.isPlain &= run.isPlain;
        batch.quads += run.quads;
        if (place == 0) continue;
        Vertex* vertex = &_vertices[size_t{run.firstQuad} * 4];
        for (uint32_t i = 0; i < run.quads * 4; ++i) vertex[i].edge |= static_cast<uint32_t>(place) << 24;
    }
}

bool DrawList::Sees(const Affine& world, const Box& box) const {
    const Vec2 size = box.Size();
    return Sees(world.Point(box.min), world.xAxis * size.x, world.yAxis * size.y);
}

void DrawList::AddSprite(const Sprite& sprite, const Affine& world, const Box& place, uint32_t color) {
    // The texture holds only the part of the picture that has colour.
    const Vec2 whole = place.Size(), low = place.min + sprite.visible.min * whole,
               size = sprite.visible.Size() * whole;
    const Vec2 corner = world.Point(low), right = world.xAxis * size.x, up = world.yAxis * size.y;
    if (!Sees(corner, right, up)) return;

    const Box& uv = sprite.uv;
    Vertex* vertices = AddQuads(*sprite.texture, 1).data();
    vertices[0] = {corner, {uv.min.x, uv.max.y}, color, 0};
    vertices[1] = {corner + right, {uv.max.x, uv.max.y}, color, 0};
    vertices[2] = {corner + right + up, {uv.max.x, uv.min.y}, color, 0};
    vertices[3] = {corner + up, {uv.min.x, uv.min.y}, color, 0};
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
