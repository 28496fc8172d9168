#include "engine/runtime/runtime.h"

#include <gtest/gtest.h>
#include <SDL.h>

#include "engine/render/drawable.h"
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

/// Writes down its presses, as "<" when it lies on the left and ">" on the right, and its clicks as "!".
class Pad : public Drawable, public IPressHandler {
public:
    Pad() { _takesTouches = true; }
    Box LocalBounds() const override { return {{-1, -1}, {1, 1}}; }
    void Draw(DrawList&, Color) override {}
    void OnPointerDown(const PointerEvent& event) override { *heard += event.world.x < 0 ? "<" : ">"; }
    void OnPointerClick(const PointerEvent&) override { *heard += "!"; }

    std::string* heard = nullptr;

private:
    BOOST_DESCRIBE_CLASS(Pad, (Drawable), (), (), ())
};

TEST(RuntimeTest, OfFingersAndMouseTheLastToComeDownCounts) {
    Runtime runtime({.windowSize = {64, 64}, .isVisible = false});
    runtime.TakePicture();
    std::string heard;
    for (const float side : {-2.0f, 2.0f}) {
        SceneObject& pad = runtime.scene.Create("pad");
        pad.SetLocalPosition({side, 0});
        pad.Add<Pad>().heard = &heard;
    }
    const Vec2 left{27, 32}, right{37, 32};
    const auto finger = [](SDL_EventType type, int id, Vec2 pixel, SDL_TouchID touch = 1) {
        SDL_Event event{};
        event.type = type;
        event.tfinger.touchId = touch;
        event.tfinger.fingerId = id;
        event.tfinger.x = pixel.x / 64;
        event.tfinger.y = pixel.y / 64;
        SDL_PushEvent(&event);
    };
    const auto mouse = [](SDL_EventType type, Vec2 pixel) {
        SDL_Event event{};
        event.type = type;
        const int x = static_cast<int>(pixel.x), y = static_cast<int>(pixel.y);
        if (type == SDL_MOUSEMOTION) {
            event.motion.x = x;
            event.motion.y = y;
        } else {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x;
            event.button.y = y;
        }
        SDL_PushEvent(&event);
    };
    const struct {
        const char* heard;
        std::function<void()> happens;
    } cases[] = {{"<!>!",
                  [&] {  // two thumbs
                      finger(SDL_FINGERDOWN, 1, left);
                      finger(SDL_FINGERDOWN, 2, right);
                      finger(SDL_FINGERMOTION, 1, {32, 60});
                      finger(SDL_FINGERUP, 1, {32, 60});
                      finger(SDL_FINGERUP, 2, right);
                  }},
                 {"<!>!",
                  [&] {  // the display moves the mouse along with a finger
                      mouse(SDL_MOUSEBUTTONDOWN, left);
                      finger(SDL_FINGERDOWN, 0, right);
                      mouse(SDL_MOUSEMOTION, left);
                      mouse(SDL_MOUSEBUTTONUP, left);
                      finger(SDL_FINGERUP, 0, right);
                  }},
                 {"<!>!",
                  [&] {
                      finger(SDL_FINGERDOWN, 3, left);
                      mouse(SDL_MOUSEBUTTONDOWN, right);
                      finger(SDL_FINGERUP, 3, left);
                      mouse(SDL_MOUSEBUTTONUP, right);
                  }},
                 {"<>!",
                  [&] {  // the end of the first one is lost
                      finger(SDL_FINGERDOWN, 4, left);
                      SDL_Event event{};
                      event.type = SDL_WINDOWEVENT;
                      event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
                      SDL_PushEvent(&event);
                      finger(SDL_FINGERMOTION, 4, right);
                      mouse(SDL_MOUSEBUTTONDOWN, right);
                      mouse(SDL_MOUSEBUTTONUP, right);
                  }},
                 {"", [&] { finger(SDL_FINGERDOWN, 0, left, SDL_MOUSE_TOUCHID); }}};
    size_t next = 0;
    runtime.Run([&] {
        EXPECT_EQ(std::exchange(heard, {}), next > 0 ? cases[next - 1].heard : "") << next;
        if (next == std::size(cases)) return runtime.Quit();
        cases[next++].happens();
    });
}

