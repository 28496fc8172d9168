#include <benchmark/benchmark.h>
#include <GLES3/gl3.h>

#include <cstdlib>
#include <new>

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "engine/render/draw_groups.h"
#include "engine/render/renderer.h"
#include "engine/render/shockwave.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/texture.h"
#include "engine/render/window.h"
#include "engine/scene/scene.h"

static int64_t allocations = 0;

// Kept out of line, because the compiler would otherwise take the pair for a mistake.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* room = std::malloc(size)) return room;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* room) noexcept { std::free(room); }
[[gnu::noinline]] void operator delete(void* room, size_t) noexcept { std::free(room); }

namespace vantrel {
namespace {

struct Stage {
    Window window{{.isVisible = false}};
    Camera camera;
    DrawOrder order;
    Renderer renderer{camera, order};
    static std::string Pixels() { return std::string(256 * 256 * 4, '\x80'); }
    Texture page{256, 256, PixelFormat::Rgba, Pixels}, otherPage{256, 256, PixelFormat::Rgba, Pixels};
    Sprite face{"face", &page, {{0, 0}, {1, 1}}, {20, 20}, {{0, 0}, {1, 1}}, {}, {}};
    Sprite icon{"icon", &otherPage, {{0, 0}, {1, 1}}, {20, 20}, {{0, 0}, {1, 1}}, {}, {}};
    Clock clock;
    Random random;
    Scene scene{Engine{.clock = &clock, .decoration = &random}};

    SpriteRenderer& Add(SceneObject* parent) {
        SpriteRenderer& sprite = scene.Create("sprite", parent).Add<SpriteRenderer>();
        sprite.SetSprite(&face);
        return sprite;
    }
};

void MovingSprites(benchmark::State& state) {
    Stage stage;
    std::vector<SceneObject*> objects;
    for (int i = 0; i < 10000; ++i) objects.push_back(&stage.Add(nullptr).Object());
    float shift = 0;
    for (auto _ : state) {
        shift = shift > 1 ? 0 : shift + 0.01f;
        float x = -5;
        for (SceneObject* object : objects) object->SetLocalPosition({x += 0.001f, shift});
        benchmark::DoNotOptimize(stage.renderer.Collect(stage.scene).Vertices().data());
    }
    state.SetItemsProcessed(state.iterations() * 10000);
}
BENCHMARK(MovingSprites)->Name("10,000 moving sprites, our own time")->Unit(benchmark::kMillisecond);

/// 200 tiles of four sprites each, which lie by turns on two atlas pages.
void FillBoard(Stage& stage) {
    for (int i = 0; i < 200; ++i) {
        SceneObject& tile = stage.scene.Create("tile");
        tile.Add<SortingGroup>().SetSorting(SortingLayer::Default, i);
        tile.SetLocalPosition(
            {static_cast<float>(i % 14) * 0.71f - 5, static_cast<float>(i / 14) * 0.71f - 5});
        for (int part = 0; part < 4; ++part) {
            SpriteRenderer& sprite = stage.Add(&tile);
            sprite.SetSize({1.4f, 1.4f});
            if (part % 2 == 1) sprite.SetSprite(&stage.icon);
        }
    }
}

void BoardOwnTime(benchmark::State& state) {
    Stage stage;
    FillBoard(stage);
    stage.renderer.Collect(stage.scene);
    const int64_t before = allocations;
    for (auto _ : state) benchmark::DoNotOptimize(stage.renderer.Collect(stage.scene).Vertices().data());
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(BoardOwnTime)->Name("board of 200 tiles that stands, our own time")->Unit(benchmark::kMillisecond);

/// In the window's first size; without a graphics card most of this is the driver's drawing.
void BoardWithDriver(benchmark::State& state, bool hasWave) {
    Stage stage;
    stage.camera.SetPixels(stage.window.PixelSize());
    FillBoard(stage);
    if (hasWave) stage.scene.Create("wave").Add<ShockwaveEffect>();
    for (auto _ : state) {
        stage.renderer.Draw(stage.scene);
        glFinish();
    }
    state.counters["draw calls"] = stage.renderer.DrawCalls();
}
BENCHMARK_CAPTURE(BoardWithDriver, still, false)
    ->Name("board of 200 tiles, drawn")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();
BENCHMARK_CAPTURE(BoardWithDriver, bent, true)
    ->Name("board of 200 tiles, drawn with a wave")
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

void BoardResorted(benchmark::State& state) {
    Stage stage;
    FillBoard(stage);
    for (auto _ : state) {
        stage.scene.OrderChanged();
        benchmark::DoNotOptimize(stage.renderer.Collect(stage.scene).Vertices().data());
    }
}
BENCHMARK(BoardResorted)->Name("board of 200 tiles, sorted anew")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace vantrel
