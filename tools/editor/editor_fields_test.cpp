/*
 * Checks the fields by using them as a panel does: a test looks one up by name, calls its setter
 * and reads the result back from the document. The fixture places two plain tiles and selects
 * both, which shows whether a setter reaches the whole selection or leaves a tile alone.
 */
#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "tools/editor/editor_fields.h"
#include "tools/editor/level_document.h"

namespace vantrel {
namespace {

class EditorFieldsTest : public testing::Test {
protected:
    // The tests count on the two tiles having the ids 1 and 2.
    EditorFieldsTest() {
        for (int i = 0; i < 2; ++i) {
            document.StartPlacing(SpecialTileType::Undefined);
            document.CreateTileFromGhost();
        }
        document.SetSelectedTiles({1, 2});
    }
    void Convert(SpecialTileType kind) {
        document.SetSelectedTiles({1, 2});
        document.ConvertCurrentTile(kind);
    }
    // Fetches the lists anew on each call, so the value is the present one and fields that depend
    // on an earlier change are found. The copy outlives its list, as its setters refer to the
    // document.
    EditorField Field(const std::string& name) {
        for (auto* fields : {&GetTileFields, &GetLevelFields}) {
            for (EditorField& field : fields(document)) {
                if (field.Name == name) return field;
            }
        }
        ADD_FAILURE() << "there is no field " << name;
        return {};
    }

    LevelDocument document;
};

TEST_F(EditorFieldsTest, ChangeAllSelectedTiles) {
    Field("Icon (0 any)").Set(3);
    Field("Pile of").Set(4);
    // This field exists only because the tiles have become piles one line before. 2 is the third
    // word, Left.
    Field("Leans").Set(2);
    Field("Ice").Set(1);
    for (const int id : {1, 2}) {
        const TileData& tile = *document.GetItemWithId(id);
        EXPECT_EQ(tile.IconIndex, 3);
        EXPECT_TRUE(tile.Stacked);
        EXPECT_EQ(tile.StackSize, 4);
        EXPECT_EQ(tile.StackDirection, StackDirection::Left);
        EXPECT_TRUE(tile.HasSpecialTileEffect(SpecialTileEffect::Frozen));
    }
    Field("Pile of").Set(1);
    EXPECT_FALSE(document.GetItemWithId(1)->Stacked);
    // A slider that is dragged makes one step.
    Field("Width").Set(3);
    Field("Width").Set(4);
    // One step takes back both widths: the tile is 2 wide again, not 3.
    document.Undo();
    EXPECT_EQ(document.GetItemWithId(1)->TileSize, (Vec2i{2, 2}));
}

// Both tiles are selected, but just the first may change. They are compared as JSON, so a change
// to another member would show too.
TEST_F(EditorFieldsTest, LeaveAloneWhatTheyAreNotFor) {
    const struct {
        SpecialTileType first, second;
        const char* field;
        int value;
    } cases[] = {{SpecialTileType::Key, SpecialTileType::Gift, "Colour", 2},
                 {SpecialTileType::Reward, SpecialTileType::Undefined, "Reward", 3},
                 {SpecialTileType::Reward, SpecialTileType::Reward, "Reward", 3},
                 {SpecialTileType::Undefined, SpecialTileType::Reward, "Icon (0 any)", 7},
                 {SpecialTileType::GoodyBag, SpecialTileType::Undefined, "Holds", 0}};
    for (const auto& [first, second, field, value] : cases) {
        document.SetSelectedTiles({1});
        document.ConvertCurrentTile(first);
        document.SetSelectedTiles({2});
        document.ConvertCurrentTile(second);
        const std::string before = ToJson(*document.GetItemWithId(2));
        const std::string own = ToJson(*document.GetItemWithId(1));
        document.SetSelectedTiles({1, 2});
        // A value of 0 marks the field that takes a text. "7" is valid there and means seven plain
        // tiles.
        if (value)
            Field(field).Set(value);
        else
            Field(field).SetText("7");
        EXPECT_EQ(ToJson(*document.GetItemWithId(2)), before) << field;
        EXPECT_NE(ToJson(*document.GetItemWithId(1)), own) << field;
    }
}

/// Large tiles that changed places with small ones would lie over their neighbours.
TEST_F(EditorFieldsTest, FixNewTilesOfAnotherSize) {
    // While a tile is being placed, the fields are about that one. A width of 4 makes it stay when
    // shuffled, and back at 2 this is off again.
    document.StartPlacing(SpecialTileType::Joker);
    Field("Width").Set(4);
    EXPECT_EQ(Field("Stays when shuffled").Value, 1);
    Field("Width").Set(2);
    EXPECT_EQ(Field("Stays when shuffled").Value, 0);
    document.SetSelectedTiles({1});
    Field("Width").Set(4);
    EXPECT_EQ(Field("Stays when shuffled").Value, 0) << "it lies there already, and its author has said so";
}

TEST_F(EditorFieldsTest, ReadWhatContainersHold) {
    Convert(SpecialTileType::GoodyBag);
    EXPECT_EQ(Field("Holds").Text, "3");
    // Uneven spaces and a lower-case name are accepted here, and the text comes back in the usual
    // form further down.
    Field("Holds").SetText("5, 1 Key 2,2 joker");
    const auto& content = document.GetItemWithId(2)->GoodyBagTiles;
    // Stops the test here if the size is wrong, since the next lines read the second entry.
    ASSERT_EQ(content.size(), 3u);
    EXPECT_EQ(content[1].SpecialTileType, SpecialTileType::Key);
    EXPECT_EQ(content[1].SpecialTileVariation, 2);
    // The first has no count, "-1" and "1000000" are out of range, and the others name nothing
    // that fits inside. What was set before has to survive them all.
    for (const char* nonsense : {"five", "3 Dragon", "-1", "1000000", "3 Rope", "3 Stone", "1 Belt", "3 Big"})
        Field("Holds").SetText(nonsense);
    EXPECT_EQ(Field("Holds").Text, "5, 1 Key 2, 2 Joker");
    Convert(SpecialTileType::Curtains);
    // The first two are the same list written in two ways, and the third is refused and leaves it
    // as it was.
    for (const char* typed : {"3 5", "3, 5", "3 peaches"}) {
        Field("Certain icons").SetText(typed);
        EXPECT_EQ(document.GetItemWithId(1)->CurtainIconIndices, (std::vector<int>{3, 5})) << typed;
    }
}

TEST_F(EditorFieldsTest, ChangeTheLevel) {
    Field("Icons").Set(7);
    Field("Hard level").Set(1);
    Field("Coin rush (0 none)").Set(90);
    EXPECT_EQ(document.Board().UniqueTiles, 7);
    EXPECT_TRUE(document.Level().IsHardLevel);
    EXPECT_TRUE(document.Level().IsCoinRush);
    EXPECT_EQ(Field("Coin rush (0 none)").Value, 90);
    // With nothing selected there is no sample, so there are no fields for tiles.
    document.SetSelectedTiles({});
    EXPECT_TRUE(GetTileFields(document).empty());
}

}  // namespace
}  // namespace vantrel
