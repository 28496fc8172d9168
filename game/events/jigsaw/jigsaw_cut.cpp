#include "game/events/jigsaw/jigsaw_cut.h"

#include <algorithm>
#include <numeric>

namespace vantrel {

namespace {

/// The side runs from one corner to the next, without the latter. The tab is a round head on a narrow neck;
/// it points to the right of the way, which is out of the piece, or to the left.
void AddSide(std::vector<Vec2>& points, Vec2 from, Vec2 to, int tab) {
    constexpr float pi = 3.14159265f, height = 0.13f, radius = 0.148f, neck = 0.5f;  // of its arc, in radians
    constexpr int steps = 12;
    points.push_back(from);
    if (tab == 0) return;
    const Vec2 way = to - from, out = Vec2{way.y, -way.x} * static_cast<float>(tab);
    for (int i = 0; i <= steps; ++i) {
        const float angle = neck + (2 * pi - 2 * neck) * static_cast<float>(i) / steps;
        points.push_back(from + way * (0.5f - std::sin(angle) * radius) +
                         out * (height - std::cos(angle) * radius));
    }
}

float Turn(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

}  // namespace

JigsawCut JigsawCut::Into(int pieces) {
    pieces = std::max(pieces, 1);
    int columns = 1;
    for (int count = 1; count * count <= pieces; ++count) {
        if (pieces % count == 0) columns = count;
    }
    return {columns, pieces / columns};
}

int JigsawCut::NeighbourOf(int piece, Side side) const {
    const int column = piece % columns, row = piece / columns;
    switch (side) {
        case Bottom:
            return row + 1 < rows ? piece + columns : -1;
        case Right:
            return column + 1 < columns ? piece + 1 : -1;
        case Top:
            return row > 0 ? piece - columns : -1;
        default:
            return column > 0 ? piece - 1 : -1;
    }
}

JigsawCut::Outline JigsawCut::OutlineOf(int piece) const {
    constexpr Vec2 corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    // Pieces with tabs to the sides and holes above and below take turns with the others, as on a chessboard.
    const bool isEven = (piece % columns + piece / columns) % 2 == 0;
    Outline outline;
    for (const Side side : {Bottom, Right, Top, Left}) {
        const bool isBeside = side == Right || side == Left;
        const int tab = NeighbourOf(piece, side) < 0 ? 0 : isBeside == isEven ? 1 : -1;
        outline.sides[side] = outline.points.size();
        AddSide(outline.points, corners[side], corners[(side + 1) % 4], tab);
    }
    return outline;
}

/// Cuts off one corner after the other that has nothing in it.
std::vector<size_t> Triangulate(const std::vector<Vec2>& outline) {
    std::vector<size_t> left(outline.size()), triangles;
    std::iota(left.begin(), left.end(), size_t{0});
    const auto isEar = [&](size_t a, size_t b, size_t c) {
        const Vec2 p = outline[a], q = outline[b], r = outline[c];
        return Turn(p, q, r) > 0 && std::ranges::none_of(left, [&](size_t other) {
                   const Vec2 point = outline[other];
                   return other != a && other != b && other != c && Turn(p, q, point) >= 0 &&
                          Turn(q, r, point) >= 0 && Turn(r, p, point) >= 0;
               });
    };
    for (size_t tries = 0; left.size() > 2 && tries < left.size();) {
        const size_t a = left[0], b = left[1], c = left[2];
        if (isEar(a, b, c)) {
            triangles.insert(triangles.end(), {a, b, c});
            left.erase(left.begin() + 1);
            tries = 0;
        } else {
            ++tries;
        }
        std::rotate(left.begin(), left.begin() + 1, left.end());
    }
    return triangles;
}

}  // namespace vantrel
