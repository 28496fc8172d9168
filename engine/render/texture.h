#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace vantrel {

enum class PixelFormat : uint8_t {
    Rgba,     ///< premultiplied, four bytes
    Rgb565,   ///< two bytes without transparency, for what changes in every frame
    Distance  ///< one byte: distance to a glyph's outline, 128 on the line, more inside
};

/// A picture that can be drawn. Its pixels, rows from top to bottom, are fetched when it is first drawn and
/// then live on the graphics card only.
class Texture {
public:
    using Load = std::function<std::string()>;

    Texture(int width, int height, PixelFormat format, Load load)
        : width(width), height(height), format(format), load(std::move(load)) {}
    Texture(const Texture&) = delete;

    const int width, height;
    const PixelFormat format;
    const Load load;
    /// A number that grows when the pixels have changed and must be fetched again.
    int version = 1;
};

}  // namespace vantrel
