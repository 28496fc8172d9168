#include <gtest/gtest.h>

#include "game/level/play/tile_item_view.h"

namespace vantrel {
namespace {

constexpr int64_t OrderOfTheGarden = -900;

/// A tile that comes out of the rack and touches no other has the lowest layer that there is.
TEST(TileItemViewTest, LiesInFrontOfTheGardenHoweverLow) {
    GameplayTileData tile(1, {}, 0);
    tile.State = TileItemState::Exposed;
    for (const int layer : {-2147483647, -5, 3}) {
        for (const int y : {OutRow, 7}) {
            tile.Layer = layer;
            tile.Position.y = y;
            EXPECT_GT(DrawOrderOf(tile), OrderOfTheGarden) << layer << " " << y;
        }
    }
}

/// Three out puts them there, one on the other.
TEST(TileItemViewTest, DrawsPilesBelowTheBoardInTheirOrder) {
    GameplayTileData lower(1, {}, 0), upper(2, {}, 0);
    for (GameplayTileData* tile : {&lower, &upper}) {
        tile->State = TileItemState::Exposed;
        tile->Position.y = OutRow;
    }
    for (int layer = -2147483647; layer < -2147483640; ++layer) {
        lower.Layer = layer;
        upper.Layer = layer + 1;
        EXPECT_GT(DrawOrderOf(upper), DrawOrderOf(lower)) << layer;
    }
}

TEST(TileItemViewTest, DrawsWhatFliesOverWhatRestsInTheRack) {
    GameplayTileData flying(1, {}, 0), resting(2, {}, 0), onBoard(3, {}, 0);
    onBoard.State = TileItemState::Exposed;
    onBoard.Layer = 40;
    flying.State = TileItemState::MovingMatching;
    resting.State = TileItemState::Matching;
    EXPECT_GT(DrawOrderOf(flying), DrawOrderOf(resting));
    EXPECT_GT(DrawOrderOf(resting), DrawOrderOf(onBoard));
}

}  // namespace
}  // namespace vantrel
