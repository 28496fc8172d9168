#pragma once

#include <string>

namespace vantrel {

/// What draws the game; empty without a window.
struct Graphics {
    std::string vendor;
    bool supportsEtc2 = false, supportsAstc = false;
};
Graphics ReadGraphics();

}  // namespace vantrel
