/*
 * Checks how boards are layered, uncovered, unrolled and parsed. BoardOf builds a plain board
 * description, GameplayBoard turns it into playable tiles, and TileBoard works out layers and
 * exposure from those. Random is given a fixed number in each test that uses it, so a failing
 * round can be run again. The level parser is tested on its own, with JSON text as input.
 */
#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "game/levels/tile_board.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

SingleBoard BoardOf(const std::vector<Vec2i>& places, Vec2i size = {2, 2}) {
    SingleBoard board;
    for (const Vec2i place : places) {
        TileData tile;
        tile.Position = place;
        tile.TileSize = size;
        // The size is read before the tile is added, so ids run from 1 in the order of the places.
        tile.Id = static_cast<int>(board.TilesList.size()) + 1;
        board.TilesList.push_back(tile);
    }
    return board;
}

std::vector<int> LayersOf(const TileBoard& board) {
    std::vector<int> layers;
    for (const TilePtr& tile : board.Tiles()) layers.push_back(tile->Layer);
    return layers;
}

TEST(TileBoardTest, LaysLaterTilesOnTop) {
    Random random(1);
    // The top tile of a pile is expected on layer 1 and each one below it 3 lower, so three in one
    // place give -5, -2, 1. In the second case the 2 by 2 tile at (1, 1) overlaps the four others,
    // which lie side by side and share a layer. Tiles that merely touch, such as those at x 0 and
    // 2, do not cover each other.
    const struct {
        std::vector<Vec2i> places;
        std::vector<int> layers;
    } cases[] = {{{{0, 0}, {0, 0}, {0, 0}}, {-5, -2, 1}},
                 {{{0, 0}, {2, 0}, {0, 2}, {2, 2}, {1, 1}}, {-2, -2, -2, -2, 1}},
                 {{{0, 0}, {2, 0}}, {1, 1}},
                 {{}, {}}};
    for (const auto& [places, layers] : cases) {
        EXPECT_EQ(LayersOf(TileBoard(GameplayBoard(BoardOf(places), random))), layers);
    }
}

/// The strongest promise to whoever draws a level: a tile can be taken exactly when no later tile lies on it.
TEST(TileBoardTest, ExposesWhatNothingLaterCovers) {
    Random random(7);
    for (int round = 0; round < 3000; ++round) {
        SingleBoard board;
        for (int i = random.Range(1, 30); i > 0; --i) {
            TileData tile;
            tile.Position = {random.Range(-7, 6), random.Range(-9, 7)};
            tile.TileSize = random.Range(0, 5) == 0 ? BigTileSize : TileSize;
            // These layers need not follow the order of TilesList, so the check below goes by the
            // order of Tiles() instead.
            tile.Layer = random.Range(0, 4);
            board.TilesList.push_back(tile);
        }
        const TileBoard tiles(GameplayBoard(board, random));
        for (size_t i = 0; i < tiles.Tiles().size(); ++i) {
            bool isCovered = false;
            for (size_t j = i + 1; j < tiles.Tiles().size(); ++j) {
                isCovered = isCovered || TileBoard::TileOverlaps(*tiles.Tiles()[i], *tiles.Tiles()[j]);
            }
            ASSERT_EQ(tiles.Tiles()[i]->State == TileItemState::Exposed, !isCovered) << "round " << round << ", tile " << i;
        }
    }
}

TEST(TileBoardTest, UncoversAndCoversAgain) {
    Random random(1);
    // Tiles are 2 wide, so the one at x 1 covers the one at x 0, while the one at x 6 stays free
    // throughout.
    TileBoard board(GameplayBoard(BoardOf({{0, 0}, {1, 0}, {6, 0}}), random));
    std::vector<int> changed;
    const Subscription kept = board.OnStateChange.Add([&](GameplayTileData& tile) { changed.push_back(tile.Id); });
    // This copy of the pointer keeps the tile alive after the board has let go of it, so that it
    // can be put back.
    const TilePtr top = board.Tiles()[1];
    board.Remove(*top);
    board.RecalculateExposed();
    EXPECT_EQ(changed, std::vector<int>{1});
    board.Add(top, false);
    board.RecalculateExposed();
    // Tile 1 reports twice in all, once when uncovered and once when covered again; tiles 2 and 3
    // are then the exposed ones.
    EXPECT_EQ(changed, (std::vector<int>{1, 1}));
    EXPECT_EQ(board.GetExposedOnly().size(), 2u);

    TilePtr apart = std::make_shared<GameplayTileData>(9, BoardOf({{-6, -6}}).TilesList[0], 0);
    // No tile of the board lies under this one, and the layer expected then is one above the
    // lowest 32-bit int.
    EXPECT_EQ(board.GetTileLayer(*apart), -2147483647);
}

