#include "game/level/play/board_fit.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

TEST(BoardFitTest, FillsWhatRoomThereIs) {
    constexpr Vec2 heights{-3, 9};
    constexpr float phone = 11, tablet = 18;
    const struct {
        const char* what;
        Vec2 size;
        float width, scale, shown;
    } cases[] = {
        {"a phone shows boards as they are", {10, 8}, phone, 1, 1},
        {"the first levels are larger", {7, 8}, phone, 1.25f, 1.25f},
        {"a tablet shows all larger", {10, 8}, tablet, 1, 1.25f},
        {"as far as they fit", {10, 10}, tablet, 1, 1.2f},
        {"the first levels as well", {7, 8}, tablet, 1.25f, 1.5f},
        {"a window hardly wider than a phone", {10, 8}, 12.1f, 1, 1.1f},
        {"a board that is too high stays as it is", {10, 14}, tablet, 1, 1},
    };
    for (const auto& test : cases) {
        for (const float shift : {0.0f, 2.0f}) {  // however it was drawn
            const Box board{test.size * -0.5f + Vec2{0, shift}, test.size * 0.5f + Vec2{0, shift}};
            const BoardFit fit = FitBoard(board, heights, test.width, test.scale);
            EXPECT_FLOAT_EQ(fit.Scale, test.shown) << test.what;
            const float below = fit.Height + board.min.y * fit.Scale - heights.x,
                        above = heights.y - fit.Height - board.max.y * fit.Scale;
            EXPECT_GE(below, -0.001f) << test.what;
            EXPECT_LE(below, std::max(above, 0.001f)) << test.what << ": nearer to the thumb";
        }
    }
}

}  // namespace
}  // namespace vantrel
