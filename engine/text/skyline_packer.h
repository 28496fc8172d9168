#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/base/math.h"

namespace vantrel {

/// Finds room for rectangles on a page, each as far up as it fits. Works best when the highest come first.
class SkylinePacker {
public:
    SkylinePacker(int width, int maxHeight) : _maxHeight(maxHeight), _skyline(static_cast<size_t>(width)) {}

    /// The upper left corner of the room for a rectangle, none when the page is full.
    std::optional<Vec2i> Place(int width, int height) {
        const auto columns = static_cast<std::ptrdiff_t>(width);
        auto best = _skyline.end();
        int top = _maxHeight - height + 1;
        for (auto first = _skyline.begin(); _skyline.end() - first >= columns; ++first) {
            // Further right on the same step there is never more room.
            if (first != _skyline.begin() && *first == *(first - 1)) continue;
            const int filled = *std::max_element(first, first + columns);
            if (filled < top) best = first, top = filled;
        }
        if (best == _skyline.end()) return std::nullopt;
        std::fill_n(best, columns, top + height);
        return Vec2i{static_cast<int>(best - _skyline.begin()), top};
    }

    /// The height of all that has been placed.
    int Height() const { return *std::ranges::max_element(_skyline); }

private:
    const int _maxHeight;
    std::vector<int> _skyline;  ///< how far down each column of pixels is taken
};

}  // namespace vantrel
