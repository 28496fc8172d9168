#include "game/level/special/special_rules.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"

namespace vantrel {
namespace {

struct TileSpec {
    Vec2i position;
    int layer = 0;
    SpecialTileType kind{};
    int variation = 0;
};

/// A board of these tiles, numbered from 1. Later ones lie on top.
TileBoard MakeBoard(const std::vector<TileSpec>& specs) {
    SingleBoard board;
    for (const TileSpec& spec : specs) {
        TileData& tile = board.TilesList.emplace_back();
        tile.Id = static_cast<int>(board.TilesList.size());
        tile.Position = spec.position;
        tile.Layer = spec.layer;
        tile.SpecialTileType = spec.kind;
        tile.SpecialTileVariation = spec.variation;
        tile.IsFixed = spec.kind != SpecialTileType::Undefined;
        if (spec.kind == SpecialTileType::MagicBox)
            tile.GoodyBagTiles = {{SpecialTileType::Undefined, spec.variation, 0}};
    }
    Random random(1);
    return TileBoard(GameplayBoard(board, random));
}

TilePtr FindTile(const TileBoard& board, int id) {
    for (const TilePtr& tile : board.Tiles()) {
        if (tile->Id == id) return tile;
    }
    return nullptr;
}

/// Takes a tile off the board, as a touch does.
TilePtr TakeAway(TileBoard& board, int id) {
    for (const TilePtr& found : board.Tiles()) {
        if (found->Id != id) continue;
        const TilePtr tile = found;
        board.Remove(*tile);
        board.RecalculateExposed();
        return tile;
    }
    return nullptr;
}

TEST(SpecialRulesTest, ChainsBreakBesideTakenTiles) {
    constexpr auto chain = SpecialTileType::Chain;
    const TileSpec rest{{6, 6}};  // something else that is left
    const struct {
        const char* what;
        std::vector<TileSpec> tiles;  ///< the first is chained, the second is taken
        int level;                    ///< that its chain has afterwards
    } cases[] = {
        {"beside", {{{0, 0}, 0, chain}, {{2, 0}}, rest}, 0},
        {"beside, tied twice", {{{0, 0}, 0, chain, 1}, {{2, 0}}, rest}, 1},
        {"beside by half a tile", {{{0, 0}, 0, chain}, {{2, 1}}, rest}, 0},
        {"at a corner", {{{0, 0}, 0, chain}, {{2, 2}}, rest}, 1},
        {"apart", {{{0, 0}, 0, chain}, {{4, 0}}, rest}, 1},
        {"only chains left", {{{0, 0}, 0, chain, 1}, {{4, 0}}}, 0},
    };
    for (const auto& test : cases) {
        TileBoard board = MakeBoard(test.tiles);
        const TilePtr chained = board.Tiles()[0];
        EXPECT_FALSE(CanBeTaken(*chained)) << test.what;
        const Move move = board.MoveWith(*FindTile(board, 2));
        ProcessChains(board, *TakeAway(board, 2), move.beside);
        EXPECT_EQ(chained->BambooLockLevel, test.level) << test.what;
        EXPECT_EQ(CanBeTaken(*chained), test.level == 0) << test.what;
        EXPECT_EQ(chained->IsFixed, test.level > 0) << test.what;
    }
}

TEST(SpecialRulesTest, NothingKeepsABoardFromEnding) {
    using enum SpecialTileType;
    const struct {
        const char* what;
        std::vector<TileSpec> tiles;
        bool canGoOn;
        size_t held, inTheWay;
    } cases[] = {
        {"a plain tile", {{{0, 0}}, {{4, 0}, 0, Barrier}}, true, 0, 1},
        {"a bag to open", {{{0, 0}, 0, GoodyBag}}, true, 0, 1},
        {"a chain on top of a tile", {{{0, 0}}, {{1, 0}, 0, Chain}}, false, 1, 0},
        {"a chain in the mouth of a box", {{{0, 2}, 0, MagicBox}, {{0, 0}, 0, Chain}}, false, 1, 0},
        {"ice without fires", {{{0, 0}, 0, Frozen}, {{4, 0}, 0, Barrier}}, false, 1, 0},
        {"a sleeping frog", {{{0, 0}, 0, Jumping}}, false, 1, 0},
        {"a gong over a tile", {{{0, 0}}, {{1, 0}, 0, Barrier}, {{4, 0}, 0, Lock}}, false, 0, 2},
        {"a lock where a box puts its tiles", {{{0, 2}, 0, MagicBox, 3}, {{0, 0}, 0, Lock}}, false, 0, 1},
        {"only a box that has tiles", {{{0, 2}, 0, MagicBox, 3}}, false, 1, 0},
        {"nothing", {}, false, 0, 0},
    };
    for (const auto& test : cases) {
        const TileBoard board = MakeBoard(test.tiles);
        EXPECT_EQ(CanGoOn(board), test.canGoOn) << test.what;
        EXPECT_EQ(FindObstacles(board).held.size(), test.held) << test.what;
        EXPECT_EQ(FindObstacles(board).inTheWay.size(), test.inTheWay) << test.what;
    }
    TileBoard boxed = MakeBoard({{{0, 2}, 0, MagicBox, 3}});
    SetFree(boxed, *boxed.Tiles()[0]);
    EXPECT_TRUE(CanGoOn(boxed)) << "it opens like a bag";
    const TileBoard tied = MakeBoard({{{0, 0}}, {{1, 0}, 0, Chain, 1}});
    EXPECT_EQ(BreakLastChains(tied).size(), 1u);
    EXPECT_TRUE(CanGoOn(tied));
}

TEST(SpecialRulesTest, FaceDownTilesJumpOntoThePileBesideTheirs) {
    const struct {
        Vec2i from, to;
        int height;
    } cases[] = {{{0, 0}, {2, 0}, 3}, {{0, 4}, {2, 4}, 0}, {{5, 0}, {3, 0}, 0}};
    for (const auto& [from, to, height] : cases) {
        SingleBoard board;
        for (const Vec2i place : {from, Vec2i{2, 0}}) {
            TileData& pile = board.TilesList.emplace_back(MakeTile(SpecialTileType::Undefined));
            pile.Position = place;
            pile.Stacked = true;
            pile.StackSize = 3;
        }
        Random random(1);
        const TileBoard tiles(GameplayBoard(board, random));
        GameplayTileData& top = *tiles.Tiles()[2];
        ASSERT_TRUE(IsStackedTile(top));
        TryUpdateStackTilePosition(tiles, top);
        EXPECT_EQ(top.Position, to) << from.x;
        EXPECT_EQ(top.StackLayer, height) << from.x;
    }
}

TEST(SpecialRulesTest, KeysOpenTheHighestLockOfTheirColour) {
    constexpr auto lock = SpecialTileType::Lock, key = SpecialTileType::Key;
    TileBoard board = MakeBoard({{{0, 0}, 0, key},
                                 {{4, 0}, 0, key},
                                 {{0, 4}, 0, lock},
                                 {{4, 4}, 0, lock, 1},
                                 {{-4, 0}},
                                 {{-4, 0}, 0, lock},
                                 {{0, 0}}});
    Random random(1);
    const std::vector<TilePtr> tiles = board.Tiles();
    EXPECT_EQ(ChooseLock(board, *tiles[0], random), nullptr) << "something lies on the key";
    TakeAway(board, 7);
    const TilePtr first = ChooseLock(board, *tiles[0], random);
    ASSERT_TRUE(first);
    EXPECT_GE(first->EffectiveLayer(), tiles[2]->EffectiveLayer());
    const TilePtr second = ChooseLock(board, *tiles[1], random);
    ASSERT_TRUE(second);
    EXPECT_NE(first, second) << "both keys were on their way to one lock";
    EXPECT_EQ(ChooseLock(board, *tiles[1], random), nullptr) << "the lock that is left has another colour";
}

TEST(SpecialRulesTest, IceHoldsATileUntilItMelts) {
    TileBoard board = MakeBoard({{{0, 0}, 0, SpecialTileType::Frozen}, {{4, 0}}, {{4, 0}}});
    const std::vector<TilePtr> frozen = FindFrozen(board);
    ASSERT_EQ(frozen.size(), 1u);
    EXPECT_FALSE(CanBeTaken(*frozen[0]));
    RemoveLockedEffect(*frozen[0], SpecialTileEffect::Frozen);
    EXPECT_TRUE(CanBeTaken(*frozen[0]));
    EXPECT_FALSE(frozen[0]->IsFixed);
}

TEST(SpecialRulesTest, FaceDownTilesTurnOverWhenTheyLieOpen) {
    TileBoard board = MakeBoard({{{0, 0}, 0, SpecialTileType::Flipped}, {{1, 0}}});
    const TilePtr tile = board.Tiles()[0];
    EXPECT_FALSE(CanTurnOver(*tile));
    TakeAway(board, 2);
    EXPECT_FALSE(CanBeTaken(*tile));
    ASSERT_TRUE(CanTurnOver(*tile));
    tile->MakeDefault();
    EXPECT_TRUE(CanBeTaken(*tile));
}

TEST(SpecialRulesTest, CurtainsRollUpFromBelow) {
    TileBoard board = MakeBoard({{{0, 0}}, {{0, 2}}, {{0, 0}, 0, SpecialTileType::Curtains}});
    const TilePtr low = board.Tiles()[0], high = board.Tiles()[1], curtain = board.Tiles()[2];
    curtain->TileSize = {2, 4};
    curtain->CurtainIconIndices = {7, 9};
    const struct {
        TileType matched;
        bool isLowOpen, isHighOpen;
    } steps[] = {{5, false, false}, {9, true, false}, {9, true, false}, {7, true, true}};
    for (const auto& step : steps) {
        DecreaseCurtain(*curtain, step.matched);
        if (curtain->CurtainIconIndices.empty()) board.Remove(*curtain);
        board.RecalculateExposed();
        EXPECT_EQ(low->State == TileItemState::Exposed, step.isLowOpen) << step.matched;
        EXPECT_EQ(high->State == TileItemState::Exposed, step.isHighOpen) << step.matched;
    }
}

}  // namespace
}  // namespace vantrel
