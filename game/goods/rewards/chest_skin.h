#pragma once

#include <string_view>

#include "engine/base/math.h"

namespace vantrel {

/// How a chest looks.
struct ChestSkin {
    const char *closed = "icon_chest", *open = "icon_chest_open";
    Color glow{1.0f, 0.9f, 0.54f, 0.44f};  ///< of the rays when it opens
};

/// By the name that the server gives it; the usual one for any other.
inline ChestSkin ChestSkinOf(std::string_view name) {
    if (name == "garden") return {"chest_garden", "chest_garden_open", {0.72f, 0.95f, 0.56f, 0.44f}};
    return {};
}

}  // namespace vantrel
