#include "game/level/special/move_rules.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "game/level/special/special_rules.h"

namespace vantrel {
namespace {

using Kind = SpecialTileType;

/// Tiles that do not touch each other, numbered from 1.
TileBoard MakeBoard(const std::vector<Kind>& kinds, int variation = 0) {
    SingleBoard board;
    for (const Kind kind : kinds) {
        TileData& tile = board.TilesList.emplace_back();
        tile.Id = static_cast<int>(board.TilesList.size());
        tile.Position = {4 * tile.Id, 0};
        tile.SpecialTileType = kind;
        tile.SpecialTileVariation = variation;
        tile.IsFixed = kind != Kind::Undefined;
    }
    Random random(1);
    return TileBoard(GameplayBoard(board, random));
}

/// A belt or an escalator alone, which carries so many tiles.
TileBoard MakeCarrier(Kind kind, Vec2i size, int carried,
                      ConveyorMoveDirection direction = ConveyorMoveDirection::Right) {
    SingleBoard board;
    TileData& tile = board.TilesList.emplace_back();
    tile.Id = 1;
    tile.TileSize = size;
    tile.SpecialTileType = kind;
    tile.ConveyorMoveDirection = direction;
    tile.ConveyorOrientation =
        size.x > size.y ? ConveyorOrientation::Horizontal : ConveyorOrientation::Vertical;
    tile.GoodyBagTiles = {{Kind::Undefined, carried, 0}};
    Random random(1);
    return TileBoard(GameplayBoard(board, random));
}

TilePtr Find(const TileBoard& board, int id) {
    for (const TilePtr& tile : board.Tiles()) {
        if (tile->Id == id) return tile;
    }
    return nullptr;
}

std::vector<int> OpenTiles(const TileBoard& board) {
    std::vector<int> ids;
    for (const TilePtr& tile : board.GetExposedOnly()) {
        if (tile->IsMember()) ids.push_back(tile->Id);
    }
    return ids;
}

void Take(TileBoard& board, int id) {
    const TilePtr tile = Find(board, id);
    board.Remove(*tile);
    board.RecalculateExposed();
}

TEST(MoveRulesTest, JumpingTilesTurnUnlessNothingCouldBeTaken) {
    const struct {
        const char* what;
        std::vector<Kind> kinds;
        std::vector<bool> before, after;  ///< which of them can be taken
    } cases[] = {
        {"beside another tile", {Kind::Undefined, Kind::Jumping}, {true, true}, {true, false}},
        {"both ways", {Kind::Jumping, Kind::Jumping}, {true, false}, {false, true}},
        {"the last ones to be had", {Kind::Jumping, Kind::Jumping}, {true, true}, {true, true}},
        {"nothing to be had", {Kind::Jumping, Kind::Barrier}, {false, false}, {true, false}},
    };
    for (const auto& test : cases) {
        TileBoard board = MakeBoard(test.kinds);
        const std::vector<TilePtr> tiles = board.Tiles();
        for (size_t i = 0; i < tiles.size(); ++i) tiles[i]->Revealed = test.before[i];
        ProcessJumpingTiles(board, tiles);
        for (size_t i = 0; i < tiles.size(); ++i)
            EXPECT_EQ(CanBeTaken(*tiles[i]), test.after[i]) << test.what << ", tile " << i;
    }
}

TEST(MoveRulesTest, BombsCountWhatLayOpenAndFree) {
    TileBoard board = MakeBoard({Kind::TickingBomb, Kind::TickingBomb, Kind::TickingBomb}, 2);
    const std::vector<TilePtr> tiles = board.Tiles();
    tiles[1]->SpecialEffects.push_back(SpecialTileEffect::Frozen);
    for (int move = 0; move < 3; ++move) ProcessTickingTiles({tiles[0], tiles[1]});
    EXPECT_EQ(tiles[0]->TickingBombTaps, 0);
    EXPECT_EQ(tiles[1]->TickingBombTaps, 2) << "it is frozen";
    EXPECT_EQ(tiles[2]->TickingBombTaps, 2) << "the move has uncovered it";
}

TEST(MoveRulesTest, WaterDriesWithTheFourthMove) {
    const TileBoard board = MakeBoard({Kind::Water});
    const TilePtr tile = board.Tiles()[0];
    for (int move = 1; move <= 4; ++move) {
        EXPECT_TRUE(tile->HasEffect(SpecialTileEffect::Water)) << move;
        ProcessWaterTiles({tile});
    }
    EXPECT_FALSE(tile->HasEffect(SpecialTileEffect::Water));
}

TEST(MoveRulesTest, IconsWanderUntilAllAreAlike) {
    TileBoard board = MakeBoard({Kind::Switching, Kind::Undefined, Kind::Switching, Kind::Switching});
    const std::vector<TilePtr> tiles = board.Tiles();
    for (size_t i = 0; i < 4; ++i) tiles[i]->TileType = static_cast<TileType>(i + 1);
    ProcessSwitchingTiles(board);
    EXPECT_EQ(tiles[0]->TileType, 4);
    EXPECT_EQ(tiles[1]->TileType, 2);
    EXPECT_EQ(tiles[2]->TileType, 1);
    EXPECT_EQ(tiles[3]->TileType, 3);
    Take(board, 1);
    tiles[2]->TileType = tiles[3]->TileType;
    ProcessSwitchingTiles(board);
    EXPECT_TRUE(tiles[2]->IsPlain() && tiles[3]->IsPlain());
    EXPECT_FALSE(tiles[2]->IsFixed);
}

TEST(MoveRulesTest, BeltsBringTheNextTileAndLeaveEmpty) {
    for (const auto& [size, direction, first] :
         {std::tuple(Vec2i{4, 2}, ConveyorMoveDirection::Right, Vec2i{2, 0}),
          std::tuple(Vec2i{4, 2}, ConveyorMoveDirection::Left, Vec2i{0, 0}),
          std::tuple(Vec2i{2, 4}, ConveyorMoveDirection::Up, Vec2i{0, 2})}) {
        TileBoard board = MakeCarrier(Kind::Conveyor, size, 4, direction);
        EXPECT_EQ(OpenTiles(board), (std::vector<int>{2, 3}));
        EXPECT_EQ(Find(board, 2)->Position, first);
        Take(board, 2);
        EXPECT_EQ(OpenTiles(board), (std::vector<int>{3, 4}));
        EXPECT_EQ(Find(board, 3)->Position, first);
        for (const int id : {4, 3, 5}) Take(board, id);
        EXPECT_TRUE(board.IsEmpty());
    }
}

TEST(MoveRulesTest, EscalatorsOfferAnotherTileWithEveryMove) {
    TileBoard board = MakeCarrier(Kind::Escalator, {2, 4}, 3);
    const std::vector<int> ids = board.Tiles()[0]->CarriedTiles;  // from below
    TileData elsewhere;
    elsewhere.Position = {8, 8};
    const GameplayTileData taken(9, elsewhere, 0);
    for (const size_t top : {2, 1, 0, 2}) {
        EXPECT_EQ(OpenTiles(board), std::vector<int>{ids[top]});
        ProcessEscalators(board, taken);
    }
    const TilePtr top = Find(board, ids[1]);
    Take(board, ids[1]);
    ProcessEscalators(board, *top);
    EXPECT_EQ(OpenTiles(board), std::vector<int>{ids[0]}) << "its own tile was the move";
    Take(board, ids[0]);
    Take(board, ids[2]);
    EXPECT_TRUE(board.IsEmpty());
}

TEST(MoveRulesTest, RopesPullWhatMatchesFirst) {
    TileBoard board = MakeBoard({Kind::Undefined, Kind::Undefined, Kind::Undefined, Kind::Undefined});
    const std::vector<TilePtr> tiles = board.Tiles();
    for (const size_t i : {1, 2}) tiles[i]->Connections = {1};
    for (size_t i = 0; i < 4; ++i) tiles[i]->TileType = i == 1 ? 5 : 6;
    std::vector<TilePtr> waiting = board.FindConnected(*tiles[0]);
    EXPECT_EQ(waiting, (std::vector<TilePtr>{tiles[1], tiles[2]}));
    tiles[0]->State = TileItemState::Matching;
    EXPECT_EQ(TakeNextConnected(waiting, {tiles[0]}), tiles[2]);
    EXPECT_EQ(TakeNextConnected(waiting, {tiles[0]}), tiles[1]);
    EXPECT_EQ(TakeNextConnected(waiting, {tiles[0]}), nullptr);
}

}  // namespace
}  // namespace vantrel
