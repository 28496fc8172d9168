#pragma once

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
    uint32_t edge = 0;  ///< 0 for a picture; for a distance field how far out the outline lies, from
                        ///< `PackEdge`. The list itself keeps greyness above that
    bool operator==(const Vertex&) const = default;
};

/// Packs a straight colour into the bytes of a vertex. `isAdditive` adds it to what lies behind instead of
/// covering it.
uint32_t PackColor(Color color, bool isAdditive = false);

/// Packs how a glyph ends: the distance that still counts as inside (0.5 is the glyph's own outline, less is
/// fatter), and how soft its edge is.
uint32_t PackEdge(float distance, float softness = 0);

/// The textures of distance fields are as wide as this, and in them the distance goes from 0 to 1 over so
/// many pixels.
inline constexpr int FieldWidth = 1024, FieldRange = 24;

/// What is drawn in a frame, from back to front.
///
/// Without a graphics card, pixels are dear and draw calls are cheap. So a draw call has one texture and no
/// more, and quads in a row that have texture, clip and look in common share one.
class DrawList {
public:
    struct Batch {
        const Texture* texture;  ///< none for mere colours
        int clip;                ///< in `Clips`, -1 for none
        bool isPlain;            ///< neither distance fields nor grey pictures
        uint32_t firstQuad, quads;
        bool operator==(const Batch&) const = default;
    };

    /// A ring that bends the picture, in world units. It pushes what lies on it outwards by `strength`.
    struct Wave {
        Vec2 center;
        float radius = 0, strength = 0;
    };

    void Clear(const Box& visible);

    /// Room for `count` quads of four corners each: lower left, lower right, upper right, upper left. Good
    /// until the next call.
    std::span<Vertex> AddQuads(const Texture& texture, int count) { return AddQuads(&texture, count); }

    /// Adds a picture, stretched over `place`, a box in the space `world`. Nothing happens when it lies off
    /// the screen.
    void AddSprite(const Sprite& sprite, const Affine& world, const Box& place, uint32_t color);
    /// The same with nothing but a colour, which takes a quarter of the time.
    void AddColor(const Affine& world, const Box& place, uint32_t color);

    /// A box that `UseClip` may name: from then on only what lies within it, and within the one around it, is
    /// seen. -1 ends it.
    int AddClip(const Box& world, int outer = -1);
    void UseClip(int clip);
    /// Says how the next quads are put on the screen, see `Material`.
    void UseLook(float grey, bool isAdditive);

    /// Bends the picture once everything is drawn.
    void Bend(const Wave& wave) { _wave = wave; }
    const Wave& ScreenWave() const { return _wave; }

    /// Whether something of a box in the space `world` can be seen. False off the screen and outside the
    /// clip.
    bool Sees(const Affine& world, const Box& box) const;
    bool operator==(const DrawList& other) const;

    const Box& Visible() const { return _visible; }
    std::span<const Vertex> Vertices() const { return {_vertices.data(), _used}; }
    const std::vector<Batch>& Batches() const { return _batches; }
    /// How many batches, from the hindmost on, lie in the dark: up to colours that cover the whole screen and
    /// let hardly any light through.
    size_t DarkBatches() const { return _darkBatches; }
    const std::vector<Box>& Clips() const { return _clips; }

private:
    std::span<Vertex> AddQuads(const Texture* texture, int count);
    void AddQuad(const Texture* texture, Vec2 corner, Vec2 right, Vec2 up, const Box& uv, uint32_t color);

    bool Sees(Vec2 corner, Vec2 right, Vec2 up) const {
        const Vec2 center = corner + (right + up) * 0.5f;
        const Vec2 reach{(std::abs(right.x) + std::abs(up.x)) * 0.5f,
                         (std::abs(right.y) + std::abs(up.y)) * 0.5f};
        return center.x + reach.x >= _seen.min.x && center.x - reach.x <= _seen.max.x &&
               center.y + reach.y >= _seen.min.y && center.y - reach.y <= _seen.max.y;
    }

    Box _visible, _seen;            ///< the second within the present clip
    std::vector<Vertex> _vertices;  ///< only grows, so that a frame like the last one allocates nothing
    size_t _used = 0;
    size_t _lookStart = 0;  ///< the first vertex that has the present look
    uint32_t _grey = 0;
    bool _isAdditive = false;
    std::vector<Batch> _batches;
    bool _isBatchOver = true;  ///< whatever is added next begins another one
    size_t _darkBatches = 0;
    size_t _shadeEnd = 0;  ///< the vertex after the last colour over the whole screen
    float _light = 1;      ///< what that one lets through, with those directly behind it
    std::vector<Box> _clips;
    int _clip = -1;
    Wave _wave;
};

}  // namespace vantrel
