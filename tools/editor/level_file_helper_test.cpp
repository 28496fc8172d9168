#include <gtest/gtest.h>

#include <fstream>

#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"
#include "tools/editor/level_file_helper.h"
#include "tools/editor/level_table.h"

namespace vantrel {
namespace {

TEST(LevelNameTest, TakesNamesAndNoPaths) {
    const struct {
        const char *typed, *name;
    } cases[] = {{"7", "lvl_7"},
                 {" 12_Easy ", "lvl_12_easy"},
                 {"lvl_3", "lvl_3"},
                 {"dc_lvl_30", "dc_lvl_30"},
                 {"ndc_lvl_2", "ndc_lvl_2"},
                 {"sb_lvl_2_b", "sb_lvl_2_b"},
                 {"", ""},
                 {"0", ""},
                 {"07", ""},
                 {"../7", ""},
                 {"7_../../x", ""},
                 {"7/x", ""},
                 {"7_", ""},
                 {"7easy", ""},
                 {"/etc/passwd", ""},
                 {"99999999", ""}};
    for (const auto& [typed, name] : cases) {
        const auto parsed = LevelName::Parse(typed);
        EXPECT_EQ(parsed ? parsed->ToString() : "", name) << typed;
    }
}

class LevelFolderTest : public testing::Test {
protected:
    static LevelData LevelOf(int boards) {
        LevelData level;
        for (int i = 1; i <= boards; ++i) level.BoardsList.emplace_back().UniqueTiles = i;
        return level;
    }
    void Save(const char* name, int boards) {
        ASSERT_TRUE(levels.SaveLevel(*LevelName::Parse(name), LevelOf(boards)).Success());
    }
    /// "lvl_1:3 …", with the first board's icons.
    std::string Content() {
        std::string text;
        for (const LevelName& name : levels.Names()) {
            const auto level = levels.TryLoadLevel(name);
            text += name.ToString() + ":" + std::to_string(level.Data.BoardsList.at(0).UniqueTiles) + "/" +
                    std::to_string(level.Data.BoardsList.size()) + " ";
        }
        return text;
    }

    TempFolder folder;
    LevelFileHelper levels{folder.path};
};

TEST_F(LevelFolderTest, TellsWhatItCannotDo) {
    LogRecorder log;
    EXPECT_EQ(levels.TryLoadLevel({}).Messages().at(0), "There is no level lvl_1.");
    std::ofstream(folder.path / "lvl_1.json") << "{";
    EXPECT_TRUE(levels.TryLoadLevel({}).Failed());
    // A folder in the place of the file can't be replaced.
    std::filesystem::create_directories(folder.path / "lvl_2.json/x");
    EXPECT_TRUE(levels.SaveLevel({.Number = 2}, LevelOf(1)).Failed());
}

TEST_F(LevelFolderTest, CopiesAndMovesRanges) {
    Save("1", 1);
    Save("2", 2);
    Save("4", 3);
    EXPECT_EQ(levels.OverrideLevels({.From = 1, .To = 9, .MoveTo = 2}).Data, 3);
    EXPECT_EQ(Content(), "lvl_1:1/1 lvl_2:1/1 lvl_3:1/2 lvl_4:1/3 lvl_5:1/3 ");
    EXPECT_EQ(levels.OverrideLevels({.From = 2, .To = 3, .VariantTo = "easy"}).Data, 2);
    EXPECT_EQ(levels.OverrideLevels({.From = 4, .To = 5, .MoveTo = 1, .DeleteOriginal = true}).Data, 2);
    EXPECT_EQ(Content(), "lvl_1:1/3 lvl_2:1/3 lvl_2_easy:1/1 lvl_3:1/2 lvl_3_easy:1/2 ");
    // Onto itself it would lose the only copy.
    EXPECT_EQ(levels.OverrideLevels({.From = 1, .To = 1, .MoveTo = 1, .DeleteOriginal = true}).Data, 0);
    EXPECT_EQ(levels.Names().size(), 5u);
}

TEST_F(LevelFolderTest, FindsTheLevelBeside) {
    for (const char* name : {"1", "3", "4_easy"}) Save(name, 1);
    const struct {
        const char* from;
        int direction;
        const char* expected;
    } cases[] = {{"1", 1, "lvl_3"}, {"2", 1, "lvl_3"},  {"3", 1, "lvl_4_easy"},
                 {"4_easy", 1, ""}, {"3", -1, "lvl_1"}, {"1", -1, ""}};
    for (const auto& [from, direction, expected] : cases) {
        const auto found = levels.FindNeighbour(*LevelName::Parse(from), direction);
        EXPECT_EQ(found ? found->ToString() : "", expected) << from << " " << direction;
    }
}

TEST_F(LevelFolderTest, RemovesFirstBoards) {
    Save("1", 1);
    Save("2", 3);
    Save("3", 2);
    EXPECT_EQ(levels.RemoveFirstBoards(1, 2).Data, 1);
    EXPECT_EQ(Content(), "lvl_1:1/1 lvl_2:2/2 lvl_3:1/2 ");
    Save("2_easy", 2);
    EXPECT_EQ(levels.RemoveFirstBoards(1, 3, "easy").Data, 1);
    EXPECT_EQ(Content(), "lvl_1:1/1 lvl_2:2/2 lvl_2_easy:2/1 lvl_3:1/2 ");
}

TEST(LevelTableTest, ComesBackFromItsText) {
    LevelData level;
    level.IsHardLevel = true;
    SingleBoard& board = level.BoardsList.emplace_back();
    board.UniqueTiles = 4;
    board.GoldenTilesCount = 3;
    board.TilesList.resize(3);
    board.TilesList[0].SpecialTileType = SpecialTileType::Lock;
    board.TilesList[1].SpecialEffects = {SpecialTileEffect::Water};
    board.TilesList[2].Stacked = true;
    board.TilesList[2].StackSize = 5;
    const LevelDesignData row = Summarize("lvl,7\n", level);
    const std::string text = CsvSerializer::Serialize(',', {row});
    const auto rows = CsvSerializer::Deserialize(',', text);
    ASSERT_EQ(rows.size(), 1u);
    EXPECT_EQ(rows[0].Level, "lvl 7");
    EXPECT_EQ(rows[0].TotalTiles, "7");
    EXPECT_EQ(rows[0].LockAndKey, "1");
    EXPECT_EQ(rows[0].WaterTiles, "4");
    EXPECT_EQ(rows[0].Hard, "V");
    EXPECT_EQ(CsvSerializer::Serialize(',', rows), text);
    EXPECT_EQ(CsvSerializer::Deserialize(',', "WaterTiles,Other,\r\n3,4,\r\n").at(0).WaterTiles, "3");
    EXPECT_TRUE(CsvSerializer::Deserialize(',', CsvSerializer::Serialize(',', {})).empty());
    EXPECT_THROW(CsvSerializer::Deserialize(',', "Level,\n1,2,3,\n"), std::runtime_error);
}

}  // namespace
}  // namespace vantrel
