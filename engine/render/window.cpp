#include "engine/render/window.h"

#include <SDL.h>

#include <dlfcn.h>
#include <link.h>
#include <malloc.h>
#include <signal.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/render/sprite.h"
#include "engine/render/texture.h"

namespace vantrel {

namespace {

std::string NameOfDisplay() {
    for (const char* variable : {"WAYLAND_DISPLAY", "DISPLAY"}) {
        if (const char* name = std::getenv(variable); name && *name) return name;
    }
    return {};
}

/// The part of the screen that the desktop's bars leave free, less the height of a title bar.
SDL_Rect RoomForWindow() {
    constexpr int titleBar = 40;
    SDL_Rect room{};
    if (SDL_GetDisplayUsableBounds(0, &room) != 0) return {};
    room.h -= titleBar;
    return room;
}

struct WindowPlace {
    Vec2i corner{SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED}, size;
};

WindowPlace PlaceFor(const Window::Options& options) {
    const SDL_Rect room = RoomForWindow();
    if (!options.isVisible || room.w <= 0 || room.h <= 0) return {.size = options.size};
    constexpr float usualHeight = 1440;  // of the largest screen whose desktop isn't enlarged
    const Vec2 size{static_cast<float>(options.size.x), static_cast<float>(options.size.y)};
    const float width = static_cast<float>(room.w), height = static_cast<float>(room.h),
                most = options.mayGrow ? std::max(height / usualHeight, 1.0f) : 1,
                share = std::min({most, width / size.x, height / size.y});
    const Vec2i fitting{static_cast<int>(size.x * share), static_cast<int>(size.y * share)};
    return {{room.x + (room.w - fitting.x) / 2, room.y + (room.h - fitting.y) / 2}, fitting};
}

/// Keeps freed memory in the process. Without a graphics card, textures and large frames take megabytes of it
/// again and again, and the system would have to clear them each time.
void KeepFreedMemory() {
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
}

/// Keeps the graphics driver loaded. The search for leaks, at the very end, can only recognise the driver's
/// own ones while it is.
[[maybe_unused]] void KeepLibraries() {
    std::vector<std::string> names;
    const auto add = [](dl_phdr_info* library, size_t, void* all) {
        static_cast<std::vector<std::string>*>(all)->emplace_back(library->dlpi_name);
        return 0;
    };
    dl_iterate_phdr(add, &names);
    for (const std::string& name : names) dlopen(name.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

/// Ends the game in order when its terminal is closed: SDL listens to SIGTERM, but not to SIGHUP.
void ListenToHangUp() {
    struct sigaction hangUp {};
    sigaction(SIGHUP, nullptr, &hangUp);
    if (hangUp.sa_handler == SIG_DFL) std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
}

/// Ends the program at once when the X server has gone. Its library would call `exit`, which destroys what
/// other threads still use, such as the sound. SDL loads that library only where there is such a server.
void EndWithDisplay() {
    void* x11 = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    void* setHandler = x11 ? dlsym(x11, "XSetIOErrorHandler") : nullptr;
    int (*const end)(void*) = [](void*) -> int { std::_Exit(EXIT_FAILURE); };
    if (setHandler) reinterpret_cast<void* (*)(decltype(end))>(setHandler)(end);
}

/// Hands over the sprite's own pixels, for as long as the call takes.
void UsePixels(const Sprite& sprite, const std::function<void(SDL_Surface*)>& use) {
    const Texture& page = *sprite.texture;
    std::string pixels = page.load();
    const float width = static_cast<float>(page.width), height = static_cast<float>(page.height);
    const SDL_Rect part{static_cast<int>(sprite.uv.min.x * width), static_cast<int>(sprite.uv.min.y * height),
                        static_cast<int>((sprite.uv.max.x - sprite.uv.min.x) * width),
                        static_cast<int>((sprite.uv.max.y - sprite.uv.min.y) * height)};
    char* first = pixels.data() + (part.y * page.width + part.x) * 4;
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(first, part.w, part.h, 32, page.width * 4, SDL_PIXELFORMAT_RGBA32);
    use(surface);
    SDL_FreeSurface(surface);
}

}  // namespace

void Window::PrepareEnvironment() {
    unsetenv("LIBGL_ALWAYS_INDIRECT");  // lets the display's server draw, which knows only an old OpenGL
    setenv("SDL_VIDEO_X11_WMCLASS", "vantrel", /*overwrite=*/0);  // else the program's file, "game"
}

bool Window::HasDisplay() { return !NameOfDisplay().empty(); }

void Window::ShowFault(const std::string& title, const std::string& text) {
    constexpr size_t width = 70;  // the library breaks no lines
    std::string lines = text;
    for (size_t begin = 0; lines.size() - begin > width;) {
        const size_t space = lines.find(' ', begin + width - 20);
        if (space == lines.npos) break;
        lines[space] = '\n';
        begin = space + 1;
    }
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), lines.c_str(), nullptr);
}

Window::Window(const Options& options) {
    KeepFreedMemory();
    SDL_SetMainReady();
    // Without these names SDL would choose an invisible driver when the display can't be opened.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, options.isVisible ? "x11,wayland" : "offscreen");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());  // else the volume mixer lists "game"
    // Else some desktops switch off all their effects while the game is open.
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    // Else the click that brings the window back to the front is lost.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // Touches have events of their own. As an emulated mouse, one finger that rests would block all others.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    Open(options);
    if (!_context) {
        // A display without GLX. It isn't the first way, since colours of 16 bits come out wrong.
        Close();
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
        Open(options);
    }
    if (!_context) {
        const std::string why = SDL_GetError();
        Close();
        throw std::runtime_error("No window with OpenGL ES 3 can be opened here: " + why);
    }
    ListenToHangUp();
    if (SDL_GL_SetSwapInterval(-1) != 0) SDL_GL_SetSwapInterval(1);
}

void Window::Open(const Options& options) {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        const std::string what = options.isVisible ? "The display " + NameOfDisplay() + " can't be opened: "
                                                   : "No picture can be made on this machine: ";
        throw std::runtime_error(what + SDL_GetError());
    }
    EndWithDisplay();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    const WindowPlace place = PlaceFor(options);
    _window = SDL_CreateWindow(options.title.c_str(), place.corner.x, place.corner.y, place.size.x,
                               place.size.y, flags);
    if (_window) _context = SDL_GL_CreateContext(_window);
}

