#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/math.h"

union SDL_Event;
struct SDL_Cursor;
struct SDL_Window;

namespace vantrel {

struct Sprite;

/// The window and its OpenGL ES context. Without a display it is an invisible one of the same kind, drawn in
/// software, so that tests and drive scripts see real pictures.
class Window {
public:
    struct Options {
        std::string title = "Vantrel";
        Vec2i size{550, 1200};  ///< smaller, in the same shape, where the screen is
        bool mayGrow = false;   ///< on a screen of very fine pixels, where all else is larger, too
        bool isVisible = true;
    };

    /// Throws when no context can be made, with a sentence for the player.
    explicit Window(const Options& options);
    ~Window();
    Window(const Window&) = delete;

    /// Tells the libraries below what a visible window needs. At the program's start: nobody may change the
    /// environment once there is a second thread.
    static void PrepareEnvironment();
    /// Whether a display is named, which may still be a dead one.
    static bool HasDisplay();
    /// Tells in a small window of the system's own why the game's doesn't come, and waits until it is closed.
    static void ShowFault(const std::string& title, const std::string& text);

    Vec2i PixelSize() const;
    /// How many pixels each of the window's units has: more than 1 on screens with fine pixels.
    float PixelsPerUnit() const;
    void SetSize(Vec2i size);
    /// Shows the window with this picture in lists and bars.
    void SetIcon(const Sprite& icon);
    /// Makes a look for the mouse, of which the pixel `hotspot` points. None without a visible window.
    static std::shared_ptr<SDL_Cursor> MakeCursor(const Sprite& picture, Vec2i hotspot);
    /// Shows the mouse that way; with none as everywhere on the desktop.
    static void SetCursor(SDL_Cursor* cursor);
    void Show();
    /// Brings the window in front of all others, also when it was put away.
    void Raise();
    /// Hands over everything that has happened since the last call.
    void Poll(const std::function<void(const SDL_Event&)>& handle);

private:
    /// Without a context when there is no OpenGL ES this way.
    void Open(const Options& options);
    void Close();

    SDL_Window* _window = nullptr;
    void* _context = nullptr;
};

}  // namespace vantrel
