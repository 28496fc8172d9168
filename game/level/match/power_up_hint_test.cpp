#include "game/level/match/power_up_hint.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"

namespace vantrel {
namespace {

/// 'A' to 'G' are icons, 'i' is another one under ice, 'j' is a joker, 'f' face down with icon A, 'c' a coin
/// whose number is that of icon A, 'y' and 'z' yin and yang.
GameplayTileData HintTile(char letter) {
    GameplayTileData tile(letter, {}, 0);
    if (letter == 'j')
        tile.SpecialTileType = SpecialTileType::Joker;
    else if (letter == 'i')
        tile.SpecialEffects = {SpecialTileEffect::Frozen}, tile.TileType = 9;
    else if (letter == 'f')
        tile.SpecialTileType = SpecialTileType::Flipped, tile.TileType = 1;
    else if (letter == 'c')
        tile.SpecialTileType = SpecialTileType::Reward, tile.TileType = 1;
    else if (letter == 'y' || letter == 'z')
        tile.SpecialTileType = letter == 'y' ? SpecialTileType::Yin : SpecialTileType::Yang;
    else
        tile.TileType = letter - 'A' + 1;
    return tile;
}

TEST(PowerUpHintTest, ComesWhenNothingWithinReachWouldMatch) {
    const struct {
        const char *rack, *open, *below;  ///< the tiles below lie under the first open one
        bool isRequired;
    } cases[] = {{"AABCD", "A", "", false},   {"AABCD", "E", "A", false}, {"AABBCD", "E", "A", true},
                 {"AABBCD", "B", "", false},  {"ABCD", "E", "", false},   {"ABCDE", "F", "", true},
                 {"AAABCD", "F", "", false},  {"ABCDE", "jj", "", false}, {"ABCDE", "jjj", "", true},
                 {"AABCDE", "j", "", false},  {"AABCD", "f", "", true},   {"ABCDE", "A", "A", false},
                 {"ABCDEF", "AB", "A", true}, {"AABCD", "c", "", true},   {"ccBCD", "c", "", false},
                 {"ccBCDE", "j", "", true},   {"yyyABC", "yD", "", true}, {"yyyABC", "z", "", false},
                 {"zABCD", "y", "", false},   {"AABCD", "Ei", "A", true}};
    for (const auto& [held, open, below, isRequired] : cases) {
        Random random(1);
        GameplayBoard layout({}, random);
        const auto add = [&](char letter, int x) {
            auto tile = std::make_shared<GameplayTileData>(HintTile(letter));
            tile->Position.x = x;
            layout.TilesList.push_back(tile);
        };
        for (const char* letter = below; *letter; ++letter) add(*letter, 0);
        for (int i = 0; open[i]; ++i) add(open[i], 2 * i);
        const TileBoard board(layout);
        Rack rack;
        rack.Prepare(7);
        for (const char* letter = held; *letter; ++letter)
            rack.Add(std::make_shared<GameplayTileData>(HintTile(*letter)));
        EXPECT_EQ(IsHintRequired(board, rack), isRequired) << held << " " << open << " " << below;
    }
}

}  // namespace
}  // namespace vantrel
