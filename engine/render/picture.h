#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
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
/// The picture as the text of a PNG file.
std::string EncodePng(const Picture& picture);
/// Reads PNG and JPEG. None for a text that is no such picture, or one that is too large to be a face or a
/// badge.
std::optional<Picture> DecodePicture(std::string_view file);

}  // namespace vantrel
