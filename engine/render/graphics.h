#pragma once

#include <string>

namespace vantrel {

/// What draws the game; empty without a window.
struct Graphics {
    std::string vendor;
    bool supportsEtc2 = false, supportsAstc = false;
    int memoryMegabytes = 0;  ///< of its own; 0 when it shares the device's, or does not tell
};
Graphics ReadGraphics();

}  // namespace vantrel