TEST(RuntimeTest, ShortcutsStayWhereTheyAreInOtherAlphabets) {
    Runtime runtime({.windowSize = {64, 64}, .isVisible = false});
    runtime.TakePicture();
    const struct {
        SDL_Scancode place;
        SDL_Keycode code;
        uint16_t mod;
        const char *writes, *entered;
        bool isWriting = false;
    } cases[] = {{SDL_SCANCODE_V, 'v', KMOD_LCTRL, "", "\x16"},
                 {SDL_SCANCODE_V, 0x43c, KMOD_LCTRL, "\u043c", "\x16", true},
                 {SDL_SCANCODE_V, 0x43c, 0, "\u043c", "\u043c", true},
                 {SDL_SCANCODE_W, 'z', KMOD_RCTRL, "", "\x1a"},
                 {SDL_SCANCODE_LEFTBRACKET, 0x445, 0, "\u0445", "[\u0445"},
                 {SDL_SCANCODE_LEFTBRACKET, 0x445, 0, "\u0445", "\u0445", true},
                 {SDL_SCANCODE_RIGHTBRACKET, ']', 0, "]", "]"},
                 {SDL_SCANCODE_RIGHTBRACKET, ']', KMOD_LCTRL, "", "]"},
                 {SDL_SCANCODE_E, 'e', KMOD_LCTRL, "", ""},
                 {SDL_SCANCODE_END, SDLK_END, 0, "", "\x05"}};
    SceneObject& field = runtime.scene.Create("field");
    size_t next = 0;
    runtime.Run([&] {
        const char* expected = next > 0 ? cases[next - 1].entered : "";
        EXPECT_EQ(runtime.input.EnteredText(), expected) << next;
        if (next == std::size(cases)) return runtime.Quit();
        const auto& [place, code, mod, writes, entered, isWriting] = cases[next++];
        runtime.input.Select(isWriting ? &field : nullptr);
        SDL_Event event{};
        event.type = SDL_KEYDOWN;
        event.key.keysym = {.scancode = place, .sym = code, .mod = mod, .unused = 0};
        SDL_PushEvent(&event);
        event = {};
        event.type = SDL_TEXTINPUT;
        std::string(writes).copy(event.text.text, sizeof event.text.text - 1);
        if (*writes) SDL_PushEvent(&event);
    });
}

class Film : public Component {
public:
    void OnUpdate() override { Engine().clock->KeepPace(); }

private:
    BOOST_DESCRIBE_CLASS(Film, (Component), (), (), ())
};

TEST(RuntimeTest, RestsAsLongAsItWorksWhileNobodyTouchesIt) {
    Runtime runtime({.windowSize = {64, 64}, .isVisible = false, .isStepped = true});
    constexpr double frame = 1.0 / 30;
    runtime.Step(0, 4);
    EXPECT_EQ(runtime.RestAfter(0.01, 0.05), 0) << "somebody may be thinking";
    runtime.Step(0, 2);
    EXPECT_DOUBLE_EQ(runtime.RestAfter(0.01, 0.05), 0.05);
    EXPECT_DOUBLE_EQ(runtime.RestAfter(0.01, 0.001), frame - 0.01);
    EXPECT_DOUBLE_EQ(runtime.RestAfter(0.5, 0.5), 0.1) << "a touch is never answered late";

    runtime.scene.Create("film").Add<Film>();
    runtime.Step(0, 0);
    EXPECT_DOUBLE_EQ(runtime.RestAfter(0.01, 0.05), frame - 0.01);
    EXPECT_LE(runtime.RestAfter(0.05, 0.05), 0);
    runtime.Wake();
    EXPECT_EQ(runtime.RestAfter(0.01, 0.05), 0);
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
