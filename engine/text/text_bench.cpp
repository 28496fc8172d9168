/*
 * Times the drawing of one label, first with a text that stays and then with one that changes
 * before each draw. Page bakes the font and sets up a scene outside the timed loops. The first
 * case can reuse its shaped and arranged text after the first draw, while the second pays for both
 * steps each time.
 */
#include <benchmark/benchmark.h>

#include "engine/base/clock.h"
#include "engine/records/message_pack.h"
#include "engine/render/draw_list.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/text/font_baker.h"
#include "engine/text/label.h"
#include "engine/text/text_renderer.h"
#include "test_support/text_assets.h"

namespace vantrel {
namespace {

constexpr char Text[] = "Match <color=#CF4436>three</color> tiles of a kind before the rack is full";

struct Page {
    Page() {
        const std::string font = *ReadFile("/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf");
        const auto baked =
            BakeFont(font, "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ 0123456789", nullptr);
        // The last part of these keys matches the label's default font name.
        assets.data["fonts/Quicksand"] = ToMessagePack(baked->file);
        assets.data["fontFields/Quicksand"] = baked->distances;
        assets.data["fontOutlines/Quicksand"] = font;
        SceneObject& object = scene.Create("label");
        object.AddRect().SetSizeDelta({400, 300});
        label = &object.Add<Label>();
        label->SetText(Text);
    }
    void Draw() {
        // Emptied for each draw, so that the quads do not pile up over the iterations.
        list.Clear({{-1000, -1000}, {1000, 1000}});
        label->Draw(list, {});
        benchmark::DoNotOptimize(list.Vertices().data());
    }

    // The order matters: the renderer is built on the assets, and the scene points to the clock
    // and the renderer, so they must be made earlier and destroyed later.
    TextAssets assets;
    TextRenderer text{assets};
    Clock clock;
    Scene scene{Engine{.clock = &clock, .text = &text}};
    DrawList list;
    Label* label;
};

void StandingLabel(benchmark::State& state) {
    Page page;
    for (auto _ : state) page.Draw();
}
BENCHMARK(StandingLabel)->Name("label that stands")->Unit(benchmark::kMicrosecond);

void ChangingLabel(benchmark::State& state) {
    Page page;
    bool isOther = false;
    for (auto _ : state) {
        // Two texts take turns because SetText returns early when the text is the same.
        isOther = !isOther;
        page.label->SetText(isOther ? std::string(Text) + " 1" : Text);
        page.Draw();
    }
}
BENCHMARK(ChangingLabel)->Name("label with a new text in each frame")->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace vantrel
