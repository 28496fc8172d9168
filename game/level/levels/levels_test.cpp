/*
 * Tests how drawn boards turn into boards in play and which levels are refused. The first group
 * checks layers, cover, piles and containers on boards built from lists of places; the next covers
 * reading and reordering levels; the last feeds small boards to the validation and compares its
 * messages. Most cases sit in tables that a loop runs through, and the random numbers start from
 * fixed seeds so that a failure can be repeated.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/base/random.h"
#include "framework/core/result.h"
#include "game/level/levels/tile_board.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

// All tiles get the same layer, so where two overlap, their order in the list decides which lies
// on top. Ids count up from 1 in that order, and the tests use them to name tiles.
SingleBoard BoardOf(const std::vector<Vec2i>& places, Vec2i size = {2, 2}) {
    SingleBoard board;
    for (const Vec2i place : places) {
        TileData tile;
        tile.Position = place;
        tile.TileSize = size;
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

// In these cases the top tile lies on layer 1 and each one below it three lower: three on one
// place give -5, -2, 1. Tiles side by side share a layer, so the four corners under a centre tile
// all lie on -2, and two that only touch both lie on 1.
TEST(TileBoardTest, LaysLaterTilesOnTop) {
    Random random(1);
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
    // Many small boards with sizes, places and layers at random, drawn closely enough that
    // overlaps are common. The board is then compared with the plainest possible rule, a test of
    // each pair.
    for (int round = 0; round < 3000; ++round) {
        SingleBoard board;
        for (int i = random.Range(1, 30); i > 0; --i) {
            TileData tile;
            tile.Position = {random.Range(-7, 6), random.Range(-9, 7)};
            tile.TileSize = random.Range(0, 5) == 0 ? BigTileSize : TileSize;
            tile.Layer = random.Range(0, 4);
            board.TilesList.push_back(tile);
        }
        const TileBoard tiles(GameplayBoard(board, random));
        // Later means later in the list of the board in play, not in the file, whose layers were
        // drawn without regard to the order of its tiles.
        for (size_t i = 0; i < tiles.Tiles().size(); ++i) {
            bool isCovered = false;
            for (size_t j = i + 1; j < tiles.Tiles().size(); ++j) {
                isCovered = isCovered || TileBoard::TileOverlaps(*tiles.Tiles()[i], *tiles.Tiles()[j]);
            }
            // Stops at the first mismatch, as thousands of rounds would otherwise repeat the same
            // failure; round and tile tell where to look.
            ASSERT_EQ(tiles.Tiles()[i]->State == TileItemState::Exposed, !isCovered)
                << "round " << round << ", tile " << i;
        }
    }
}

/// A pile keeps its layers, but what was drawn on it stays there whatever lies above.
TEST(TileBoardTest, LaysNothingIntoAPile) {
    Random random(1);
    // The pile of four and the three tiles on it make seven in play. The second tile covers the
    // pile fully, the other two cover half of it from either side.
    SingleBoard board = BoardOf({{0, 0}, {0, 0}, {-1, 0}, {1, 0}});
    board.TilesList[0].Stacked = true;
    board.TilesList[0].StackSize = 4;
    for (size_t i = 1; i < 4; ++i) board.TilesList[i].Layer = static_cast<int>(i);
    const TileBoard tiles(GameplayBoard(board, random));
    // Each tile must lie strictly above the one before it. The last is left out: at {1, 0} it only
    // touches the tile at {-1, 0}, two units away, so both may share a layer.
    for (size_t i = 1; i < tiles.Tiles().size() - 1; ++i)
        EXPECT_GT(tiles.Tiles()[i]->EffectiveLayer(), tiles.Tiles()[i - 1]->EffectiveLayer()) << i;
}

TEST(TileBoardTest, UncoversAndCoversAgain) {
    Random random(1);
    // Tile 2 covers half of tile 1, and tile 3 lies apart, so it must not turn up among the
    // changes.
    TileBoard board(GameplayBoard(BoardOf({{0, 0}, {1, 0}, {6, 0}}), random));
    std::vector<int> changed;
    const Subscription kept =
        board.OnItemStateChange.Add([&](GameplayTileData& tile) { changed.push_back(tile.Id); });
    // A copy of the pointer, so that the tile lives on after the board has let go of it and can be
    // put back.
    const TilePtr top = board.Tiles()[1];
    board.Remove(*top);
    board.RecalculateExposed();
    EXPECT_EQ(changed, std::vector<int>{1});
    board.Add(top, false);
    board.RecalculateExposed();
    // The list goes on from the first check: 1 from uncovering, then 1 for being covered again and
    // 2 for lying open.
    EXPECT_EQ(changed, (std::vector<int>{1, 1, 2})) << "the lower one is covered, the upper one lies open";
    // Tiles 2 and 3; tile 1 is covered once more.
    EXPECT_EQ(board.GetExposedOnly().size(), 2u);

    // This tile is not on the board and overlaps nothing there. The layer expected for it is one
    // above the smallest int, below that of any tile laid out.
    TilePtr apart = std::make_shared<GameplayTileData>(9, BoardOf({{-6, -6}}).TilesList[0], 0);
    EXPECT_EQ(board.GetTileLayer(*apart), -2147483647);
}

TEST(TileBoardTest, CoversAPileWithASingleTileOfItsHeight) {
    Random random(1);
    // Two overlapping tiles on one layer. The later one covers the earlier only if the earlier
    // belongs to a pile and the later does not; in the other three cases the earlier stays open.
    const struct {
        bool isPile, isOtherPile, isExposed;
    } cases[] = {{false, false, true}, {true, false, false}, {false, true, true}, {true, true, true}};
    for (const auto& [isPile, isOtherPile, isExposed] : cases) {
        TileBoard board(GameplayBoard(BoardOf({{0, 0}, {1, 0}}), random));
        // Set after the board was built, since laying out the tiles would have put the second
        // above the first.
        for (const TilePtr& tile : board.Tiles()) tile->Layer = 4;
        board.Tiles()[0]->Stacked = isPile;
        board.Tiles()[1]->Stacked = isOtherPile;
        board.RecalculateExposed();
        EXPECT_EQ(board.Tiles()[0]->State == TileItemState::Exposed, isExposed);
    }
}

/// Files may leave out the size of an ordinary tile.
TEST(TileBoardTest, LaysWhatComesBackOnTopWhateverTheFileSays) {
    Random random(1);
    // Both forms must behave alike: a size of zero in the file stands for the ordinary size, and
    // without that the two tiles would not overlap.
    for (const Vec2i size : {Vec2i{}, TileSize}) {
        TileBoard board(GameplayBoard(BoardOf({{0, 0}, {1, 0}}, size), random));
        const TilePtr lower = board.Tiles()[0];
        board.Remove(*lower);
        // The tile was the lower one, but on its return it goes to the end and on top. The other
        // has moved up to index 0 and is now the covered one.
        board.Add(lower, false);
        board.RecalculateExposed();
        EXPECT_EQ(lower->State, TileItemState::Exposed);
        EXPECT_EQ(board.Tiles()[0]->State, TileItemState::Unavailable);
    }
}

TEST(GameplayLevelTest, UnrollsPilesAndContainers) {
    Random random(1);
    // The four drawn tiles have the ids 1 to 4 and become, in this order, a pile, a bag, a
    // conveyor and a chained tile.
    SingleBoard board = BoardOf({{0, 0}, {4, 0}, {0, 4}, {-6, 0}});
    board.TilesList[0].Stacked = true;
    board.TilesList[0].StackSize = 3;
    board.TilesList[1].SpecialTileType = SpecialTileType::GoodyBag;
    board.TilesList[1].GoodyBagTiles = {
        {SpecialTileType::Key, 2, 1}, {SpecialTileType::Undefined, 3, 0}, {SpecialTileType::Reward, 1, 1}};
    board.TilesList[2].SpecialTileType = SpecialTileType::Conveyor;
    board.TilesList[2].TileSize = {8, 2};
    board.TilesList[2].GoodyBagTiles = {{SpecialTileType::Undefined, 4, 0}};
    board.TilesList[3].SpecialTileType = SpecialTileType::Chain;
    board.TilesList[3].SpecialTileVariation = 2;

    const GameplayBoard play(board, random);
    // Three tiles from the pile, the bag as one tile that keeps its content inside, the conveyor
    // with its four tiles, and the chained one: ten in all. The indices below rest on this order.
    ASSERT_EQ(play.TilesList.size(), 3u + 1 + 5 + 1);
    // Tiles unrolled from a pile get new ids, and the first follows the highest drawn one, which
    // is 4.
    EXPECT_EQ(play.TilesList[0]->Id, 5);
    EXPECT_EQ(play.TilesList[2]->StackLayer, 2);
    const std::vector<TilePtr>& held = play.TilesList[3]->GoodyBagTileDatas;
    // Two keys, three plain tiles and one reward.
    ASSERT_EQ(held.size(), 6u);
    const auto typeOf = [](const TilePtr& tile) { return tile->TileType; };
    EXPECT_EQ(std::ranges::count(held, 2, typeOf), 1) << "rewards match by their icon";
    std::set<SpecialTileType> first;
    // The same random source runs on, so each deal may differ. Half of the content is plain, so
    // twenty deals that all begin with the same type are very unlikely.
    for (int deal = 0; deal < 20; ++deal)
        first.insert(GameplayBoard(board, random).TilesList[3]->GoodyBagTileDatas[0]->SpecialTileType);
    EXPECT_GT(first.size(), 1u) << "nobody knows what a bag throws first";
    // The keys are inside the bag, so the count has to look into containers.
    EXPECT_EQ(play.GetSpecialTilesCount(SpecialTileType::Key), 2);
    std::vector<int> places;
    // Index 4 is the conveyor itself and 5 to 8 are its tiles. It is 8 wide and starts at 0, so
    // tiles of width 2 fill it from the right end: 6, 4, 2, 0.
    for (size_t i = 5; i < 9; ++i) places.push_back(play.TilesList[i]->Position.x);
    EXPECT_EQ(places, (std::vector<int>{6, 4, 2, 0}));
    const GameplayTileData& chained = *play.TilesList[9];
    // In play a chain is no type of its own but an effect on a plain tile, and its level is one
    // more than the variation in the file: 2 gives 3.
    EXPECT_TRUE(chained.IsPlain() && chained.HasSpecialTileEffect(SpecialTileEffect::Chain));
    EXPECT_EQ(chained.BambooLockLevel, 3);
}

TEST(LevelDataTest, RefusesImpossibleLevels) {
    const LogRecorder log;
    LevelData level;
    EXPECT_TRUE(TryParseLevelData(
        R"({"BoardsList":[{"UniqueTiles":1,"TilesList":[{"Id":1,"Position":{"x":-3,"y":0}}]}]})", level));
    // The text names few fields, so this also shows that the rest may be left out and that
    // negative places are read.
    EXPECT_EQ(level.BoardsList.at(0).TilesList.at(0).Position.x, -3);
    // Values at the edge of int that would overflow once something is added, such as the extent of
    // a tile to its place or new ids for a pile; a pile too large to unroll; a second board
    // without tiles; and texts that are cut off or hold no boards.
    for (const char* text :
         {R"({"BoardsList":[{"TilesList":[{"Stacked":true,"StackSize":2000000000}]}]})",
          R"({"BoardsList":[{"TilesList":[{"Position":{"x":2147483647,"y":0}}]}]})",
          R"({"BoardsList":[{"TilesList":[{"Position":{"x":0,"y":-2147483648}}]}]})",
          R"({"BoardsList":[{"TilesList":[{"Id":2147483647,"Stacked":true,"StackSize":2}]}]})",
          R"({"BoardsList":[{"TilesList":[{"SpecialTileType":18,"SpecialTileVariation":2147483647}]}]})",
          R"({"BoardsList":[{"TilesList":[{"Id":1}]},{}]})", "{}", R"({"BoardsList":[{)", ""}) {
        EXPECT_FALSE(TryParseLevelData(text, level)) << text;
    }
    // Still the one board read at the start: a refused text must leave the caller's level alone.
    EXPECT_EQ(level.BoardsList.size(), 1u);
}

// UniqueTiles only serves as a label here. The first two moves would leave the list and must fail
// without changing it; then 1, 2, 3 becomes 1, 3, 2 and at last 3, 1, 2.
TEST(LevelDataTest, MovesBoardsWithinTheLevel) {
    LevelData level;
    for (int icons = 1; icons <= 3; ++icons) level.BoardsList.emplace_back().UniqueTiles = icons;
    EXPECT_FALSE(level.MoveBoardLeft(0));
    EXPECT_FALSE(level.MoveBoardRight(2));
    EXPECT_TRUE(level.MoveBoardLeft(2));
    EXPECT_TRUE(level.MoveBoardRight(0));
    std::vector<int> order;
    for (const SingleBoard& board : level.BoardsList) order.push_back(board.UniqueTiles);
    EXPECT_EQ(order, (std::vector{3, 1, 2}));
}

// One tile that a case adds to the board. Layer and variation come last with defaults, so that a
// case can leave them out.
struct Placed {
    SpecialTileType kind;
    Vec2i place;
    int layer = 0, variation = 0;
};

/// Six plain tiles at the left edge, and what a case adds.
SingleBoard BoardWith(const std::vector<Placed>& placed) {
    // None of the six overlap, and their number is a multiple of 3, so the board is sound by
    // itself. The right column ends at x = -3, where a case can set a chain next to it.
    SingleBoard board = BoardOf({{-7, 0}, {-7, 2}, {-7, 4}, {-5, 0}, {-5, 2}, {-5, 4}});
    for (const Placed& added : placed) {
        TileData tile = BoardOf({added.place}).TilesList[0];
        tile.Id = static_cast<int>(board.TilesList.size()) + 1;
        tile.SpecialTileType = added.kind;
        tile.Layer = added.layer;
        tile.SpecialTileVariation = added.variation;
        // For an escalator the variation serves as the number of frozen tiles that it holds, as
        // the table has no other place for content.
        if (added.kind == SpecialTileType::Escalator)
            tile.GoodyBagTiles = {{SpecialTileType::Frozen, added.variation, 0}};
        board.TilesList.push_back(tile);
    }
    return board;
}

TEST(LevelValidationTest, TellsWhatIsWrongWithABoard) {
    using enum SpecialTileType;
    const std::vector<std::string> sound;
    // The cases add to the six tiles of BoardWith: one plain tile makes seven, which is no
    // multiple of 3. A clock with 5 is below the six tiles and passes, while 6 fails. Four jokers
    // need eight tiles with an icon, so six are too few, but three water tiles bring them to nine.
    const struct {
        std::vector<Placed> placed;
        std::vector<std::string> messages;
    } cases[] = {
        {{}, sound},
        {{{Undefined, {0, 0}}}, {"The number of tiles must be a multiple of 3."}},
        {{{Barrier, {0, 0}}, {Bomb, {2, 0}}, {Bomb, {4, 0}}, {Bomb, {4, 2}}}, sound},
        {{{Bomb, {0, 0}}, {Bomb, {2, 0}}, {Bomb, {4, 0}}, {Barrier, {1, 0}, 1}},
         {"Mallets are under the Barrier"}},
        {{{Barrier, {0, 0}}}, {"Barrier is configured without Mallets"}},
        // What others carry or hold lies on it as well.
        {{{Fire, {0, 0}}, {Fire, {2, 0}}, {Fire, {4, 0}}, {Escalator, {1, 0}, 1, 3}},
         {"Fire tile can't be under the Frozen."}},
        // Keys lie under plain tiles, and never under a lock that they open.
        {{{Key, {0, 0}}, {Undefined, {0, 0}, 1}, {Undefined, {0, 4}}, {Undefined, {2, 4}}, {Lock, {4, 0}}},
         sound},
        {{{Key, {0, 0}, 0, 1},
          {Lock, {0, 0}, 1, 1},
          {Key, {4, 0}, 0, 2},
          {Undefined, {4, 0}, 1},
          {Undefined, {0, 4}},
          {Undefined, {2, 4}},
          {Lock, {4, 4}, 0, 2}},
         {"All Keys are inaccessible (e.g. all Keys are under the Locks)."}},
        // A chain needs neighbours along an edge; those at its corners do not help.
        {{{Chain, {-3, 2}, 0, 0}, {Undefined, {2, 2}}, {Undefined, {4, 2}}}, sound},
        {{{Chain, {-3, 6}, 0, 0}, {Undefined, {2, 2}}, {Undefined, {4, 2}}},
         {"Chain doesn't have enough adjacent tiles to unlock"}},
        // A lock on a fire, and its key under the ice.
        {{{Fire, {0, 0}},
          {Fire, {2, 0}},
          {Fire, {4, 0}},
          {Lock, {0, 0}, 1},
          {Key, {0, 4}},
          {Frozen, {0, 4}, 1},
          {Frozen, {2, 4}},
          {Frozen, {4, 4}}},
         {"Fire tile can't be under the Frozen.",
          "All Keys are inaccessible (e.g. all Keys are under the Locks)."}},
        {{{TickerBlockClock, {0, 0}, 0, 5}, {TickerBlock, {2, 0}}, {TickerBlock, {4, 0}}}, sound},
        {{{TickerBlockClock, {0, 0}, 0, 6}}, {"Counter lock requires more tile than available on the board"}},
        {{{TickerBlockClock, {0, 0}, 0, 5}, {TickerBlock, {4, 0}}},
         {"Counter lock must be connected to the clock tile"}},
        // A joker goes with two tiles that have an icon, whatever lies on these.
        {{{Joker, {0, 0}}, {Joker, {2, 0}}, {Joker, {4, 0}}, {Joker, {0, 4}}}, {"Too many jokers."}},
        {{{Joker, {0, 0}},
          {Joker, {2, 0}},
          {Joker, {4, 0}},
          {Joker, {0, 4}},
          {Water, {2, 4}},
          {Water, {4, 4}},
          {Water, {0, 6}}},
         sound},
        {{{GoodyBag, {0, 0}}, {Joker, {2, 0}}, {Time, {4, 0}}},
         {"Time tiles count must be multiple of 3.", "Goody bags cannot be empty"}},
    };
    for (const auto& [placed, messages] : cases) {
        LevelData level;
        level.BoardsList = {BoardWith(placed)};
        std::vector<std::string> expected = messages;
        // The level adds the number of the board behind the messages of a faulty one.
        if (!messages.empty()) expected.push_back("Board numbed 1");
        const Result result = level.Validate();
        // Compares the whole list in order, so a case also proves that no other rule objects. A
        // new rule or a new order in the validation can therefore break cases that seem unrelated.
        EXPECT_EQ(result.Messages(), expected);
        EXPECT_EQ(result.Success(), messages.empty());
    }
}

/// What a board's containers hold counts like what lies open.
TEST(LevelValidationTest, TellsWhatContainersMustNotHold) {
    using enum SpecialTileType;
    // Fifteen hammers are a multiple of 3, so only the upper limit stops them. The stones and
    // ropes pass all separate rules and are caught by the search for unreachable tiles, which runs
    // last. An empty message stands for a board that passes.
    const struct {
        SpecialTileType container;
        std::vector<GoodyBagTiles> held;
        std::string message;
    } cases[] = {
        {Conveyor, {{Key, 1, 2}, {Undefined, 3, 0}}, ""},
        {Escalator, {{Key, 1, 2}, {Undefined, 3, 0}}, ""},
        {GoodyBag, {{Hammer, 15, 0}}, "Too many hammers: their stones leave no room for three tiles."},
        {GoodyBag, {{Yin, 1, 0}}, "Yin and Yang come in pairs."},
        {GoodyBag, {{Stone, 3, 0}}, "Some tiles can never be reached: Stone"},
        {MagicBox, {{Connected, 3, 0}}, "Some tiles can never be reached: Magic box, Rope"},
    };
    for (const auto& [container, held, message] : cases) {
        LevelData level;
        // The lock matches the key of variation 2 in the first two cases.
        level.BoardsList = {BoardWith({{Lock, {5, 5}, 0, 2}})};
        // The lock was added last, so this takes it away again where no key is held; otherwise the
        // mismatch of locks and keys would be reported first.
        if (held[0].SpecialTileType != Key) level.BoardsList[0].TilesList.pop_back();
        TileData& tile = level.BoardsList[0].TilesList.emplace_back(MakeTile(container));
        tile.GoodyBagTiles = held;
        const Result result = level.Validate();
        // Only the first message counts here, unlike in the table above, and the number of the
        // board behind it is ignored.
        EXPECT_EQ(result.Messages().empty() ? "" : result.Messages()[0], message);
    }
}

/// Two lengths of cloth, behind which the second three may lie.
TEST(LevelValidationTest, KnowsWhetherACurtainCanBeOpened) {
    // With the icons 1, 2, the three open tiles of icon 1 roll up the lower half. That frees {0,
    // 0}, whose tiles match the second icon, but not {0, 2}, which stays behind the cloth that
    // waits for it. Showing icon 1 twice would take six such tiles. Icon 7 lies on no tile, so it
    // is left to the deal.
    const struct {
        const char* what;
        std::vector<int> icons;
        Vec2i hidden;  ///< where the tiles with the icon 2 lie
        bool canOpen;
    } cases[] = {{"icons that the game chooses", {}, {0, 2}, true},
                 {"in front", {1, 2}, {4, 0}, true},
                 {"behind the lower half, which opens first", {1, 2}, {0, 0}, true},
                 {"behind the upper half", {1, 2}, {0, 2}, false},
                 {"one icon twice, and three tiles", {1, 1}, {4, 0}, false},
                 {"an icon that no tile has", {1, 7}, {4, 0}, true}};
    for (const auto& test : cases) {
        LevelData level;
        level.BoardsList = {BoardOf({{-7, 0}, {-7, 2}, {-7, 4}, test.hidden, test.hidden, test.hidden})};
        std::vector<TileData>& tiles = level.BoardsList[0].TilesList;
        for (size_t i = 0; i < tiles.size(); ++i) {
            // Rising layers stack the three tiles on the hidden place, and the 9 of the curtain
            // puts it above all of them.
            tiles[i].Layer = static_cast<int>(i);
            tiles[i].IconIndex = i < 3 ? 1 : 2;
        }
        TileData& curtain = tiles.emplace_back(MakeTile(SpecialTileType::Curtains));
        curtain.Id = curtain.Layer = 9;
        curtain.CurtainIconIndices = test.icons;
        EXPECT_EQ(level.Validate().Success(), test.canOpen) << test.what;
    }
}

TEST(LevelValidationTest, CountsWaterThatCanBeTaken) {
    SingleBoard board = BoardWith({});
    // Water as an effect on plain tiles must count like tiles of that type. All six lie open,
    // which is two over the limit.
    for (TileData& tile : board.TilesList) tile.SpecialEffects = {SpecialTileEffect::Water};
    LevelData level;
    level.BoardsList = {board};
    EXPECT_EQ(level.Validate().Messages().at(0), "We can't have more then 4 exposed water tiles");
    // A chained tile does not count as water that can be taken, so four remain, just within the
    // limit. The chain is only an effect here, so the rule about neighbours of chain tiles does
    // not apply.
    for (size_t i : {0u, 1u})
        level.BoardsList[0].TilesList[i].SpecialEffects.push_back(SpecialTileEffect::Chain);
    EXPECT_TRUE(level.Validate().Success());
}

TEST(LevelValidationTest, StopsAtTheFirstFaultyBoard) {
    LevelData level;
    EXPECT_TRUE(level.Validate().Success());
    // Boards two and three are both empty, but only the second may be reported.
    level.BoardsList = {BoardWith({}), SingleBoard(), SingleBoard()};
    EXPECT_EQ(level.Validate().Messages(),
              (std::vector<std::string>{"Sub-level can't have 0 tiles.", "Board numbed 2"}));
    // Rewards alone are enough for a board that deals no tiles. They lie side by side at x = 2, 4
    // and 6, so none covers another.
    for (int kind = 1; kind <= 3; ++kind) {
        TileData reward = BoardOf({{2 * kind, 0}}).TilesList[0];
        reward.SpecialTileType = SpecialTileType::Reward;
        level.BoardsList[1].TilesList.push_back(reward);
    }
    // The third board is still empty and would now be the first faulty one.
    level.BoardsList.pop_back();
    EXPECT_TRUE(level.Validate().Success());
}

}  // namespace
}  // namespace vantrel
