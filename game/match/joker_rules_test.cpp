#include "game/match/joker_rules.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "game/levels/tile_board.h"

namespace vantrel {
namespace {

/// 'A' to 'G' are icons, 'j' is a joker, 'h' a hammer.
TilePtr Tile(char letter) {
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
        EXPECT_EQ(FindPair(rack) + '@', pair) << added;
        EXPECT_EQ(ChooseTypeForJoker(rack) + '@', joker) << added;
    }
}

TEST(JokerRulesTest, TwoThatWaitTakeTheNextIcon) {
    Rack rack;
    rack.Prepare(7);
    for (const char letter : {'j', 'h', 'j', 'j'}) rack.Add(Tile(letter));
    rack.Add(Tile('h'));
    EXPECT_EQ(rack.Tiles()[0]->TileType, 0) << "no icon to take";
    rack.Add(Tile('C'));
    std::string found;
    for (const TilePtr& tile : rack.Tiles())
        found += tile->SpecialTileType == SpecialTileType::Joker && tile->TileType == 3
                     ? '3'
                     : static_cast<char>(tile->Id);
    EXPECT_EQ(found, "33Chhj") << "side by side, so that they match";
}

TEST(JokerRulesTest, SendsAwayAnotherWithItsIcon) {
    Random random(1);
    GameplayBoard layout({}, random);
    for (const char letter : {'A', 'B', 'j', 'B'}) layout.TilesList.push_back(Tile(letter));
    layout.TilesList[2]->TileType = 3;
    layout.TilesList.push_back(Tile('h'));
    layout.TilesList.back()->SpecialTileType = SpecialTileType::Reward;
    layout.TilesList.back()->TileType = 4;
    const TileBoard board(layout);
    EXPECT_EQ(ChooseDuplicate(board, 2, random)->Id, 'B');
    EXPECT_EQ(ChooseDuplicate(board, 3, random), nullptr) << "a joker is no other tile";
    EXPECT_EQ(ChooseDuplicate(board, 4, random), nullptr) << "a coin is no icon";
}

}  // namespace
}  // namespace vantrel
