#include "engine/runtime/runtime.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <ctime>
#include <thread>

#include "engine/animation/components.h"
#include "engine/device/memory_pressure.h"
#include "engine/input/keys.h"
#include "engine/net/udp.h"
#include "engine/render/components.h"
#include "engine/render/renderer.h"
#include "engine/render/window.h"
#include "engine/text/components.h"
#include "engine/ui/components.h"

namespace vantrel {

namespace {

/// A longer frame is a pause, and pauses add nothing to the game.
constexpr double LongestFrame = 1.0 / 3;

/// Whether the key writes a letter that no English keyboard has.
bool IsForeign(const SDL_Keysym& key) { return key.sym > 0x7f && key.sym < SDLK_SCANCODE_MASK; }

/// What the key writes. For a foreign one, what an English keyboard has in its place: nobody should have to
/// change the alphabet for a shortcut.
SDL_Keycode EnglishCode(const SDL_Keysym& key) {
    if (!IsForeign(key)) return key.sym;
    if (key.scancode == SDL_SCANCODE_LEFTBRACKET) return '[';
    if (key.scancode == SDL_SCANCODE_RIGHTBRACKET) return ']';
    const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return isLetter ? 'a' + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

/// 0 for keys that mean nothing here, or that write text, which comes as an event of its own.
char KeyOf(const SDL_KeyboardEvent& event, bool isWriting) {
    const SDL_Keycode code = EnglishCode(event.keysym);
    switch (code) {
        case SDLK_BACKSPACE:
            return Keys::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Keys::Enter;
        case SDLK_TAB:
            return Keys::Tab;
        case SDLK_DELETE:
            return Keys::Delete;
        case SDLK_HOME:
            return Keys::Home;
        case SDLK_END:
            return Keys::End;
        case SDLK_RIGHT:
            return Keys::Right;
        case SDLK_LEFT:
            return Keys::Left;
        case SDLK_UP:
            return Keys::Up;
        case SDLK_DOWN:
            return Keys::Down;
        case '[':
        case ']':
            // With the control or shift key held, these keys write nothing, or something else.
            return (IsForeign(event.keysym) || (event.keysym.mod & (KMOD_CTRL | KMOD_SHIFT))) && !isWriting
                       ? static_cast<char>(code)
                       : '\0';
        default:
            break;
    }
    const bool isShortcut = (event.keysym.mod & KMOD_CTRL) && !event.repeat && code >= 'a' && code <= 'z' &&
                            std::strchr("behijm", code) == nullptr;
    return isShortcut ? Keys::Control(static_cast<char>(code)) : '\0';
}

/// Takes the letter away that a foreign key writes even with the control key held. It comes right behind it.
void DropLetter() {
    SDL_Event next;
    if (SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 &&
        next.type == SDL_TEXTINPUT)
        SDL_PeepEvents(&next, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT);
}

}  // namespace

Runtime::Runtime(const RunOptions& options)
    : random(options.seed),
      decoration(options.seed),
      device({options.data, options.content}, options.arguments),
      preferences(options.data.empty() ? std::filesystem::path() : options.data / "preferences.json"),
      credentials(options.data.empty() ? std::filesystem::path() : options.data / "credentials.json"),
      audio(options.isStepped ? Mixer::Output::Nowhere : Mixer::Output::Device),
      _renderer(std::make_unique<Renderer>(camera, order)),
      scene(Engine{.clock = &clock,
                   .random = &random,
                   .decoration = &decoration,
                   .assets = &assets,
                   .tweens = &tweens,
                   .camera = &camera,
                   .input = &input,
                   .renderer = _renderer.get(),
                   .text = &text,
                   .audio = &audio,
                   .preferences = &preferences,
                   .device = &device,
                   .views = &views}),
      _windowSize(options.windowSize),
      _mayWindowGrow(options.mayWindowGrow),
      _isVisible(options.isVisible),
      _isStepped(options.isStepped) {
    clock.SetUtc(DeviceUtc());
    camera.SetPixels(_windowSize);
    if (_isVisible) OpenWindow();
    for (const ComponentRegistry::Fill fill :
         {AddRenderComponents, AddUiComponents, AddTextComponents, AddAnimationComponents}) {
        components.Add(fill);
    }
    assets.OpenPacked(options.content);
    const Sprite* icon = options.isVisible ? assets.FindSprite("vantrel") : nullptr;
    if (icon) _window->SetIcon(*icon);
}

Runtime::~Runtime() = default;

void Runtime::OpenWindow() {
    _window = std::make_unique<Window>(
        Window::Options{.size = _windowSize, .mayGrow = _mayWindowGrow, .isVisible = _isVisible});
    camera.SetPixels(_window->PixelSize());
}

/// What is saved lies on the disk before the requests that belong to it go out.
void Runtime::PollRequests() {
    preferences.WriteIfAsked();
    http.Poll();
}

void Runtime::AwaitAnswers(size_t (*countLate)()) {
    while (http.CountOpen() > (countLate ? countLate() : 0) || UdpQuery::IsAnyOpen()) {
        http.Wait(1);
        PollRequests();
    }
}

void Runtime::Step(double seconds, double realSeconds) {
    clock.Step(seconds, realSeconds);
    if (!_isStepped) clock.SetUtc(DeviceUtc());
    mainThread.InvokeFromMainThread();
    PollRequests();

    scene.StartNew();
    scene.Update();
    tweens.Update();
    scene.LateUpdate();
    scene.Layout();
    text.StartFrame();
    if (_isVisible && !_isPaused) {
        _renderer->Draw(scene);
        _window->Show();
    }
    audio.Step(clock.Delta());
    scene.EndFrame();
    if (input.HadAnyInput() || input.IsPointerDown()) Wake();
    input.StartFrame();
}

double Runtime::RestAfter(double spent, double worked) const {
    constexpr double patience = 5, atRest = 1.0 / 30, longest = 0.1;
    if (_isPaused) return longest - spent;  // nothing is drawn, and only messages can come
    if (_hasFocus && clock.RealTime() - _awakeSince <= patience) return 0;
    return std::max(atRest - spent, clock.KeepsPace() ? 0 : std::min(worked, longest));
}

void Runtime::AwaitNextFrame(double spent, double worked) const {
    // Limits the frame rate where vsync does not.
    const double pace = _targetFrameRate > 0 ? std::max(1.0 / _targetFrameRate - spent, 0.0) : 0;
    if (pace > 0.002) std::this_thread::sleep_for(std::chrono::duration<double>(pace - 0.001));
    const int milliseconds = static_cast<int>((RestAfter(spent, worked) - pace) * 1000);
    if (milliseconds <= 0) return;
    SDL_WaitEventTimeout(nullptr, milliseconds);  // a touch ends it
    SDL_FlushEvent(SDL_POLLSENTINEL);             // or the next poll would end in front of that touch
}

void Runtime::BringToFront() { _window->Raise(); }

void Runtime::Run(const std::function<void()>& beforeEach) {
    const MemoryPressure memory;
    double last = SecondsSinceBoot();
    while (!_isQuitting) {
        const std::clock_t workBefore = std::clock();
        _window->Poll([this](const SDL_Event& event) { Handle(event); });
        input.PointerRests(scene);
        if (memory.HasRisen()) device.OnLowMemory.Raise();
        if (beforeEach) beforeEach();
        const double now = SecondsSinceBoot(), passed = now - last;
        last = now;
        Step(_isPaused ? 0 : std::min(passed, LongestFrame), passed);
        AwaitNextFrame(SecondsSinceBoot() - now,
                       static_cast<double>(std::clock() - workBefore) / CLOCKS_PER_SEC);
    }
    // Sounds that break off in the middle of a wave click: they fade out before.
    audio.SetPaused(true);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    OnQuit.Raise();
}

void Runtime::Handle(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT:
            return Quit();
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            return HandleFinger(event.tfinger);
        case SDL_MOUSEMOTION:
            if (_finger) return;  // the display moves the mouse along with it
            if (event.motion.state == 0) input.PointerCancelled();
            return input.PointerMoved(scene, ToWorld(event.motion.x, event.motion.y));
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            return HandleButton(event.button);
        case SDL_MOUSEWHEEL:
            return input.WheelTurned(scene, event.wheel.preciseY);
        case SDL_KEYDOWN:
            return HandleKey(event.key);
        case SDL_TEXTINPUT:
            return input.TextEntered(event.text.text);
        case SDL_APP_LOWMEMORY:
            return device.OnLowMemory.Raise();
        case SDL_WINDOWEVENT:
            return HandleWindow(event.window.event);
        default:
            return;
    }
}

Vec2 Runtime::ToWorld(int x, int y) const {
    // Events count in the window's own units, which may be larger than pixels.
    return camera.ToWorld(Vec2{static_cast<float>(x), static_cast<float>(y)} * _window->PixelsPerUnit());
}

void Runtime::HandleButton(const SDL_MouseButtonEvent& event) {
    const Vec2 place = ToWorld(event.x, event.y);
    const int button = event.button == SDL_BUTTON_LEFT ? 0 : event.button;
    if (event.type == SDL_MOUSEBUTTONDOWN) {
        if (std::exchange(_finger, std::nullopt)) input.PointerReplaced(scene, place);
        input.PointerDown(scene, place, button);
    } else if (!_finger) {
        input.PointerUp(scene, place, button);
    }
}

void Runtime::HandleFinger(const SDL_TouchFingerEvent& event) {
    if (event.touchId == SDL_MOUSE_TOUCHID) return;  // the mouse, which has events of its own
    const Vec2 place = camera.ToWorld(Vec2{event.x, event.y} * camera.Pixels());
    if (event.type == SDL_FINGERDOWN) {
        input.PointerReplaced(scene, place);
        _finger = event.fingerId;
        return input.PointerDown(scene, place);
    }
    if (_finger != event.fingerId) return;  // another one has come since
    if (event.type == SDL_FINGERMOTION) return input.PointerMoved(scene, place);
    _finger.reset();
    input.PointerUp(scene, place);
    input.PointerLeft();
}

void Runtime::CancelPointer() {
    input.PointerCancelled();
    if (std::exchange(_finger, std::nullopt)) input.PointerLeft();
}

void Runtime::HandleKey(const SDL_KeyboardEvent& event) {
    input.KeyPressed(event.repeat != 0);
    const bool isBack = event.keysym.sym == SDLK_ESCAPE || event.keysym.sym == SDLK_AC_BACK;
    // Held down, it would close one popup after another.
    if (isBack && event.repeat == 0) input.BackPressed();
    if (const char key = KeyOf(event, input.Selected() != nullptr)) input.TextEntered({&key, 1});
    if (event.keysym.mod & KMOD_CTRL) DropLetter();
}

void Runtime::HandleWindow(int event) {
    switch (event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            return camera.SetPixels(_window->PixelSize());
        case SDL_WINDOWEVENT_FOCUS_GAINED:
        case SDL_WINDOWEVENT_FOCUS_LOST:
            _hasFocus = event == SDL_WINDOWEVENT_FOCUS_GAINED;
            if (!_hasFocus) CancelPointer();  // the button will be let go over another window
            return OnFocusChanged.Raise(_hasFocus);
        case SDL_WINDOWEVENT_LEAVE:
            return input.PointerLeft();
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN:
            return SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN:
            return SetPaused(false);
        default:
            return;
    }
}

void Runtime::SetPaused(bool isPaused) {
    if (std::exchange(_isPaused, isPaused) == isPaused) return;
    CancelPointer();
    audio.SetPaused(isPaused);
    OnPauseChanged.Raise(isPaused);
}

Picture Runtime::TakePicture() {
    if (!_window) OpenWindow();
    _renderer->Draw(scene);
    return _renderer->Read();
}

size_t Runtime::TextureBytes() const { return _renderer->TextureBytes(); }

}  // namespace vantrel
