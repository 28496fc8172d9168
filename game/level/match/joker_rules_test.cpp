/*
 * Tests how jokers get their icons, mostly through a real `Rack` that is filled letter by letter,
 * and which tile leaves the board for them. The first tests ask for the icon directly, the next
 * ones add tiles and look at what the waiting jokers became, and the last one draws tiles from a
 * board with a bag and a box.
 */
#include "game/level/match/joker_rules.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "game/level/levels/tile_board.h"
#include "game/level/match/rack.h"

namespace vantrel {
namespace {

/// 'A' to 'G' are icons, 'j' is a joker, 'h' a hammer.
TilePtr Tile(char letter) {
    // The letter is also the `Id`, so a test can spell out the order of the rack later. 'A'
    // becomes icon 1, while jokers and hammers keep 0.
    auto tile = std::make_shared<GameplayTileData>(letter, TileData(), 0);
    if (letter == 'j')
        tile->SpecialTileType = SpecialTileType::Joker;
    else if (letter == 'h')
        tile->SpecialTileType = SpecialTileType::Hammer;
    else
        tile->TileType = letter - 'A' + 1;
    return tile;
}

TEST(JokerRulesTest, BecomesWhatWaitsInTheRack) {
    const struct {
        const char* added;
        char pair, joker;  ///< the icons; '@' for none
    } cases[] = {{"", '@', '@'},     {"h", '@', '@'},    {"ABA", 'A', 'A'},  {"AAAB", '@', 'B'},
                 {"ABBC", 'B', 'B'}, {"AAAA", '@', 'A'}, {"AhBB", 'B', 'B'}, {"AABB", 'A', 'A'}};
    for (const auto& [added, pair, joker] : cases) {
        Rack rack;
        rack.Prepare(7);
        for (const char* letter = added; *letter; ++letter) rack.Add(Tile(*letter));
        // '@' stands right before 'A', so icon 0 shows as '@' and icon 1 as 'A'.
        EXPECT_EQ(FindPair(rack.Tiles()) + '@', pair) << added;
        EXPECT_EQ(TryGetAvailableTileType(rack.Tiles()) + '@', joker) << added;
    }
}

TEST(JokerRulesTest, LeavesThreeAloneBetweenWhichOthersAreJustLeaving) {
    Rack rack;
    rack.Prepare(7);
    for (int i = 0; i < 6; ++i) rack.Add(Tile('A'));
    // Leaves two A in front and one behind. If those that leave split the run, the two in front
    // would pass for a pair and the answer would be 1.
    for (const size_t middle : {2, 3, 4}) rack.Tiles()[middle]->State = TileItemState::ThreeMatched;
    EXPECT_EQ(TryGetAvailableTileType(rack.Tiles()), 0);
}

TEST(JokerRulesTest, TwoThatWaitTakeTheNextIcon) {
    Rack rack;
    rack.Prepare(7);
    // Hammers lie between the jokers, so the two that take the icon have to be moved together.
    for (const char letter : {'j', 'h', 'j', 'j'}) rack.Add(Tile(letter));
    rack.Add(Tile('h'));
    EXPECT_EQ(rack.Tiles()[0]->TileType, 0) << "no icon to take";
    rack.Add(Tile('C'));
    std::string found;
    // A joker with icon 3, that of 'C', shows as '3'; all others show their letter. The last 'j'
    // is the third joker, which still waits.
    for (const TilePtr& tile : rack.Tiles())
        found += tile->SpecialTileType == SpecialTileType::Joker && tile->TileType == 3
                     ? '3'
                     : static_cast<char>(tile->Id);
    EXPECT_EQ(found, "33Chhj") << "side by side, so that they match";
}

/// Or a tile would leave the board for it, and two others with the icon would be left over.
TEST(JokerRulesTest, OneThatGoesBackToTheBoardStaysWithoutAnIcon) {
    Rack rack;
    rack.Prepare(7);
    for (const char letter : {'j', 'j'}) rack.Add(Tile(letter));
    // A copy in the order before the last tile comes, because the rack may change places when it
    // does.
    const std::vector<TilePtr> jokers = rack.Tiles();
    jokers[0]->State = TileItemState::MovingBoard;
    rack.Add(Tile('C'));
    EXPECT_EQ(jokers[0]->TileType, 0);
    EXPECT_EQ(jokers[1]->TileType, 3);
}

/// In that moment somebody sends another tile with the icon away, or one would be left over.
TEST(JokerRulesTest, TellsAtOnceWhatItHasBecome) {
    // In "jjjC" only two of the three jokers are told of. A hammer has no icon to give, so "jh"
    // tells nothing.
    const struct {
        const char *added, *told;
    } cases[] = {{"AAj", "A"}, {"j", ""}, {"jB", "B"}, {"jjjC", "CC"}, {"jh", ""}, {"ABBj", "B"}};
    for (const auto& [added, told] : cases) {
        Rack rack;
        rack.Prepare(7);
        std::string heard;
        const Subscription listener = rack.OnJokerTileReveal.Add(
            [&heard](const TilePtr& joker) { heard += static_cast<char>(joker->TileType - 1 + 'A'); });
        for (const char* letter = added; *letter; ++letter) rack.Add(Tile(*letter));
        EXPECT_EQ(heard, told) << added;
    }
}

TEST(JokerRulesTest, SendsAwayAnotherWithItsIcon) {
    // The seed doesn't matter, since at each draw there is just one tile to choose.
    Random random(1);
    GameplayBoard layout({}, random);
    for (const char letter : {'A', 'j', 'B', 'h', 'h', 'h'}) layout.TilesList.push_back(Tile(letter));
    const std::vector<TilePtr>& tiles = layout.TilesList;
    // A joker with icon 3, which must not be found when that icon is asked for below.
    tiles[1]->TileType = 3;
    tiles[3]->SpecialTileType = SpecialTileType::Reward;
    tiles[3]->TileType = 4;
    tiles[4]->SpecialTileType = SpecialTileType::MagicBox;
    tiles[4]->GoodyBagTileDatas = {Tile('B'), Tile('C')};
    tiles[5]->SpecialTileType = SpecialTileType::GoodyBag;
    tiles[5]->GoodyBagTileDatas = {Tile('A'), Tile('B')};
    TileBoard board(layout);
    // Kept before the draws, which erase these tiles from the bag and the box.
    const TilePtr inBag = tiles[5]->GoodyBagTileDatas[1], inBox = tiles[4]->GoodyBagTileDatas[0];
    for (const TilePtr& expected : {tiles[2], inBag, inBox, TilePtr()})
        EXPECT_EQ(GetRandomTileOfType(board, 2, random), expected)
            << "from the board, then a bag, then a box";
    // One tile is left in each: A in the bag and C in the box.
    EXPECT_EQ(tiles[4]->GoodyBagTileDatas.size() + tiles[5]->GoodyBagTileDatas.size(), 2u);
    // The C in the box has icon 3 and would be found, so it goes first. Then only the joker shows
    // that icon.
    tiles[4]->GoodyBagTileDatas.clear();
    EXPECT_EQ(GetRandomTileOfType(board, 3, random), nullptr) << "a joker is no other tile";
    EXPECT_EQ(GetRandomTileOfType(board, 4, random), nullptr) << "a coin is no icon";
}

}  // namespace
}  // namespace vantrel
