#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "engine/base/math.h"

namespace vantrel {

/// Pixels in memory, rows from top to bottom, four bytes each.
struct Picture {
    Vec2i size;
    std::vector<uint8_t> pixels;

    Color At(int x, int y) const;
};

bool WritePng(const std::filesystem::path& file, const Picture& picture);

}  // namespace vantrel
