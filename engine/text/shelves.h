#pragma once

#include <algorithm>
#include <optional>

#include "engine/base/math.h"

namespace vantrel {

/// Finds room for rectangles on a page, row by row. Works best when the highest come first.
class Shelves {
public:
    Shelves(int width, int maxHeight) : _width(width), _maxHeight(maxHeight) {}

    /// The upper left corner of the room for a rectangle, none when the page is full.
    std::optional<Vec2i> Place(int width, int height) {
        if (_next.x + width > _width) _next = {0, _bottom};
        if (width > _width || _next.y + height > _maxHeight) return std::nullopt;
        const Vec2i place = _next;
        _next.x += width;
        _bottom = std::max(_bottom, place.y + height);
        return place;
    }

    /// The height of all that has been placed.
    int Height() const { return _bottom; }

private:
    const int _width, _maxHeight;
    Vec2i _next;
    int _bottom = 0;
};

}  // namespace vantrel
