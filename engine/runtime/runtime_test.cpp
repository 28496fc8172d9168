#include "engine/runtime/runtime.h"

#include <gtest/gtest.h>
#include <SDL.h>

namespace vantrel {
namespace {

TEST(RuntimeTest, TheGameStandsStillWhileNobodySeesIt) {
    Runtime runtime({.windowSize = {64, 64}, .isVisible = false});
    runtime.TakePicture();  // opens a window
    const auto tell = [](SDL_WindowEventID what) {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = static_cast<Uint8>(what);
        SDL_PushEvent(&event);
    };
    int frame = 0;
    double time = 0, realTime = 0;
    runtime.Run([&] {
        switch (++frame) {
            case 2:
                runtime.input.PointerDown(runtime.scene, {});
                return tell(SDL_WINDOWEVENT_MINIMIZED);
            case 4:
                EXPECT_FALSE(runtime.input.IsPointerDown()) << "its end would never come";
                time = runtime.clock.Time();
                realTime = runtime.clock.RealTime();
                return;
            case 6:
                EXPECT_EQ(runtime.clock.Time(), time);
                EXPECT_GT(runtime.clock.RealTime(), realTime);
                return tell(SDL_WINDOWEVENT_RESTORED);
            case 9:
                EXPECT_GT(runtime.clock.Time(), time);
                return runtime.Quit();
            default:
                return;
        }
    });
}

}  // namespace
}  // namespace vantrel
