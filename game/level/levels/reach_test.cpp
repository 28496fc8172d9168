#include "game/level/levels/reach.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"

namespace vantrel {
namespace {

using enum SpecialTileType;

struct Laid {
    SpecialTileType kind;
    Vec2i place;
    int variation = 0;
    std::vector<SpecialTileType> held = {};
};

/// Later tiles lie on top.
TileBoard BoardOf(const std::vector<Laid>& tiles) {
    SingleBoard board;
    for (const Laid& laid : tiles) {
        TileData tile = MakeTile(laid.kind);
        tile.Id = static_cast<int>(board.TilesList.size()) + 1;
        tile.Position = laid.place;
        tile.SpecialTileVariation = laid.variation;
        tile.GoodyBagTiles.clear();
        for (const SpecialTileType kind : laid.held) tile.GoodyBagTiles.push_back({kind, 1, 0});
        board.TilesList.push_back(tile);
    }
    Random random(1);
    return TileBoard(GameplayBoard(board, random));
}

TEST(ReachTest, FindsTilesThatCanNeverBeTaken) {
    const struct {
        const char* what;
        std::vector<Laid> tiles;
        size_t lost;
        std::vector<SpecialTileType> staying = {};
    } cases[] = {
        {"tiles on tiles", {{Undefined, {0, 0}}, {Undefined, {1, 0}}, {Chain, {1, 1}}}, 0},
        {"ice beside its fire", {{Fire, {0, 0}}, {Frozen, {4, 0}}}, 0},
        {"ice on its fire", {{Fire, {0, 0}}, {Frozen, {1, 0}}}, 2},
        {"ice on what lies on its fire", {{Fire, {0, 0}}, {Undefined, {1, 0}}, {Frozen, {2, 0}}}, 3},
        {"ice and a lock that wait for each other",
         {{Fire, {0, 0}}, {Lock, {0, 0}}, {Key, {4, 0}}, {Frozen, {4, 0}}},
         4},
        {"a key whose lock has another colour",
         {{Key, {0, 0}, 1}, {Undefined, {0, 0}}, {Lock, {4, 0}, 2}},
         2},
        {"two locks, and the higher one opens first",
         {{Key, {0, 0}}, {Lock, {4, 0}}, {Undefined, {6, 0}}, {Key, {6, 0}}, {Lock, {6, 0}}},
         4},
        {"a lock where a box puts its key", {{MagicBox, {0, 2}, 0, {Key, Undefined}}, {Lock, {0, 0}}}, 4},
        {"a tile there", {{MagicBox, {0, 2}, 0, {Undefined}}, {Undefined, {0, 0}}}, 0},
        {"boxes that wait for the one below",
         {{MagicBox, {0, 2}, 0, {Undefined}},
          {MagicBox, {1, 4}, 0, {Undefined}},
          {MagicBox, {1, 0}, 0, {Undefined}}},
         0},
        {"ice may leave a box before the fire", {{MagicBox, {0, 2}, 0, {Frozen, Fire}}}, 3},
        {"a bag lets out all at once", {{GoodyBag, {0, 2}, 0, {Frozen, Fire}}}, 0},
        {"a bag under ice whose fire it holds", {{GoodyBag, {0, 2}, 0, {Fire}}, {Frozen, {0, 2}}}, 3},
        {"a lantern that is patient enough", {{Undefined, {0, 0}}, {TickerBlockClock, {4, 0}, 1}}, 0},
        {"one that isn't", {{Undefined, {0, 0}}, {TickerBlockClock, {4, 0}, 2}}, 1},
        {"one that lies on the only tile", {{Undefined, {0, 0}}, {TickerBlockClock, {0, 0}}}, 2},
        {"glass is no move", {{Glass, {0, 0}}, {TickerBlockClock, {4, 0}, 1}}, 1},
        {"a night beside a lift with its lantern",
         {{Undefined, {0, 0}}, {Escalator, {4, 0}, 0, {TickerBlockClock}}, {TickerBlock, {6, 0}}},
         0},
        {"beside a belt, which carries it away",
         {{Undefined, {0, 4}}, {Conveyor, {0, 0}, 0, {TickerBlockClock}}, {TickerBlock, {6, 0}}},
         1},
        {"a lantern in a bag, with one that comes out after it",
         {{Undefined, {0, 0}}, {GoodyBag, {4, 0}, 0, {TickerBlockClock, Undefined}}},
         0},
        {"without", {{Undefined, {0, 0}}, {GoodyBag, {4, 0}, 0, {TickerBlockClock}}}, 1},
        {"in a box, which may give it last", {{MagicBox, {4, 2}, 0, {TickerBlockClock, Undefined}}}, 3},
        {"a curtain opens", {{Undefined, {0, 0}}, {Curtains, {0, 0}}}, 0},
        {"a curtain that stays",
         {{Undefined, {0, 0}}, {Curtains, {0, 0}}, {Undefined, {4, 0}}},
         2,
         {Curtains}},
        {"and hangs in front of a box",
         {{MagicBox, {0, 4}, 0, {Undefined}}, {Curtains, {0, 0}}, {Undefined, {4, 0}}},
         3,
         {Curtains}},
    };
    for (const auto& test : cases)
        EXPECT_EQ(FindOutOfReach(BoardOf(test.tiles), test.staying).size(), test.lost) << test.what;
}

TEST(ReachTest, LanternsBelongToTheNightTilesBesideThem) {
    const TileBoard board = BoardOf({{TickerBlockClock, {0, 0}, 3},
                                     {TickerBlock, {4, 0}},  // by way of the next one
                                     {TickerBlock, {2, 0}},
                                     {TickerBlock, {-2, -2}},  // at a corner only
                                     {TickerBlockClock, {6, 0}, 5},
                                     {TickerBlock, {6, 2}},
                                     {Undefined, {0, 2}}});
    std::vector<std::vector<int>> groups;
    for (const auto& group : BuildLockChains(board)) {
        groups.emplace_back();
        for (const TilePtr& tile : group) groups.back().push_back(tile->Id);
    }
    EXPECT_EQ(groups, (std::vector<std::vector<int>>{{1, 3, 2}, {5, 6}}));
}

}  // namespace
}  // namespace vantrel
