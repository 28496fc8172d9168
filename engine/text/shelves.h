#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/base/math.h"

namespace vantrel {

/// Finds room for rectangles on a page, each as far up as it fits. Works best when the highest come first.
class Shelves {
public:
    Shelves(int width, int maxHeight) : _maxHeight(maxHeight), _filled(static_cast<size_t>(width)) {}

    /// The upper left corner of the room for a rectangle, none when the page is full.
    std::optional<Vec2i> Place(int width, int height) {
        const auto columns = static_cast<std::ptrdiff_t>(width);
        auto best = _filled.end();
        int top = _maxHeight - height + 1;
        for (auto first = _filled.begin(); _filled.end() - first >= columns; ++first) {
            // Further right on the same step there is never more room.
            if (first != _filled.begin() && *first == *(first - 1)) continue;
            const int filled = *std::max_element(first, first + columns);
            if (filled < top) best = first, top = filled;
        }
        if (best == _filled.end()) return std::nullopt;
        std::fill_n(best, columns, top + height);
        return Vec2i{static_cast<int>(best - _filled.begin()), top};
    }

    /// The height of all that has been placed.
    int Height() const { return *std::ranges::max_element(_filled); }

private:
    const int _maxHeight;
    std::vector<int> _filled;  ///< how far down each column of pixels is taken
};

}  // namespace vantrel
