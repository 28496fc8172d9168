#pragma once

#include <string>

#include "engine/device/program.h"

namespace vantrel {

/// A message on the desktop, outside of the game. It goes when somebody touches or closes it, and with this
/// object. Nothing happens where there is no desktop.
class Notification {
public:
    Notification(const std::string& title, const std::string& text);
    ~Notification() { _program.Interrupt(); }

    bool IsShown() { return _program.IsRunning(); }
    /// Waits until the message has gone, and gives 0 if there was one.
    int WaitForEnd() { return _program.Wait(); }
    /// Whether somebody has touched the message, and so wants to see the game.
    bool WasTouched() { return !_program.Output().empty(); }

private:
    Program _program;
};

}  // namespace vantrel
