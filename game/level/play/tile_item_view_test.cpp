#include <gtest/gtest.h>

#include <limits>

#include "engine/base/random.h"
#include "game/level/levels/tile_board.h"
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

/// Also where it lies on a pile, or on a large tile that begins in a lower row.
TEST(TileItemViewTest, DrawsWhatLiesOnAnotherOverIt) {
    Random random(7);
    for (int round = 0; round < 1000; ++round) {
        SingleBoard board;
        for (int i = random.Range(2, 30); i > 0; --i) {
            TileData tile;
            tile.Position = {random.Range(-7, 6), random.Range(-9, 7)};
            tile.Layer = random.Range(0, 4);
            const int kind = random.Range(0, 8);
            if (kind == 0) tile.TileSize = BigTileSize;
            if (kind == 1) tile.Stacked = true, tile.StackSize = 4;
            board.TilesList.push_back(tile);
        }
        const TileBoard tiles(GameplayBoard(board, random));
        for (size_t i = 0; i < tiles.Tiles().size(); ++i) {
            for (size_t j = 0; j < i; ++j) {
                const GameplayTileData &upper = *tiles.Tiles()[i], &lower = *tiles.Tiles()[j];
                if (!TileBoard::TileOverlaps(upper, lower)) continue;
                ASSERT_GT(DrawOrderOf(upper), DrawOrderOf(lower)) << round << " " << j << " " << i;
            }
        }
    }
}

/// Three out puts tiles below the board, and bags throw them anywhere.
TEST(TileItemViewTest, DrawsWhatLandsOverWhatItLandsOn) {
    Random random(1);
    for (const int row : {OutRow, -3, 7}) {
        for (const int shift : {-1, 0, 1}) {
            TileBoard board(GameplayBoard({}, random));
            int64_t below = std::numeric_limits<int64_t>::min();
            for (int id = 1; id < 8; ++id) {
                const auto tile = std::make_shared<GameplayTileData>(id, TileData{}, 0);
                tile->Position.y = row + (id % 2) * shift;
                board.Add(tile, false);
                EXPECT_GT(DrawOrderOf(*tile), below) << row << " " << shift << " " << id;
                below = DrawOrderOf(*tile);
            }
        }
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