TEST(GameplayLevelTest, UnrollsPilesAndContainers) {
    Random random(1);
    SingleBoard board = BoardOf({{0, 0}, {4, 0}, {0, 4}, {-6, 0}});
    board.TilesList[0].Stacked = true;
    board.TilesList[0].StackSize = 3;
    board.TilesList[1].SpecialTileType = SpecialTileType::GoodyBag;
    board.TilesList[1].GoodyBagTiles = {{SpecialTileType::Key, 2, 1}, {SpecialTileType::Undefined, 3, 0}};
    board.TilesList[2].SpecialTileType = SpecialTileType::Conveyor;
    board.TilesList[2].TileSize = {8, 2};
    board.TilesList[2].GoodyBagTiles = {{SpecialTileType::Undefined, 4, 0}};
    board.TilesList[3].SpecialTileType = SpecialTileType::Chain;
    board.TilesList[3].SpecialTileVariation = 2;

    const GameplayBoard play(board, random);
    // The pile becomes 3 tiles, the bag stays 1, the conveyor gives itself and its 4 tiles, and
    // the chained tile is 1: 10 in all.
    ASSERT_EQ(play.TilesList.size(), 3u + 1 + 5 + 1);
    // The given tiles hold ids 1 to 4, so the first tile unrolled from the pile gets 5.
    EXPECT_EQ(play.TilesList[0]->Id, 5);
    EXPECT_EQ(play.TilesList[2]->StackLayer, 2);
    EXPECT_EQ(play.TilesList[3]->GoodyBagTileDatas.size(), 5u);
    // Keys count even while they are still inside the bag.
    EXPECT_EQ(play.GetSpecialTilesCount(SpecialTileType::Key), 2);
    std::vector<int> places;
    for (size_t i = 5; i < 9; ++i) places.push_back(play.TilesList[i]->Position.x);
    // The conveyor starts at x 0 and is 8 wide, room for four tiles of width 2, which are filled
    // in from its right end.
    EXPECT_EQ(places, (std::vector<int>{6, 4, 2, 0}));
    const GameplayTileData& chained = *play.TilesList[9];
    EXPECT_TRUE(chained.IsPlain() && chained.HasEffect(SpecialTileEffect::Chain));
    // The lock level is expected to be one more than the variation, here 2 + 1.
    EXPECT_EQ(chained.BambooLockLevel, 3);
}

TEST(LevelDataTest, RefusesWhatNoLevelCanBe) {
    const LogRecorder log;
    LevelData level;
    EXPECT_TRUE(TryParseLevelData(R"({"BoardsList":[{"UniqueTiles":1,"TilesList":[{"Id":1,"Position":{"x":-3,"y":0}}]}]})", level));
    EXPECT_EQ(level.BoardsList.at(0).TilesList.at(0).Position.x, -3);
    // The texts fail in different ways: a pile of two billion, a position at the largest int,
    // where adding a width would overflow, JSON that is cut off, and no text.
    for (const char* text : {R"({"BoardsList":[{"TilesList":[{"Stacked":true,"StackSize":2000000000}]}]})",
                             R"({"BoardsList":[{"TilesList":[{"Position":{"x":2147483647,"y":0}}]}]})", R"({"BoardsList":[{)", ""}) {
        EXPECT_FALSE(TryParseLevelData(text, level)) << text;
    }
    EXPECT_EQ(level.BoardsList.size(), 1u);
}

}  // namespace
}  // namespace vantrel
