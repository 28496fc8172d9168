#pragma once

#include <cstdint>
#include <span>

#include "engine/base/math.h"
#include "engine/render/sprite.h"

namespace vantrel {

class Material;

struct Vertex {
    Vec2 position;   ///< in the world
    Vec2 uv;         ///< 0 to 1 within the texture
    uint32_t color;  ///< premultiplied, from `PackColor`
};

/// Straight colour to the bytes of a vertex.
uint32_t PackColor(Color color);

/// What is drawn in this frame, from back to front. Neighbours with the same texture, material and clip go out in one
/// draw call.
class DrawList {
public:
    virtual ~DrawList() = default;

    /// Room for `count` quads of four corners each: lower left, lower right, upper right, upper left. The material
    /// may be none for a plain picture. The span is good until the next call.
    virtual std::span<Vertex> AddQuads(const Texture& texture, const Material* material, int count) = 0;

    /// Only what lies within the box is drawn until the matching `PopClip`. Boxes within boxes narrow down.
    virtual void PushClip(const Box& world) = 0;
    virtual void PopClip() = 0;

    /// The picture stretched over `place`, a box in the space `world`.
    void AddSprite(const Sprite& sprite, const Material* material, const Affine& world, const Box& place, Color color);
};

}  // namespace vantrel
