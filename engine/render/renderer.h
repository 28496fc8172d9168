#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/render/camera.h"
#include "engine/render/draw_list.h"
#include "engine/render/draw_order.h"
#include "engine/render/picture.h"

namespace vantrel {

class Scene;

/// Draws the scene. From the first `Draw` on it needs a window's context to be current.
class Renderer {
public:
    Renderer(const Camera& camera, DrawOrder& order);
    ~Renderer();
    Renderer(const Renderer&) = delete;

    /// Everything that is seen, as a list that `Draw` sends out: this part needs no graphics card.
    const DrawList& Collect(Scene& scene);
    void Draw(Scene& scene);
    /// The picture that the last `Draw` has drawn.
    Picture Read() const;

    int DrawCalls() const { return _drawCalls; }
    size_t TextureBytes() const;
    /// Frees memory: textures that the last picture did not need are fetched anew when they are drawn again.
    void ForgetUnused();
    /// Fetches a texture before anybody sees it, since a large one holds up the frame that needs it first.
    void Fetch(const Texture& texture);
    /// Forgets a texture that ends before the game does.
    void Forget(const Texture& texture);

private:
    struct Program {
        uint32_t name = 0;
        int view = 0;  ///< where its uniform lies
    };
    struct Uploaded {
        uint32_t name = 0;
        int version = 0;
    };
    /// The picture of a snapshot, and what was drawn into it.
    struct Still {
        std::unique_ptr<Texture> picture;
        DrawList content;
        bool isShown = false;
    };
    /// What lies under dark shades, as it was a moment ago, and the shades themselves.
    struct Dark {
        uint32_t picture = 0;
        Vec2i size;
        double time = 0;
        std::vector<Vertex> shades;
    };

    void Prepare();
    void AddEntry(const DrawOrder::Entry& entry);
    void AddStill(Still& still);
    void StartList();
    float FadeOf(int fade);
    int ClipOf(int clip);
    void RefreshStills();
    /// Begins a picture with one that is kept like a still, or with 0 in black.
    void Show(uint32_t ground);
    /// Shows what lies in the dark, or how that was a moment ago: nobody sees the difference.
    void ShowDark(const DrawList& list, double now);
    void Send(const DrawList& list) { Send(list, list.Batches()); }
    void Send(const DrawList& list, std::span<const DrawList::Batch> batches);
    /// Draws into a picture first, which then goes to the screen with its wave.
    void SendBent(const DrawList& list);
    /// Makes the texture current. Fetches its pixels first when they are new.
    void Bind(const Texture& texture);
    const Program& ProgramFor(const DrawList::Batch& batch);

    const Camera& _camera;
    DrawOrder& _order;
    DrawList _list;
    std::vector<float> _fades;
    std::vector<int> _clips;
    std::unordered_map<const Texture*, Uploaded> _textures;
    std::vector<Still> _stills;  ///< by the numbers that the order gives to snapshots
    /// Whether the window takes copies. It takes none where a driver forces antialiasing on it.
    bool _canCopy = true;
    uint32_t _ground = 0;  ///< the hindmost still, which needn't be drawn, only copied
    Dark _dark;

    /// The shaders, made when they are first needed: for colours, for plain pictures, and for all looks.
    std::array<Program, 3> _programs;
    uint32_t _waveProgram = 0;
    uint32_t _vertices = 0, _indices = 0, _layout = 0;
    size_t _indexedQuads = 0, _vertexRoom = 0;
    int _drawCalls = 0;
};

}  // namespace vantrel
