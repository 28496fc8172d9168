#pragma once

#include <string_view>

namespace vantrel {

/// The pictures of a chest.
struct ChestSkin {
    const char *closed = "icon_chest", *open = "icon_chest_open";
};

/// By the name that the server gives it; the usual one for any other.
inline ChestSkin ChestSkinOf(std::string_view name) {
    if (name == "garden") return {"chest_garden", "chest_garden_open"};
    return {};
}

}  // namespace vantrel
