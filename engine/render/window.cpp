#include "engine/render/window.h"

#include <SDL.h>

#include <signal.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <stdexcept>

namespace vantrel {

bool Window::HasDisplay() { return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY"); }

/// Whoever closes the terminal ends the game in order: the library listens to SIGTERM, but not to this.
static void ListenToHangUp() {
    struct sigaction hangUp {};
    sigaction(SIGHUP, nullptr, &hangUp);
    if (hangUp.sa_handler == SIG_DFL) std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
}

Window::Window(const Options& options) {
    SDL_SetMainReady();
    SDL_SetHint(SDL_HINT_VIDEODRIVER, options.isVisible ? "" : "offscreen");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) {
        throw std::runtime_error(std::string("No picture can be made on this machine: ") + SDL_GetError());
    }
    ListenToHangUp();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    _window = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                               options.size.x, options.size.y, flags);
    if (_window) _context = SDL_GL_CreateContext(_window);
    if (!_context) {
        const std::string why = SDL_GetError();
        if (_window) SDL_DestroyWindow(_window);
        throw std::runtime_error("No window with OpenGL ES 3 can be opened here: " + why);
    }
    if (SDL_GL_SetSwapInterval(-1) != 0) SDL_GL_SetSwapInterval(1);
}

Window::~Window() {
#ifndef VANTREL_CHECKED  // unloading the driver shows leaks that are not ours
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
#endif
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
