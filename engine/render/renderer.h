#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <unordered_map>

#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/draw_order.h"
#include "engine/render/picture.h"

namespace vantrel {

class Scene;
class Texture;

/// Draws the scene. It needs a window's context to be current.
class Renderer {
public:
    Renderer(const Camera& camera, DrawOrder& order);
    ~Renderer();
    Renderer(const Renderer&) = delete;

    /// Everything that is seen, as a list that `Draw` sends out: this part needs no graphics card.
    const DrawList& Collect(Scene& scene);
    void Draw(Scene& scene);
    /// What the last `Draw` has drawn.
    Picture Read() const;

    /// A named effect over the whole screen. One that nobody has built is remembered, and shows nothing.
    void SetScreenEffect(const std::string& name, bool isActive) { _screenEffects[name] = isActive; }
    bool IsScreenEffectActive(const std::string& name) const;

    int DrawCalls() const { return _drawCalls; }
    size_t TextureBytes() const { return _textureBytes; }

private:
    struct Program {
        uint32_t name = 0;
        int view = 0;  ///< where its uniform lies
    };
    struct Uploaded {
        uint32_t name = 0;
        int version = 0;
    };
    /// The picture of a snapshot, and for which state it was made.
    struct Frozen {
        std::unique_ptr<Texture> texture;
        uint32_t name = 0;
        int version = 0;
        Vec2 pixels;
        float fade = 1;
    };

    void CollectEntries(const std::vector<DrawOrder::Entry>& entries, int snapshot);
    float FadeOf(int fade);
    int ClipOf(int clip);
    void RefreshSnapshots(Scene& scene);
    void Send(const DrawList& list, Vec2i pixels, const Box& visible);
    uint32_t NameOf(const Texture& texture);
    const Program& ProgramFor(const DrawList::Batch& batch);

    const Camera& _camera;
    DrawOrder& _order;
    DrawList _list;
    std::vector<float> _fades;
    std::vector<int> _clips;
    std::unordered_map<const Texture*, Uploaded> _textures;
    std::unordered_map<const class Snapshot*, Frozen> _frozen;
    std::unordered_map<std::string, bool> _screenEffects;

    /// Made when they are first needed: by the number of textures, without and with distance fields.
    std::array<std::array<Program, 2>, DrawList::MostTextures> _programs;
    uint32_t _vertices = 0, _indices = 0, _layout = 0;
    size_t _indexedQuads = 0, _vertexRoom = 0;
    int _drawCalls = 0;
    size_t _textureBytes = 0;
};

}  // namespace vantrel
