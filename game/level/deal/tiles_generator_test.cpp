/*
 * Deals small hand-built boards and checks what must hold whatever the seed, since the single
 * icons are left to chance. AddTile and AddCurtain append to a SingleBoard; a GameplayLevel is
 * made from it with a seeded Random, RandomTilesGenerator deals into that level, and the tests
 * read the icons off the dealt tiles. In the curtain tests x = 0 is behind a curtain and x = 20
 * and beyond is in front. Some tests find tiles by index, so the order of adding matters. Icons
 * are matched in threes, and a TileType of 0 means that a tile got none.
 */
#include "game/level/deal/tiles_generator.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/base/contains.h"
#include "engine/base/random.h"

namespace vantrel {
namespace {

GameplayTileIconsConfig Icons() {
    GameplayTileIconsConfig icons;
    for (int i = 0; i < 20; ++i) icons.tileIconScenePairs.push_back({.Sprite = "icon", .SceneId = 1});
    icons.Initialize();
    return icons;
}

// Ids run from 1 in the order of adding, so the tile with index 18 has Id 19. An iconIndex of 0
// leaves the choice to the generator.
void AddTile(SingleBoard& board, Vec2i place, int iconIndex = 0) {
    TileData tile;
    tile.Id = static_cast<int>(board.TilesList.size()) + 1;
    tile.Position = place;
    tile.TileSize = TileSize;
    tile.IconIndex = iconIndex;
    board.TilesList.push_back(tile);
}

// A row is two units high, so a length of 3 reaches from y = 0 to y = 6. The curtain is added as a
// plain tile first and then changed in place.
void AddCurtain(SingleBoard& board, Vec2i place, int length, int different, std::vector<int> named = {}) {
    AddTile(board, place);
    TileData& curtain = board.TilesList.back();
    curtain.SpecialTileType = SpecialTileType::Curtains;
    curtain.TileSize.y = 2 * length;
    curtain.UniqueIcons = different;
    curtain.CurtainIconIndices = std::move(named);
}

// One Random serves first the making of the level and then the dealing, so a seed stands for a
// whole deal and a failure can be repeated from it.
GameplayBoard Deal(const SingleBoard& board, uint64_t seed) {
    const GameplayTileIconsConfig icons = Icons();
    Random random(seed);
    LevelData data;
    data.BoardsList.push_back(board);
    GameplayLevel level(data, random);
    RandomTilesGenerator(icons, random).GenerateTilesForLevel(level, {});
    return level.BoardsList[0];
}

/// Twelve tiles lie free, and six behind the curtains at x = 0.
SingleBoard BoardWithCurtains() {
    SingleBoard board;
    board.UniqueTiles = 5;
    // i % 3 runs twice through y = 0, 2 and 4, so two tiles share each place. They get the indices
    // 0 to 5 and the free ones 6 to 17; what a test adds next has index 18.
    for (int i = 0; i < 6; ++i) AddTile(board, {0, 2 * (i % 3)});
    for (int i = 0; i < 12; ++i) AddTile(board, {20 + 2 * i, 0});
    return board;
}

TEST(TilesGeneratorTest, DealsWhatCurtainsShowInFrontOfThem) {
    SingleBoard board = BoardWithCurtains();
    AddCurtain(board, {0, 0}, 3, 2);
    AddCurtain(board, {0, 2}, 1, 1);
    for (const size_t wandering : {1u, 2u, 7u, 8u})
        board.TilesList[wandering].SpecialTileType = SpecialTileType::Switching;
    for (uint64_t seed = 1; seed <= 200; ++seed) {
        const GameplayBoard dealt = Deal(board, seed);
        std::multiset<TileType> inFront;
        for (const TilePtr& tile : dealt.TilesList) {
            if (tile->Position.x >= 20) inFront.insert(tile->TileType);
        }
        // The curtains are judged one at a time, so both may count on the same three tiles in
        // front.
        for (size_t curtain = 18; curtain < 20; ++curtain) {
            const std::vector<TileType>& shown = dealt.TilesList[curtain]->CurtainIconIndices;
            ASSERT_EQ(shown.size(), curtain == 18 ? 3u : 1u);
            EXPECT_GE(std::set<TileType>(shown.begin(), shown.end()).size(), curtain == 18 ? 2u : 1u);
            // A curtain that shows a, a and b needs six tiles of a and three of b, which is nine
            // of the twelve in front.
            for (const TileType icon : shown) {
                const auto count = std::ranges::count(shown, icon);
                EXPECT_GE(inFront.count(icon), static_cast<size_t>(3 * count)) << "deal " << seed;
            }
        }
    }
}

TEST(TilesGeneratorTest, ShowsOnCurtainsWhatTheirDesignerWants) {
    SingleBoard board = BoardWithCurtains();
    // These get the indices 18 to 20 and the only fixed icon among the tiles, so tile 18 tells
    // which type the designer's 7 became. The type of 8 is read off the second curtain, which
    // names nothing else.
    for (int i = 0; i < 3; ++i) AddTile(board, {20 + 2 * i, 4}, 7);
    // Both named icons have to appear although the curtain asks for only one kind. It covers y = 0
    // to 4, and the next one covers the row from 4 to 6.
    AddCurtain(board, {0, 0}, 2, 1, {7, 8});
    AddCurtain(board, {0, 4}, 1, 1, {8});
    for (uint64_t seed = 1; seed <= 20; ++seed) {
        const GameplayBoard dealt = Deal(board, seed);
        const std::vector<TileType>& shown = dealt.TilesList[21]->CurtainIconIndices;
        ASSERT_EQ(shown.size(), 2u);
        EXPECT_TRUE(Contains(shown, dealt.TilesList[18]->TileType));
        const TileType other = dealt.TilesList[22]->CurtainIconIndices.at(0);
        EXPECT_TRUE(Contains(shown, other));
        EXPECT_NE(other, dealt.TilesList[18]->TileType);
    }
}

/// An icon that its designer names twice needs two threes in front.
TEST(TilesGeneratorTest, ShowsNamedIconsNoOftenerThanTheyCanBeMatched) {
    SingleBoard board;
    board.UniqueTiles = 4;
    for (int i = 0; i < 12; ++i) AddTile(board, {20 + 2 * i, 0});
    // Shown three times, icon 8 would need nine of the twelve tiles. Where the four kinds get
    // three tiles each, it can be shown only once and other icons must fill the rest.
    AddCurtain(board, {0, 0}, 3, 1, {8, 8, 8});
    for (uint64_t seed = 1; seed <= 20; ++seed) {
        const GameplayBoard dealt = Deal(board, seed);
        const std::vector<TileType>& shown = dealt.TilesList.back()->CurtainIconIndices;
        EXPECT_EQ(shown.size(), 3u);
        for (const TileType icon : shown)
            EXPECT_GE(std::ranges::count(dealt.TilesList, icon, &GameplayTileData::TileType),
                      3 * std::ranges::count(shown, icon));
    }
}

TEST(TilesGeneratorTest, DealsOneIconWhereTheDesignerWantsNone) {
    SingleBoard board;
    for (int i = 0; i < 6; ++i) AddTile(board, {2 * i, 0});
    // The loop binds a member of the returned board directly, which keeps that temporary alive
    // until the loop ends.
    for (const TilePtr& tile : Deal(board, 1).TilesList) EXPECT_NE(tile->TileType, 0);
}

/// Whatever its designer wants: a curtain that asks for more than the player can get at stays for ever.
TEST(TilesGeneratorTest, HangsCurtainsAsLongAsCanBeOpened) {
    using enum SpecialTileType;
    // The expected length is one row for every three tiles in front that can surely be matched,
    // and at most the three rows asked for. Twelve ordinary tiles would allow four, so three stay;
    // when the other six are frozen and their fires lie behind, only the plain six count, and 6 /
    // 3 = 2.
    const struct {
        const char* what;
        int plain;  ///< in front, with six others
        SpecialTileType inFront, behind;
        int length;
    } cases[] = {
        {"enough lie in front", 6, Undefined, Undefined, 3},
        {"the fires for the ice lie behind", 6, Frozen, Fire, 2},
        {"icons wander behind", 6, Switching, Switching, 2},
        {"few lie in front", 3, Frozen, Fire, 1},
        {"nothing can open it", 0, Frozen, Fire, 0},
    };
    for (const auto& test : cases) {
        SingleBoard board;
        board.UniqueTiles = 4;
        for (int i = 0; i < 3; ++i) AddTile(board, {0, 2 * i});
        for (TileData& tile : board.TilesList) tile.SpecialTileType = test.behind;
        for (int i = 0; i < 6; ++i) {
            AddTile(board, {20 + 2 * i, 0});
            board.TilesList.back().SpecialTileType = test.inFront;
        }
        for (int i = 0; i < test.plain; ++i) AddTile(board, {20 + 2 * i, 4});
        AddCurtain(board, {0, 0}, 3, 2);
        for (uint64_t seed = 1; seed <= 50; ++seed) {
            std::vector<TileType> shown;
            std::multiset<TileType> within;
            // Stays 0 when no curtain is left on the board, so the last case accepts one that is
            // gone.
            int length = 0;
            for (const TilePtr& tile : Deal(board, seed).TilesList) {
                if (tile->Position.y == 4 || (tile->Position.x >= 20 && test.inFront == Undefined))
                    within.insert(tile->TileType);
                if (tile->SpecialTileType != Curtains) continue;
                shown = tile->CurtainIconIndices;
                length = tile->TileSize.y / TileSize.y;
                // A curtain shortened from three rows to two must move to y = 2 with a height of
                // 4, so that its end at y = 6 stays where it was.
                EXPECT_EQ(tile->Position.y + tile->TileSize.y, 6) << test.what << ": it hangs from above";
            }
            EXPECT_EQ(shown.size(), static_cast<size_t>(test.length)) << test.what;
            EXPECT_EQ(length, test.length) << test.what;
            for (const TileType icon : shown)
                EXPECT_GE(within.count(icon), static_cast<size_t>(3 * std::ranges::count(shown, icon)))
                    << test.what << ", deal " << seed;
        }
    }
}

/// What a box holds comes out below it, so it counts as behind a curtain that hangs there.
TEST(TilesGeneratorTest, CurtainsWantNothingOutOfABoxBehindThem) {
    SingleBoard board;
    board.UniqueTiles = 5;
    // Nine free tiles make three threes, and the curtain shows only two icons, so it can be served
    // without the box.
    for (int i = 0; i < 9; ++i) AddTile(board, {20 + 2 * i, 0});
    AddTile(board, {0, 4});
    board.TilesList.back().SpecialTileType = SpecialTileType::MagicBox;
    board.TilesList.back().GoodyBagTiles = {{SpecialTileType::Undefined, 6, 0}};
    AddCurtain(board, {0, 0}, 2, 2);
    for (uint64_t seed = 1; seed <= 50; ++seed) {
        const GameplayBoard dealt = Deal(board, seed);
        const std::vector<TileType>& shown = dealt.TilesList.back()->CurtainIconIndices;
        ASSERT_EQ(shown.size(), 2u);
        for (const TileType icon : shown)
            EXPECT_GE(std::ranges::count(dealt.TilesList, icon, &GameplayTileData::TileType), 3) << seed;
    }
}

TEST(TilesGeneratorTest, LetsWanderingTilesDiffer) {
    SingleBoard board = BoardWithCurtains();
    // All four are among the free tiles, indices 6 to 17. Five kinds are wanted, so there are
    // enough for each wanderer to have its own.
    for (const size_t wandering : {7u, 9u, 12u, 15u})
        board.TilesList[wandering].SpecialTileType = SpecialTileType::Switching;
    for (uint64_t seed = 1; seed <= 200; ++seed) {
        std::set<TileType> icons;
        for (const TilePtr& tile : Deal(board, seed).TilesList) {
            if (tile->SpecialTileType == SpecialTileType::Switching) icons.insert(tile->TileType);
        }
        EXPECT_EQ(icons.size(), 4u) << "deal " << seed;
    }
}

/// An event's icons take the place of others, and of some more.
TEST(TilesGeneratorTest, DealsNoMoreKindsWhileAnEventRuns) {
    GameplayTileIconsConfig icons;
    for (int i = 0; i < 20; ++i)
        icons.tileIconScenePairs.push_back({.Sprite = "icon", .SceneId = 1 + i / 10});
    icons._specialEventTilesConfigs.push_back({true, 3, std::vector<TileTypeImagePair>(5)});
    icons.Initialize();
    // Without groups, all sixty tiles are free and ten kinds are wanted, of which the event may
    // leave seven to nine. With nine groups, the first 27 tiles carry icons 1 to 9 in threes and
    // the other 33 share one more kind, so exactly ten must come out.
    for (const int groups : {0, 9}) {
        SingleBoard board;
        board.UniqueTiles = 10 - groups;
        for (int i = 0; i < 60; ++i) AddTile(board, {2 * i, 0}, i / 3 < groups ? i / 3 + 1 : 0);
        for (uint64_t seed = 1; seed <= 50; ++seed) {
            Random random(seed);
            LevelData data;
            data.BoardsList.push_back(board);
            GameplayLevel level(data, random);
            RandomTilesGenerator(icons, random).GenerateTilesForLevel(level, {.SceneId = 2});
            std::set<TileType> dealt;
            for (const TilePtr& tile : level.BoardsList[0].TilesList) dealt.insert(tile->TileType);
            EXPECT_FALSE(dealt.contains(0));
            EXPECT_GE(dealt.size(), groups ? 10u : 7u);
            EXPECT_LE(dealt.size(), groups ? 10u : 9u);
        }
    }
}

/// There are 150 numbers. An icon without one would never match.
TEST(TilesGeneratorTest, DealsOnlyIconsThatHaveANumber) {
    GameplayTileIconsConfig icons;
    // With five icons for each of the two events this makes 158, eight more than there are
    // numbers. A tile dealt one of those left over would show up as type 0.
    icons.tileIconScenePairs.resize(148, {.SceneId = 1});
    icons._specialEventTilesConfigs.assign(2, {true, 3, std::vector<TileTypeImagePair>(5)});
    icons.Initialize();
    SingleBoard board;
    board.UniqueTiles = 10;
    for (int i = 0; i < 60; ++i) AddTile(board, {2 * i, 0});
    LevelData data;
    data.BoardsList.push_back(board);
    for (uint64_t seed = 1; seed <= 20; ++seed) {
        Random random(seed);
        GameplayLevel level(data, random);
        RandomTilesGenerator(icons, random).GenerateTilesForLevel(level, {.SceneId = 1});
        std::map<TileType, int> counts;
        for (const TilePtr& tile : level.BoardsList[0].TilesList) ++counts[tile->TileType];
        EXPECT_FALSE(counts.contains(0)) << "deal " << seed;
    }
}

/// The first levels want pictures of their own, whatever garden they belong to.
TEST(TilesGeneratorTest, DealsTheNamedPicturesWhereTheySuffice) {
    GameplayTileIconsConfig icons;
    // The ASCII codes of b, e and h are 98, 101 and 104, which all leave 2, so these three share a
    // scene that the call below does not ask for.
    for (const char* name : {"a", "b", "c", "d", "e", "f", "g", "h"})
        icons.tileIconScenePairs.push_back({.Sprite = name, .SceneId = name[0] % 3});
    icons.Initialize();
    for (const int kinds : {2, 3, 4}) {
        SingleBoard board;
        board.UniqueTiles = kinds;
        for (int i = 0; i < 24; ++i) AddTile(board, {2 * i, 0});
        for (uint64_t seed = 1; seed <= 20; ++seed) {
            Random random(seed);
            LevelData data;
            data.BoardsList.push_back(board);
            GameplayLevel level(data, random);
            RandomTilesGenerator(icons, random).GenerateTilesForLevel(level, {.Sprites = {"b", "e", "h"}});
            std::set<TileType> dealt;
            for (const TilePtr& tile : level.BoardsList[0].TilesList) dealt.insert(tile->TileType);
            EXPECT_EQ(dealt.size(), static_cast<size_t>(kinds));
            // Three named pictures cannot make four kinds, so there only the number of kinds is
            // checked.
            if (kinds > 3) continue;
            // Types count from 1 in the order of the list, where b, e and h are second, fifth and
            // eighth.
            for (const TileType type : dealt) EXPECT_TRUE(type == 2 || type == 5 || type == 8) << type;
        }
    }
}

/// A number that leaves others without partners gives way to the next higher one.
TEST(TilesGeneratorTest, PlacesAsManySymbolsAsFit) {
    const GameplayTileIconsConfig icons = Icons();
    Random random(1);
    // Wishes rise to a multiple of three: 1 and 2 become 3, and 4 becomes 6, while 0 places
    // nothing and returns false. The first entry is written as a pair because the bare braces
    // after it take their type from it.
    for (const auto& [wanted, placed] : {std::pair(0, 0), {1, 3}, {2, 3}, {3, 3}, {4, 6}}) {
        SingleBoard board;
        for (int i = 0; i < 42; ++i) AddTile(board, {2 * i, 0});
        LevelData data;
        data.BoardsList.push_back(board);
        GameplayLevel level(data, random);
        EXPECT_EQ(RandomTilesGenerator(icons, random).TryGenerateYinYangTiles(level, {{0, wanted}}),
                  placed > 0);
        EXPECT_EQ(level.BoardsList[0].GetSpecialTilesCount(SpecialTileType::Yang), placed);
    }
}

/// Only four of them may lie open, but a tile without a partner would be worse.
TEST(TilesGeneratorTest, DealsInThreesHoweverMuchWaterThereIs) {
    for (const int water : {3, 6, 9, 30}) {
        SingleBoard board;
        board.UniqueTiles = 4;
        board.GoldenTilesCount = water;
        // Two tiles have a fixed icon, which leaves sixteen: at least one must join those two
        // before the rest can go in threes. The largest amount of water exceeds the eighteen tiles
        // there are.
        for (int i = 0; i < 18; ++i) AddTile(board, {2 * i, 0}, i < 2 ? 5 : 0);
        const GameplayTileIconsConfig icons = Icons();
        Random random(7);
        LevelData data;
        data.BoardsList.push_back(board);
        GameplayLevel level(data, random);
        RandomTilesGenerator(icons, random).GenerateTilesForLevel(level, {.IsWaterEnabled = true});
        std::map<TileType, int> counts;
        for (const TilePtr& tile : level.BoardsList[0].TilesList) ++counts[tile->TileType];
        EXPECT_FALSE(counts.contains(0)) << water;
        for (const auto& [icon, count] : counts) EXPECT_EQ(count % 3, 0) << water << " " << icon;
    }
}

/// Also when the player has begun another garden since that icon was chosen.
TEST(TilesGeneratorTest, DealsAsManyIconsAsWantedWhileAnEventCollectsOne) {
    GameplayTileIconsConfig icons = Icons();
    // The last ten icons move to the scene that is dealt below, while the collected one, first in
    // the list, stays behind in scene 1.
    for (size_t i = 10; i < icons.tileIconScenePairs.size(); ++i) icons.tileIconScenePairs[i].SceneId = 2;
    LevelData data;
    data.BoardsList.resize(1);
    data.BoardsList[0].UniqueTiles = 8;
    for (int i = 0; i < 24; ++i) AddTile(data.BoardsList[0], {2 * i, 0});
    for (uint64_t seed = 1; seed <= 100; ++seed) {
        Random random(seed);
        GameplayLevel level(data, random);
        RandomTilesGenerator(icons, random)
            .GenerateTilesForLevel(level, {.SceneId = 2, .CollectorTile = icons.tileIconScenePairs[0]});
        std::set<TileType> dealt;
        for (const TilePtr& tile : level.BoardsList[0].TilesList) dealt.insert(tile->TileType);
        // Eight kinds in threes fill the 24 tiles exactly, so the collected icon must replace
        // another kind, not come on top.
        EXPECT_EQ(dealt.size(), 8u) << "seed " << seed;
        EXPECT_TRUE(dealt.contains(1)) << "seed " << seed;
    }
}

}  // namespace
}  // namespace vantrel
