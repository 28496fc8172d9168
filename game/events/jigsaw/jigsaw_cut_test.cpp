#include "game/events/jigsaw/jigsaw_cut.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace vantrel {
namespace {

float AreaOf(Vec2 a, Vec2 b, Vec2 c) { return ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) / 2; }

TEST(JigsawCutTest, LeavesNeitherGapsNorOverlaps) {
    const struct {
        int pieces, columns, rows;
    } cases[] = {{0, 1, 1}, {4, 2, 2}, {6, 2, 3}, {9, 3, 3}, {12, 3, 4}, {16, 4, 4}};
    for (const auto& test : cases) {
        const JigsawCut cut = JigsawCut::Into(test.pieces);
        EXPECT_EQ(cut.columns, test.columns);
        EXPECT_EQ(cut.rows, test.rows);
        float whole = 0;
        for (int piece = 0; piece < test.pieces; ++piece) {
            const auto outline = cut.OutlineOf(piece);
            float area = 0;
            for (size_t i = 0; i < outline.points.size(); ++i)
                area += AreaOf({}, outline.points[i], outline.points[(i + 1) % outline.points.size()]);
            const auto triangles = Triangulate(outline.points);
            float filled = 0;
            for (size_t i = 0; i < triangles.size(); i += 3) {
                filled += AreaOf(outline.points[triangles[i]], outline.points[triangles[i + 1]],
                                 outline.points[triangles[i + 2]]);
            }
            EXPECT_NEAR(filled, area, 1e-4f) << piece << " of " << test.pieces;
            whole += area;

            // What sticks out of one piece is missing in the one beside it.
            const int right = cut.NeighbourOf(piece, JigsawCut::Right);
            if (right < 0) continue;
            EXPECT_EQ(cut.NeighbourOf(right, JigsawCut::Left), piece);
            const auto other = cut.OutlineOf(right);
            for (size_t i = outline.sides[JigsawCut::Right]; i < outline.sides[JigsawCut::Top]; ++i) {
                const Vec2 point = outline.points[i] - Vec2{1, 0};
                EXPECT_TRUE(
                    std::ranges::any_of(other.points, [&](Vec2 p) { return (p - point).Length() < 1e-4f; }));
            }
        }
        EXPECT_NEAR(whole, static_cast<float>(test.pieces), 1e-3f);
    }
}

}  // namespace
}  // namespace vantrel
