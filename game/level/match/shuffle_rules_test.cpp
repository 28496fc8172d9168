#include "game/level/match/shuffle_rules.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/base/random.h"

namespace vantrel {
namespace {

/// Two plain tiles that can always move, and what a case adds between them.
class ShuffleRulesTest : public testing::Test {
protected:
    ShuffleRulesTest() {
        for (const int x : {-6, 6}) Add(MakeTile(SpecialTileType::Undefined), {x, 0});
    }
    TileData& Add(TileData tile, Vec2i place) {
        tile.Id = static_cast<int>(board.TilesList.size()) + 1;
        tile.Position = place;
        return board.TilesList.emplace_back(tile);
    }
    /// Those that the case has added and that change places, by number.
    std::vector<int> Shuffled() {
        const TileBoard tiles(GameplayBoard(board, random));
        std::vector<int> ids;
        for (const TilePtr& tile : tiles.Tiles()) {
            if (tile->Id > 2 && CanBeShuffled(tiles, *tile)) ids.push_back(tile->Id);
        }
        return ids;
    }

    Random random{1};
    SingleBoard board;
};

TEST_F(ShuffleRulesTest, LeavesKindsThatBelongToTheirPlace) {
    using enum SpecialTileType;
    const struct {
        SpecialTileType kind;
        bool isUsuallyShuffled, isShuffledWhenAllowed;
    } cases[] = {{Undefined, true, true},     {Joker, true, true},
                 {Water, true, true},         {Switching, true, true},
                 {Chain, false, false},       {Frozen, false, false},
                 {Key, false, false},         {Jumping, false, false},
                 {Hammer, false, true},       {Flipped, false, true},
                 {Lock, false, false},        {Big, false, false},
                 {TickerBlock, false, false}, {TickerBlockClock, false, false}};
    for (const auto& [kind, isUsuallyShuffled, isShuffledWhenAllowed] : cases) {
        TileData& tile = Add(MakeTile(kind), {0, 0});
        EXPECT_EQ(!Shuffled().empty(), isUsuallyShuffled) << KindOf(kind).Name;
        tile.IsFixed = false;
        EXPECT_EQ(!Shuffled().empty(), isShuffledWhenAllowed) << KindOf(kind).Name;
        tile.IsFixed = true;
        EXPECT_TRUE(Shuffled().empty()) << KindOf(kind).Name;
        board.TilesList.pop_back();
    }
}

TEST_F(ShuffleRulesTest, LeavesTilesOnARopeUntilTheirPartnerHasGone) {
    Add(MakeTile(SpecialTileType::Undefined), {0, 0}).Connections = {4};
    Add(MakeTile(SpecialTileType::Undefined), {2, 0}).Connections = {3};
    EXPECT_EQ(Shuffled(), std::vector<int>());
    board.TilesList.pop_back();
    EXPECT_EQ(Shuffled(), std::vector{3});
}

TEST_F(ShuffleRulesTest, LeavesWhatACurtainHidesAndWhatABoxHasDealt) {
    Add(MakeTile(SpecialTileType::Undefined), {-2, 0});
    Add(MakeTile(SpecialTileType::Flipped), {-1, 0});  // hidden as well, and so is what it covers
    Add(MakeTile(SpecialTileType::Curtains), {0, 0});
    Add(MakeTile(SpecialTileType::Undefined), {2, -2});
    Add(MakeTile(SpecialTileType::MagicBox), {2, 0});
    EXPECT_EQ(Shuffled(), std::vector<int>());
}

TEST_F(ShuffleRulesTest, SwapsTwoTilesWhateverChanceSays) {
    const TileBoard tiles(GameplayBoard(board, random));
    const std::vector<TilePtr>& both = tiles.Tiles();
    both[0]->TileType = 5;
    both[1]->SpecialTileType = SpecialTileType::Joker;
    EXPECT_EQ(ExchangeFaces(both, random), (std::vector{both[1], both[0]}));
    EXPECT_EQ(both[0]->SpecialTileType, SpecialTileType::Joker);
    EXPECT_EQ(both[1]->TileType, 5);
    EXPECT_EQ(both[0]->Id, 1) << "a belt or a rope may name it";
    EXPECT_EQ(both[0]->Position, (Vec2i{-6, 0}));
}

TEST_F(ShuffleRulesTest, BringsEachFaceToAnyOtherPlace) {
    for (const int x : {-4, -2, 0, 2}) Add(MakeTile(SpecialTileType::Undefined), {x, 0});
    const TileBoard tiles(GameplayBoard(board, random));
    for (const TilePtr& tile : tiles.Tiles()) tile->TileType = tile->Id;
    std::set<std::pair<int, int>> seen;
    for (int i = 0; i < 300; ++i) {
        const std::vector<TilePtr> faces = ExchangeFaces(tiles.Tiles(), random);
        for (size_t place = 0; place < faces.size(); ++place) seen.emplace(place, faces[place]->Id);
    }
    EXPECT_EQ(seen.size(), 6u * 5);
}

}  // namespace
}  // namespace vantrel
