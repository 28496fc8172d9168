#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/math.h"
#include "engine/render/sprite.h"

namespace vantrel {

struct Vertex {
    Vec2 position;      ///< in the world
    Vec2 uv;            ///< 0 to 1, from the texture's upper left corner
    uint32_t color;     ///< premultiplied, from `PackColor`
    uint32_t edge = 0;  ///< 0 for a picture; for a distance field how far out the outline lies, from `PackEdge`. The list
                        ///< itself keeps in the upper half which of the batch's textures it means
};

/// Straight colour to the bytes of a vertex. `isLight` adds it to what lies behind instead of covering it.
uint32_t PackColor(Color color, bool isLight = false);

/// The distance that still counts as inside (0.5 is the glyph's own outline, less is fatter), and how soft its edge is.
uint32_t PackEdge(float distance, float softness = 0);

/// What is drawn in a frame, from back to front. Neighbours go out in one draw call as long as they lie within the same
/// clip and need no more than a few textures between them.
class DrawList {
public:
    static constexpr size_t MostTextures = 8;

    struct Batch {
        std::array<const Texture*, MostTextures> textures{};
        size_t textureCount = 0;
        bool hasDistances = false;
        int clip = -1;  ///< in `Clips`, -1 for none
        uint32_t firstQuad = 0, quads = 0;
    };

    void Clear(const Box& visible);

    /// Room for `count` quads of four corners each: lower left, lower right, upper right, upper left. Good until the
    /// next call.
    std::span<Vertex> AddQuads(const Texture& texture, int count);

    /// The picture stretched over `place`, a box in the space `world`. Nothing when it lies off the screen.
    void AddSprite(const Sprite& sprite, const Affine& world, const Box& place, uint32_t color);

    /// From now on only what lies within this box is seen; -1 ends it.
    int AddClip(const Box& world);
    void UseClip(int clip) { _clip = clip; }

    /// What comes next goes out in another draw call.
    void EndBatch() { _isBatchOpen = false; }
    /// Call it once, when everything has been added.
    void Finish() { MarkTexture(); }

    const Box& Visible() const { return _visible; }
    std::span<const Vertex> Vertices() const { return {_vertices.data(), _used}; }
    const std::vector<Batch>& Batches() const { return _batches; }
    const std::vector<Box>& Clips() const { return _clips; }

private:
    void MarkTexture();

    Box _visible;
    std::vector<Vertex> _vertices;  ///< only grows, so that a frame like the last one allocates nothing
    size_t _used = 0;
    size_t _marked = 0;  ///< up to here the vertices know their texture; the others are still being written
    uint32_t _texture = 0;
    bool _isBatchOpen = false;
    std::vector<Batch> _batches;
    std::vector<Box> _clips;
    int _clip = -1;
};

}  // namespace vantrel
