#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/tweens.h"
#include "engine/audio/mixer.h"
#include "engine/base/clock.h"
#include "engine/base/event.h"
#include "engine/base/random.h"
#include "engine/base/thread_injector.h"
#include "engine/bundles/assets.h"
#include "engine/device/device.h"
#include "engine/input/input.h"
#include "engine/net/http_client.h"
#include "engine/render/camera.h"
#include "engine/render/draw_order.h"
#include "engine/render/picture.h"
#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "engine/storage/protected_storage.h"
#include "engine/text/text_renderer.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"

union SDL_Event;
struct SDL_KeyboardEvent;
struct SDL_MouseButtonEvent;
struct SDL_TouchFingerEvent;

namespace vantrel {

class Renderer;
class Window;

struct RunOptions {
    std::filesystem::path data, content;
    std::vector<std::string> arguments;
    uint64_t seed = 0;
    Vec2i windowSize{550, 1200};
    bool mayWindowGrow = false;  ///< see `Window::Options`
    bool isVisible = true;
    /// Time moves only when `Step` is called: for tests and drive scripts.
    bool isStepped = false;
};

/// The whole engine, put together, and the one order in which everything happens in a frame.
class Runtime {
public:
    /// Throws, with a sentence for the player, when there is no way to draw in a visible window. An invisible
    /// one is only opened when the first picture is taken.
    explicit Runtime(const RunOptions& options);
    ~Runtime();
    Runtime(const Runtime&) = delete;

    /// Runs one frame. Pictures are drawn only for a visible window, and for `TakePicture`.
    void Step(double seconds, double realSeconds);
    /// Waits until every question to the outside has its answer, while the game's time stands still: for
    /// those who call `Step`, or equal runs would differ by the frames that it took. `countLate` tells for
    /// how many answers not to wait, since they come late by the game's time.
    void AwaitAnswers(size_t (*countLate)() = nullptr);
    /// Runs frames in real time, until the game quits. `beforeEach` is called before each of them.
    void Run(const std::function<void()>& beforeEach = {});
    /// Sets the most frames a second; 0 for as many as the screen shows.
    void SetTargetFrameRate(int rate) { _targetFrameRate = rate; }
    /// Asks for the full frame rate for a while, since something moves. Without it, a game that is not
    /// touched or not in front is drawn less often.
    void Wake() { _awakeSince = clock.RealTime(); }
    /// How many seconds the game can rest after a frame that has taken `spent` of them, and has kept the
    /// processor busy for `worked`. While nobody touches the game, it rests at least as long as it works.
    double RestAfter(double spent, double worked) const;
    void BringToFront();
    /// Says whether the game is hidden.
    void SetPaused(bool isPaused);
    void Quit() { _isQuitting = true; }
    bool IsQuitting() const { return _isQuitting; }

    Picture TakePicture();
    size_t TextureBytes() const;

    Event<bool> OnFocusChanged;  ///< with "has the focus"
    Event<bool> OnPauseChanged;  ///< with "is hidden": a mere loss of focus does not count
    Event<> OnQuit;

    // In the order in which they need each other.
    Clock clock;
    Random random, decoration;
    ThreadInjector mainThread;
    Device device;
    Preferences preferences;
    ProtectedStorage credentials;
    Assets assets;
    ComponentRegistry components;
    ViewFiles views{assets, components};
    HttpClient http;
    Camera camera;
    DrawOrder order;
    Input input{order};
    Tweens tweens{clock, decoration};
    TextRenderer text{assets};
    Mixer audio;

private:
    void OpenWindow();
    void PollRequests();
    void Handle(const SDL_Event& event);
    void HandleButton(const SDL_MouseButtonEvent& event);
    void HandleFinger(const SDL_TouchFingerEvent& event);
    void HandleKey(const SDL_KeyboardEvent& event);
    void HandleWindow(int event);
    /// Ends what the mouse or a finger does, since its own end may not come.
    void CancelPointer();
    Vec2 ToWorld(int x, int y) const;
    /// Waits until the next picture is due after such a frame, or something is touched.
    void AwaitNextFrame(double spent, double worked) const;

    std::unique_ptr<Window> _window;
    std::unique_ptr<Renderer> _renderer;

public:
    Scene scene;

private:
    const Vec2i _windowSize;
    const bool _mayWindowGrow, _isVisible, _isStepped;
    int _targetFrameRate = 60;
    bool _isPaused = false, _isQuitting = false, _hasFocus = true;
    double _awakeSince = 0;
    std::optional<int64_t> _finger;  ///< that came down last, while it is there: only one does something
};

}  // namespace vantrel
