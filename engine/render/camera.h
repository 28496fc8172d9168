#pragma once

#include <algorithm>

#include "engine/base/math.h"

namespace vantrel {

/// What of the world the window shows: at least 11 by 24 units around the origin, whatever its shape. A wide
/// window shows more at the sides, a long one more above and below.
class Camera {
public:
    static constexpr Vec2 Least{11, 24};

    void SetPixels(Vec2i pixels) {
        // A window that is hidden may have no size at all.
        _pixels = {static_cast<float>(std::max(pixels.x, 1)), static_cast<float>(std::max(pixels.y, 1))};
        const float unitsPerPixel = std::max(Least.x / _pixels.x, Least.y / _pixels.y);
        _half = _pixels * (unitsPerPixel / 2);
    }

    Vec2 Pixels() const { return _pixels; }
    Vec2i PixelSize() const { return {static_cast<int>(_pixels.x), static_cast<int>(_pixels.y)}; }
    Box Visible() const { return {-_half, _half}; }
    /// The place in the world of a pixel, which counts from the upper left corner.
    Vec2 ToWorld(Vec2 pixel) const {
        return {(pixel.x / _pixels.x * 2 - 1) * _half.x, (1 - pixel.y / _pixels.y * 2) * _half.y};
    }
    Vec2 ToPixel(Vec2 world) const {
        return {(world.x / _half.x + 1) / 2 * _pixels.x, (1 - world.y / _half.y) / 2 * _pixels.y};
    }

private:
    Vec2 _pixels{550, 1200}, _half = Least / 2;
};

}  // namespace vantrel
