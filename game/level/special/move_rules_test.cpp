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
        {"beside a bag that can be opened", {Kind::Jumping, Kind::GoodyBag}, {true, false}, {false, false}},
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

TEST(MoveRulesTest, BombsStopAtNothing) {
    TileBoard board = MakeBoard({Kind::TickingBomb, Kind::TickingBomb}, 2);
    const std::vector<TilePtr> tiles = board.Tiles();
    for (int move = 0; move < 3; ++move) ProcessTickingTiles({tiles[0]});
    EXPECT_EQ(tiles[0]->TickingBombTaps, 0);
    EXPECT_EQ(tiles[1]->TickingBombTaps, 2);
}

/// Whoever counts moves asks for those that lay open before: none of them has become free with this one.
TEST(MoveRulesTest, AMoveTellsHowTheBoardWas) {
    TileBoard board =
        MakeBoard({Kind::Undefined, Kind::Chain, Kind::Undefined, Kind::Undefined, Kind::Undefined});
    const std::vector<TilePtr> tiles = board.Tiles();
    tiles[1]->Position = {6, 0};  // beside the first one
    tiles[2]->Connections = {1};  // which pulls the third one
    tiles[3]->Connections = {3};  // and that the fourth
    const Move move = board.MoveWith(*tiles[0]);
    EXPECT_EQ(move.open, std::vector{tiles[4]});
    EXPECT_EQ(move.beside, std::vector{tiles[1]});
    EXPECT_EQ(move.tied, std::vector{tiles[2]});

    board.Remove(*tiles[0]);
    EXPECT_TRUE(tiles[2]->Connections.empty()) << "nobody is tied to a tile that was taken";
    const GameplayTileData joker(-1, TileData{}, 0);
    EXPECT_TRUE(board.MoveWith(joker).beside.empty()) << "it has come out of nowhere";
    EXPECT_EQ(board.MoveWith(joker).open.size(), 3u);
}

TEST(MoveRulesTest, WaterDriesWithTheFourthMove) {
    const TileBoard board = MakeBoard({Kind::Water});
    const TilePtr tile = board.Tiles()[0];
    for (int move = 1; move <= 4; ++move) {
        EXPECT_TRUE(tile->HasSpecialTileEffect(SpecialTileEffect::Water)) << move;
        TryUpdateWaterTiles({tile});
    }
    EXPECT_FALSE(tile->HasSpecialTileEffect(SpecialTileEffect::Water));
}

TEST(MoveRulesTest, IconsWanderUntilAllAreAlike) {
    TileBoard board = MakeBoard({Kind::Switching, Kind::Undefined, Kind::Switching, Kind::Switching});
    const std::vector<TilePtr> tiles = board.Tiles();
    for (size_t i = 0; i < 4; ++i) tiles[i]->TileType = static_cast<TileType>(i + 1);
    ProcessSwitching(board);
    EXPECT_EQ(tiles[0]->TileType, 4);
    EXPECT_EQ(tiles[1]->TileType, 2);
    EXPECT_EQ(tiles[2]->TileType, 1);
    EXPECT_EQ(tiles[3]->TileType, 3);
    Take(board, 1);
    tiles[2]->TileType = tiles[3]->TileType;
    ProcessSwitching(board);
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
    for (const size_t top : {2, 1, 0, 2}) {
        EXPECT_EQ(OpenTiles(board), std::vector<int>{ids[top]});
        ProcessEscalators(board, {});
    }
    Take(board, ids[1]);
    ProcessEscalators(board, {board.Tiles()[0]->Position});
    EXPECT_EQ(OpenTiles(board), std::vector<int>{ids[0]}) << "its own tile was the move";
    Take(board, ids[0]);
    Take(board, ids[2]);
    EXPECT_TRUE(board.IsEmpty());
}

TEST(MoveRulesTest, AWholeEscalatorIsANeighbour) {
    SingleBoard board;
    TileData& escalator = board.TilesList.emplace_back(MakeTile(Kind::Escalator));
    escalator.Id = 1;
    for (const int row : {0, 2}) {
        TileData& tile = board.TilesList.emplace_back(MakeTile(Kind::Undefined));
        tile.Position = {2, row};
        tile.Id = 2 + row;
    }
    Random random(1);
    const TileBoard tiles(GameplayBoard(board, random));
    const TilePtr offered = Find(tiles, OpenTiles(tiles)[0]);
    EXPECT_EQ(tiles.MoveWith(*offered).beside, (std::vector{Find(tiles, 2), Find(tiles, 4)}));
}

TEST(MoveRulesTest, RopesPullWhatMatchesFirst) {
    TileBoard board = MakeBoard({Kind::Undefined, Kind::Undefined, Kind::Undefined, Kind::Undefined});
    const std::vector<TilePtr> tiles = board.Tiles();
    for (const size_t i : {1, 2}) tiles[i]->Connections = {1};
    for (size_t i = 0; i < 4; ++i) tiles[i]->TileType = i == 1 ? 5 : 6;
    std::vector<TilePtr> waiting = board.FindConnected(*tiles[0]);
    EXPECT_EQ(waiting, (std::vector<TilePtr>{tiles[1], tiles[2]}));
    tiles[0]->State = TileItemState::Matching;
    EXPECT_EQ(GetNextTileToPull(waiting, {tiles[0]}), tiles[2]);
    EXPECT_EQ(GetNextTileToPull(waiting, {tiles[0]}), tiles[1]);
    EXPECT_EQ(GetNextTileToPull(waiting, {tiles[0]}), nullptr);
}

}  // namespace
}  // namespace vantrel
