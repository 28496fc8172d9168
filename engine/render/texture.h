#pragma once

#include <cstdint>
#include <functional>
#include <vector>

namespace vantrel {

enum class PixelFormat : uint8_t {
    Rgba,     ///< premultiplied, four bytes
    Distance  ///< one byte: distance to a glyph's outline, 128 on the line
};

/// A picture that can be drawn. Its pixels are fetched when it is first drawn and then live on the graphics card only.
class Texture {
public:
    using Load = std::function<std::vector<uint8_t>()>;

    Texture(int width, int height, PixelFormat format, Load load)
        : width(width), height(height), format(format), load(std::move(load)) {}
    Texture(const Texture&) = delete;

    const int width, height;
    const PixelFormat format;
    const Load load;

private:
    friend class Renderer;
    mutable uint32_t _glName = 0;
};

}  // namespace vantrel