void Window::Close() {
    SDL_GL_DeleteContext(std::exchange(_context, nullptr));
    if (_window) SDL_DestroyWindow(std::exchange(_window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Window::~Window() {
#ifdef VANTREL_CHECKED
    KeepLibraries();
#endif
    Close();
}

Vec2i Window::PixelSize() const {
    Vec2i size;
    SDL_GL_GetDrawableSize(_window, &size.x, &size.y);
    return size;
}

float Window::PixelsPerUnit() const {
    int width = 1, height = 1;
    SDL_GetWindowSize(_window, &width, &height);
    return static_cast<float>(PixelSize().x) / static_cast<float>(std::max(width, 1));
}

void Window::SetSize(Vec2i size) { SDL_SetWindowSize(_window, size.x, size.y); }

void Window::SetIcon(const Sprite& icon) {
    UsePixels(icon, [this](SDL_Surface* surface) { SDL_SetWindowIcon(_window, surface); });
}

std::shared_ptr<SDL_Cursor> Window::MakeCursor(const Sprite& picture, Vec2i hotspot) {
    const char* driver = SDL_GetCurrentVideoDriver();
    if (!driver || std::strcmp(driver, "offscreen") == 0) return nullptr;
    SDL_Cursor* cursor = nullptr;
    UsePixels(picture,
              [&](SDL_Surface* surface) { cursor = SDL_CreateColorCursor(surface, hotspot.x, hotspot.y); });
    return cursor ? std::shared_ptr<SDL_Cursor>(cursor, SDL_FreeCursor) : nullptr;
}

void Window::SetCursor(SDL_Cursor* cursor) { SDL_SetCursor(cursor ? cursor : SDL_GetDefaultCursor()); }

void Window::Show() { SDL_GL_SwapWindow(_window); }

void Window::Raise() {
    if (SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(_window);
    SDL_RaiseWindow(_window);
}

void Window::Poll(const std::function<void(const SDL_Event&)>& handle) {
    SDL_Event event;
    while (SDL_PollEvent(&event)) handle(event);
}

}  // namespace vantrel
