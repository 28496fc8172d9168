#pragma once

#include <string>

#include "engine/device/child_process.h"

namespace vantrel {

/// A message on the desktop, outside of the game. It goes when somebody touches or closes it, and with this
/// object. Nothing happens where there is no desktop.
class Notification {
public:
    Notification(const std::string& title, const std::string& text);
    ~Notification() { _process.Interrupt(); }

    bool IsShown() { return _process.IsRunning(); }
    /// Waits until the message has gone, and gives 0 if there was one.
    int WaitForEnd() { return _process.Wait(); }
    /// Whether somebody has touched the message, and so wants to see the game.
    bool WasTouched() { return !_process.Output().empty(); }

private:
    ChildProcess _process;
};

}  // namespace vantrel
