#include "engine/runtime/runtime.h"

#include <gtest/gtest.h>
#include <SDL.h>

#include "engine/storage/files.h"
#include "test_support/small_server.h"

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

TEST(RuntimeTest, AServerHearsOfAGiftOnceItIsOnTheDisk) {
    const std::filesystem::path folder = "runtime_test";
    std::filesystem::remove_all(folder);
    Runtime runtime({.data = folder, .isVisible = false, .isStepped = true});
    std::string onDisk;
    SmallServer server([&](const std::string&) {
        onDisk = ReadFile(folder / "preferences.json").value_or("");
        return "200 OK\r\n\r\n";
    });
    const auto claim = [&](const std::string& gift, const std::function<void()>& goOn) {
        bool isAnswered = false;
        runtime.http.Send({.url = server.url}, [&](const HttpReply&) { isAnswered = true; }, {});
        runtime.preferences.SetText("gift", gift);
        runtime.preferences.Save();
        while (!isAnswered) goOn();
        EXPECT_EQ(onDisk, R"({"gift":")" + gift + R"("})");
    };
    claim("coins", [&] { runtime.Step(0.02, 0.02); });
    claim("clovers", [&] { runtime.AwaitAnswers(); });
}

}  // namespace
}  // namespace vantrel
