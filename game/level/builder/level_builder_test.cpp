/*
 * Checks that AddYinYangTiles passes over a board with too few free tiles and changes the next one
 * that has enough.
 */
#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "game/level/builder/level_builder_feature.h"

namespace vantrel {
namespace {

TEST(LevelBuilderTest, YinAndYangTakeThePlaceOfPlainTilesThatAreFree) {
    const auto symbolsIn = [](const SingleBoard& board) {
        std::map<SpecialTileType, int> counts;
        for (const TileData& tile : board.TilesList) ++counts[tile.SpecialTileType];
        return std::pair{counts[SpecialTileType::Yin], counts[SpecialTileType::Yang]};
    };
    LevelData level;
    level.BoardsList.resize(2);
    level.BoardsList[0].TilesList.resize(9);
    level.BoardsList[0].TilesList[0].IconIndex = 1;
    // Nine tiles, less one that is grouped and three golden ones, leave five; three pairs need
    // six.
    level.BoardsList[0].GoldenTilesCount = 3;
    level.BoardsList[1].TilesList.resize(12);
    Random random(1);
    EXPECT_TRUE(AddYinYangTiles(level, random));
    EXPECT_EQ(symbolsIn(level.BoardsList[0]), std::pair(0, 0)) << "five that are free are too few";
    EXPECT_EQ(symbolsIn(level.BoardsList[1]), std::pair(3, 3));
    // Six of the twelve are taken by now, and the six left no longer do.
    EXPECT_FALSE(AddYinYangTiles(level, random));
}

}  // namespace
}  // namespace vantrel
