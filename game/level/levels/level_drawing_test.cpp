#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "engine/storage/files.h"
#include "game/level/levels/gameplay_level.h"
#include "game/level/levels/level_drawing.h"

namespace vantrel {
namespace {

TEST(LevelDrawingTest, DrawsEveryLevelOfTheGame) {
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator("../../content/levels")) {
        const std::string text = ReadFile(file.path()).value_or("");
        if (text.find("BoardsList") != std::string::npos) continue;
        EXPECT_EQ(WriteLevelFile(ReadLevelFile(text)).find("BoardsList"), std::string::npos) << file.path();
        ++count;
    }
    EXPECT_GT(count, 0);
}

TEST(LevelDrawingTest, WritesAsAuthorsDo) {
    const std::string text = R"({
  "hard": true,
  "boards": [
    { "icons": 4,
      "layers": [
        [
          "o..o",
          "LCo",
          "ooo",
          "*?o",
          "111"
        ],
        [
          "",
          "V",
          "",
          "",
          "oko"
        ]
      ]
    }
  ]
}
)";
    EXPECT_EQ(WriteLevelFile(ReadLevelFile(text)), text);
}

TEST(LevelDrawingTest, SaysWhatIsWrongAndWhere) {
    const struct {
        const char *board, *fault;
    } cases[] = {
        {R"("icons": 1, "layers": [["oo"]])",
         "there are 2 tiles, which is no multiple of three in the board, line 2"},
        {R"("icons": 3, "layers": [["oooooo"]])", "\"icons\" must be 1 to 2 in the board, line 2"},
        {R"("icons": 1, "layers": [["ooo"], []])", "there is an empty layer in the board, line 2"},
        {R"("icons": 1, "layers": [["o§o"]])", "there is no tile with the mark § in the board, line 2"},
        {R"("icons": 1, "layers": [])", "there are no tiles in the board, line 2"},
        {"\"icons\": 1,\n\"seconds\": -15, \"layers\": [[\"ooo\"]]", "expected 0 or more in seconds, line 3"},
        {"\"icons\": 1,\n\"pile\": 900000000, \"layers\": [[\"PPP\"]]",
         "\"pile\" can't be more than 500, line 3"},
        {R"("icons": 1, "pile": 300, "layers": [["PP"]])", "it is larger than any level may be"},
        {"", "there are no tiles"},
    };
    for (const auto& [board, fault] : cases) {
        try {
            ReadLevelFile("{\"boards\": [\n{" + std::string(board) + "}]}");
            ADD_FAILURE() << fault;
        } catch (const std::runtime_error& failure) {
            EXPECT_STREQ(failure.what(), fault);
        }
    }
}

TEST(LevelDrawingTest, WritesFieldsWhereADrawingIsNotEnough) {
    const LevelData drawn = ReadLevelFile(R"({"boards": [{"icons": 1, "layers": [["ooo"], ["oo", "o"]]}]})");
    const auto expectFields = [](const LevelData& level) {
        const std::string text = WriteLevelFile(level);
        EXPECT_NE(text.find("BoardsList"), std::string::npos);
        EXPECT_EQ(ToJson(ReadLevelFile(text)), ToJson(level));
    };
    EXPECT_EQ(WriteLevelFile(drawn).find("BoardsList"), std::string::npos);

    LevelData timed = drawn;
    timed.Time = 90;
    expectFields(timed);
    LevelData unfinished = drawn;
    unfinished.BoardsList[0].TilesList.pop_back();
    expectFields(unfinished);
    LevelData held = drawn;
    held.BoardsList[0].TilesList[0].IsFixed = true;
    expectFields(held);
    LevelData beyond = drawn;
    beyond.BoardsList[0].TilesList[0].Position = {0, -9};
    expectFields(beyond);
}

/// Whoever draws a tile gets the same as who takes it from the editor's palette.
TEST(LevelDrawingTest, DrawsWhatTheEditorMakes) {
    for (const TileKind& kind : TileKinds()) {
        if (!*kind.Marks) continue;
        LevelData level = ReadLevelFile(R"({"boards": [{"icons": 1, "layers": [["ooo", "ooo"]]}]})");
        auto& tiles = level.BoardsList[0].TilesList;
        const bool hasIcon = KindOf(MakeTile(kind.Type).SpecialTileType).HasIcon;
        const size_t count = hasIcon ? 3 : 1;  // these come in threes
        for (size_t i = 0; i < count; ++i) {
            TileData tile = GameplayTileData(7, MakeTile(kind.Type), 0);
            tile.Id = 7 + static_cast<int>(i);
            tile.Position = {(static_cast<int>(i) - 1) * tile.TileSize.x - 1, -8};
            tiles.push_back(tile);
        }
        while (kind.Content != TileContent::None && tiles.back().GoodyBagTiles[0].TilesCount % 3 != 0)
            ++tiles.back().GoodyBagTiles[0].TilesCount;
        EXPECT_EQ(WriteLevelFile(level).find("BoardsList"), std::string::npos) << kind.Name;
    }
    LevelData tied = ReadLevelFile(R"({"boards": [{"icons": 1, "layers": [["ooo"]]}]})");
    tied.BoardsList[0].TilesList[0].Connections = {2};
    tied.BoardsList[0].TilesList[1].Connections = {1};
    EXPECT_NE(WriteLevelFile(tied).find("\"xxo\""), std::string::npos);
    LevelData piled = ReadLevelFile(R"({"boards": [{"icons": 1, "layers": [["ooo"]]}]})");
    piled.BoardsList[0].SecondsToAdd = 9;
    piled.BoardsList[0].TilesList[1].Stacked = true;
    piled.BoardsList[0].TilesList[1].StackSize = 4;
    const std::string text = WriteLevelFile(piled);
    EXPECT_NE(text.find("\"oPo\""), std::string::npos) << text;
    EXPECT_EQ(ToJson(ReadLevelFile(text).BoardsList[0].TilesList[1]),
              ToJson(piled.BoardsList[0].TilesList[1]));
}

TEST(LevelDrawingTest, RefusesWhatIsNoLevel) {
    for (const char* text : {"", "{", R"({"boards": [{"icons": 1, "layers": [["oo"]]}]})",
                             R"({"boards": [{"icons": 1, "layers": [["~~~"]]}]})",
                             R"({"BoardsList": [{"TilesList": [{"Stacked": true, "StackSize": 100000}]}]})",
                             R"({"BoardsList": [{"TilesList": [{"Sacked": true}]}]})", R"({"boards": []})",
                             R"({"boards": [{"icons": 1, "layer": [["ooo"]]}]})"}) {
        EXPECT_THROW(ReadLevelFile(text), std::runtime_error) << text;
    }
}

}  // namespace
}  // namespace vantrel
