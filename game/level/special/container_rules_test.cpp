#include "game/level/special/container_rules.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "game/level/levels/reach.h"

namespace vantrel {
namespace {

using Kind = SpecialTileType;

struct Placed {
    Vec2i position;
    Kind kind = Kind::Undefined;
    int held = 0;
};

TileBoard Lay(const std::vector<Placed>& tiles) {
    SingleBoard board;
    for (const Placed& placed : tiles) {
        TileData tile;
        tile.Id = static_cast<int>(board.TilesList.size()) + 1;
        tile.Position = placed.position;
        tile.TileSize = TileSize;
        tile.SpecialTileType = placed.kind;
        if (placed.held > 0) tile.GoodyBagTiles = {{Kind::Undefined, placed.held, 0}};
        board.TilesList.push_back(tile);
    }
    Random random(1);
    return TileBoard(GameplayBoard(board, random));
}

TEST(ContainerRulesTest, BagsThrowTheirTilesWhereThereIsRoom) {
    std::vector<Placed> walled{{{-1, -1}, Kind::GoodyBag, 3}};
    for (int x = -7; x < 7; x += 2) {
        for (int y = -9; y < 7; y += 2) {
            if (Vec2i{x, y} != Vec2i{-1, -1}) walled.push_back({{x, y}, Kind::Barrier});
        }
    }
    const struct {
        const char* what;
        std::vector<Placed> tiles;  ///< the first one is the bag
        bool isRoomy;
    } cases[] = {{"alone", {{{0, 0}, Kind::GoodyBag, 3}}, true},
                 {"in a corner", {{{-7, -9}, Kind::GoodyBag, 3}}, true},
                 {"on tiles", {{{0, 0}, Kind::GoodyBag, 3}, {{2, 0}}, {{-2, 0}}, {{0, 2}}}, true},
                 {"beside a gong", {{{0, 0}, Kind::GoodyBag, 3}, {{2, 0}, Kind::Barrier}}, true},
                 {"walled in", walled, false}};
    for (const auto& test : cases) {
        for (uint64_t seed = 1; seed <= 50; ++seed) {
            TileBoard board = Lay(test.tiles);
            Random random(seed);
            const TilePtr bag = board.Tiles()[0];
            ASSERT_TRUE(CanOpenBag(*bag)) << test.what;
            const std::vector<TilePtr> thrown = UnpackGoodyBag(board, bag, random);
            board.RecalculateExposed();
            ASSERT_EQ(thrown.size(), 3u) << test.what;
            EXPECT_EQ(board.Tiles().size(), test.tiles.size() + 2) << test.what;
            for (size_t i = 0; i < thrown.size(); ++i) {
                const Vec2i cell = thrown[i]->Position, way = cell - bag->Position;
                EXPECT_TRUE(cell.x >= -7 && cell.x <= 5 && cell.y >= -9 && cell.y <= 6) << test.what;
                EXPECT_TRUE(std::abs(way.x) <= 5 && std::abs(way.y) <= 5) << test.what;
                EXPECT_EQ(way != Vec2i{}, test.isRoomy) << test.what;
                if (!test.isRoomy) continue;
                EXPECT_EQ(thrown[i]->State, TileItemState::Exposed) << test.what;
                for (const TilePtr& other : board.Tiles()) {
                    const bool isForbidden = other->SpecialTileType == Kind::Barrier;
                    EXPECT_FALSE(isForbidden && TileBoard::TileOverlaps(*other, *thrown[i])) << test.what;
                }
            }
        }
    }
}

/// Ice never lands on the fires that melt it, nor a lock on its key.
TEST(ContainerRulesTest, BagsCoverNothingThatTheirTilesWaitFor) {
    const struct {
        Kind thrown;
        int count;
        Kind wanted;
    } cases[] = {{Kind::Frozen, 3, Kind::Fire}, {Kind::Lock, 1, Kind::Key}, {Kind::Barrier, 1, Kind::Bomb}};
    for (const auto& [kind, count, wanted] : cases) {
        for (uint64_t seed = 1; seed <= 50; ++seed) {
            TileBoard board = Lay({{{0, 0}, Kind::GoodyBag, count},
                                   {{3, 0}, wanted},
                                   {{-3, 0}},
                                   {{0, 3}},
                                   {{4, 0}},
                                   {{0, -3}}});
            const TilePtr bag = board.Tiles()[0];
            for (const TilePtr& held : bag->GoodyBagTileDatas) {
                if (kind == Kind::Frozen)
                    held->SpecialEffects = {SpecialTileEffect::Frozen};
                else
                    held->SpecialTileType = kind;
            }
            Random random(seed);
            UnpackGoodyBag(board, bag, random);
            EXPECT_TRUE(FindOutOfReach(board).empty()) << KindOf(kind).Name << ", throw " << seed;
        }
    }
}

/// The player has uncovered the keys already. Any of them opens the first lock, which may therefore lie on
/// another one; and then none is left for the second.
TEST(ContainerRulesTest, BagsLeaveAKeyForEachOfTheirLocks) {
    for (const int locks : {2, 3}) {
        for (uint64_t seed = 1; seed <= 100; ++seed) {
            std::vector<Placed> tiles{{{0, 0}, Kind::GoodyBag, locks}, {{-4, 0}}};
            for (int y = -3; y < 3 * locks - 3; y += 3) {
                tiles.push_back({{2, y}, Kind::Key});
                tiles.push_back({{2, y}});
            }
            TileBoard board = Lay(tiles);
            for (const TilePtr& tile : std::vector<TilePtr>(board.Tiles())) {
                if (tile->IsPlain()) board.Remove(*tile);
            }
            const TilePtr bag = board.Tiles()[0];
            for (const TilePtr& held : bag->GoodyBagTileDatas) held->SpecialTileType = Kind::Lock;
            Random random(seed);
            UnpackGoodyBag(board, bag, random);
            EXPECT_TRUE(FindOutOfReach(board).empty()) << locks << " locks, throw " << seed;
        }
    }
}

TEST(ContainerRulesTest, BoxesDealOneTileAtATime) {
    Random random(1);
    TileBoard board = Lay({{{0, 0}, Kind::MagicBox, 2}, {{0, 1}}});
    const TilePtr box = board.Tiles()[0], cover = board.Tiles()[1];
    const auto take = [&](const TilePtr& tile) {
        board.Remove(*tile);
        board.RecalculateExposed();
    };
    EXPECT_FALSE(ReleaseTile(board, *box, random)) << "it is covered";
    take(cover);
    box->SpecialEffects = {SpecialTileEffect::Frozen};
    EXPECT_FALSE(ReleaseTile(board, *box, random)) << "it is frozen";
    box->SpecialEffects.clear();
    const TilePtr first = ReleaseTile(board, *box, random);
    ASSERT_TRUE(first);
    board.RecalculateExposed();
    EXPECT_EQ(first->Position, (Vec2i{0, -2}));
    EXPECT_EQ(first->State, TileItemState::Exposed);
    EXPECT_FALSE(ReleaseTile(board, *box, random)) << "the first one is still there";
    take(first);
    const TilePtr second = ReleaseTile(board, *box, random);
    ASSERT_TRUE(second);
    take(second);
    EXPECT_FALSE(ReleaseTile(board, *box, random)) << "it is empty";
}

TEST(ContainerRulesTest, WhatABoxCoversDoesNotBlockItsWay) {
    Random random(1);
    TileBoard covered = Lay({{{0, -1}}, {{0, 0}, Kind::MagicBox, 1}});
    EXPECT_TRUE(ReleaseTile(covered, *covered.Tiles()[1], random));
    TileBoard blocked = Lay({{{0, -2}}, {{0, 0}, Kind::MagicBox, 1}});
    EXPECT_FALSE(ReleaseTile(blocked, *blocked.Tiles()[1], random));
}

}  // namespace
}  // namespace vantrel
