#include "game/level/match/rack.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

using Kind = SpecialTileType;

/// 'A' to 'G' are icons, 'c' a coin whose number is that of icon A, 'h' a hammer, 'y' and 'z' yin and yang.
TilePtr RackTile(char letter) {
    auto tile = std::make_shared<GameplayTileData>(letter, TileData(), 0);
    if (letter == 'c')
        tile->SpecialTileType = Kind::Reward, tile->TileType = 1;
    else if (letter == 'h')
        tile->SpecialTileType = Kind::Hammer;
    else if (letter == 'y')
        tile->SpecialTileType = Kind::Yin, tile->TileType = 5;
    else if (letter == 'z')
        tile->SpecialTileType = Kind::Yang, tile->TileType = 5;
    else
        tile->TileType = letter - 'A' + 1;
    return tile;
}

struct TestRack : Rack {
    explicit TestRack(const std::string& letters = "", int slots = 7) {
        Prepare(slots);
        for (const char letter : letters) Add(RackTile(letter));
        Rest();
    }
    void Rest() {
        for (const TilePtr& tile : Tiles()) tile->State = TileItemState::Matching;
    }
    std::string Letters() const {
        std::string letters;
        for (const TilePtr& tile : Tiles()) letters += static_cast<char>(tile->Id);
        return letters;
    }
};

TEST(RackTest, PutsLikeBesideLike) {
    const struct {
        const char *added, *expected;
    } cases[] = {{"ABA", "AAB"}, {"ABC", "ABC"}, {"ABAC", "AABC"}, {"AcA", "AAc"},
                 {"hAh", "hhA"}, {"yAz", "zyA"}, {"zAy", "zyA"},   {"zyAz", "zyzA"}};
    for (const auto& [added, expected] : cases) EXPECT_EQ(TestRack(added).Letters(), expected) << added;
}

TEST(RackTest, CountsWhatIsLikeATile) {
    const struct {
        const char* tiles;
        int expected;  // others like the first one
    } cases[] = {{"A", 0}, {"AB", 0}, {"ABA", 1}, {"AcA", 1}, {"hAh", 1}, {"ABAA", 2}};
    for (const auto& [tiles, expected] : cases) {
        const TestRack rack(tiles);
        EXPECT_EQ(rack.CountAlike(*rack.Tiles()[0]), expected) << tiles;
    }
}

TEST(RackTest, LetsThreeAlikeLeave) {
    TestRack rack("AAAAB");
    const auto triples = rack.TakeTriples();
    ASSERT_EQ(triples.size(), 1u);
    EXPECT_EQ(rack.TakeTriples().size(), 0u);
    for (const TilePtr& tile : triples[0]) tile->State = TileItemState::Destroying;
    EXPECT_EQ(rack.RemoveMatchedTiles().size(), 3u);
    EXPECT_EQ(rack.Letters(), "AB");

    TestRack arriving("AAA");
    arriving.Tiles()[2]->State = TileItemState::MovingMatching;
    EXPECT_EQ(arriving.SetsCount(), 1);
    EXPECT_TRUE(arriving.TakeTriples().empty());
    EXPECT_EQ(TestRack("hhh").TakeTriples().size(), 1u);
    EXPECT_EQ(TestRack("yz").TakeYinYangPairs().size(), 1u);
}

TEST(RackTest, FindsTheTilesThatNoMatchWillTake) {
    const struct {
        const char *tiles, *left;
        size_t onItsWay;  ///< one of them
    } cases[] = {
        {"AAABCDE", "BCDE", 2}, {"AAAAAB", "AAB", 5 + 1}, {"BCDEAAA", "BCDE", 6}, {"AABC", "ABC", 1}};
    for (const auto& [tiles, left, onItsWay] : cases) {
        const TestRack rack(tiles);
        if (onItsWay < rack.Tiles().size()) rack.Tiles()[onItsWay]->State = TileItemState::MovingMatching;
        std::string letters;
        for (const TilePtr& tile : rack.LeftOver()) letters += static_cast<char>(tile->Id);
        EXPECT_EQ(letters, left) << tiles;
    }
}

TEST(RackTest, KeepsWhatAQuickPlayerBringsInItsSlots) {
    const struct {
        const char* tiles;
        size_t index, slot;
    } cases[] = {{"ABCDEFG", 6, 6},  {"AAABBBCD", 7, 6},  {"AAABBBCD", 6, 5},
                 {"AAABBBCD", 2, 2}, {"ABBBCDEFG", 8, 6}, {"ABCDEFFF", 7, 6}};
    for (const auto& [tiles, index, slot] : cases)
        EXPECT_EQ(TestRack(tiles).SlotOf(index), slot) << tiles << " " << index;
}

TEST(RackTest, CountsTheSlotsThatMatchesWillFree) {
    const struct {
        const char* tiles;
        bool hasRoom;
    } cases[] = {{"ABCDEF", true},    {"ABCDEFG", false},    {"AAABCDE", true},
                 {"AAABCDEFG", true}, {"AAABBCDEFG", false}, {"AAABBBCDEFG", true}};
    for (const auto& [tiles, hasRoom] : cases) {
        TestRack rack(tiles);
        EXPECT_EQ(rack.HasAvailableSlots(), hasRoom) << tiles;
        (void)rack.TakeTriples();
        EXPECT_EQ(rack.HasAvailableSlots(), hasRoom) << tiles << ", matched";
        EXPECT_FALSE(rack.IsLost() && hasRoom) << tiles;
    }
}

TEST(RackTest, KnowsWhenItIsFullForGood) {
    const struct {
        const char* tiles;
        int slots;
        bool isLost;
    } cases[] = {{"AABCDEF", 7, true},
                 {"ABCDEF", 7, false},
                 {"AABCDE", 6, true},
                 {"AAABCDE", 7, false},
                 {"AAcBCDE", 7, true}};
    for (const auto& [tiles, slots, isLost] : cases)
        EXPECT_EQ(TestRack(tiles, slots).IsLost(), isLost) << tiles;

    TestRack moving("AABCDEF");
    moving.Tiles()[6]->State = TileItemState::MovingMatching;
    EXPECT_FALSE(moving.IsLost());
    EXPECT_FALSE(moving.HasAvailableSlots());
}

}  // namespace
}  // namespace vantrel
