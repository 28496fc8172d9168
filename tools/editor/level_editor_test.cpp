/*
 * Plays an author at the level editor: pointer and key events go into a windowless runtime, and
 * the results are read from labels, popups and the level files on disk. The fixture opens level 1
 * in a temporary folder. Building the editor anew on the same folders stands for ending and
 * restarting it, so files and drafts carry over from one editor to the next. Input takes effect
 * over several frames, which is why the helpers run some after what they send. Saved tiles are
 * read back from disk rather than from the editor's document, so such a check covers drawing,
 * saving and loading at once.
 */
#include <gtest/gtest.h>

#include "engine/input/keys.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/text/label.h"
#include "engine/ui/canvas.h"
#include "framework/client/parts.h"
#include "framework/popups/components.h"
#include "framework/ui/components.h"
#include "game/level/wing.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"
#include "tools/editor/level_editor.h"

namespace vantrel {
namespace {

/// The editor as its author has it: with a mouse, a keyboard and a folder of levels.
class LevelEditorTest : public testing::Test {
protected:
    LevelEditorTest() {
        Parts parts;
        OpenPlay(parts);
        OpenSpecialTiles(parts);
        runtime.components.Add(AddFrameworkUiComponents);
        runtime.components.Add(AddPopupComponents);
        runtime.components.Add(parts.Components());
        Start("1");
    }

    // Destroys the editor that is there, if any, and makes a new one on the same folders. What the
    // old one left on disk is all the new one can know of it. A test that writes a level file by
    // hand calls this again, because the constructor has already opened level 1.
    void Start(const std::string& level) {
        if (canvas) canvas->Destroy();
        canvas = runtime.scene.Create("Canvas");
        canvas->Add<Canvas>();
        editor = canvas->AddChild("LevelEditor").Add<LevelEditor>();
        editor->Initialize({.Levels = folder.path / "levels", .Data = folder.path / "data"});
        editor->Start(level);
        Frames();
    }
    // One frame would not do: a change is shown in the frame after it, and saving waits a frame
    // for the text field to hand over its value.
    void Frames() {
        for (int i = 0; i < 3; ++i) runtime.Step(1 / 60.0, 1 / 60.0);
    }
    // Throws where nothing is found, so that a wrong name ends the test with a clear message.
    // Tests that expect a part to be absent ask canvas->FindBelow instead.
    SceneObject& Part(const char* name) {
        SceneObject* part = canvas->FindBelow(name);
        if (!part) throw std::runtime_error(std::string("there is no ") + name);
        return *part;
    }
    Vec2 PlaceOf(Vec2i cell) {
        SceneObject& board = Part("board");
        const Box box = board.Rect()->LocalBox();
        const Vec2 size{box.Size().x / GridSize.x, box.Size().y / GridSize.y};
        // Counts cells from the corner of the grid and adds a half to hit the middle: the cell at
        // GridMin gives 0.5, 0.5, which is half a cell away from box.min.
        const Vec2 steps{static_cast<float>(cell.x - GridMin.x) + 0.5f,
                         static_cast<float>(cell.y - GridMin.y) + 0.5f};
        return board.ToWorld(box.min + steps * size);
    }
    void Drag(Vec2 from, Vec2 to, int button = 0) {
        runtime.input.PointerDown(runtime.scene, from, button);
        // A real drag passes a point on its way. With equal ends this is skipped, and press and
        // release in one place make a click.
        if (from != to) runtime.input.PointerMoved(runtime.scene, (from + to) / 2);
        runtime.input.PointerMoved(runtime.scene, to);
        runtime.input.PointerUp(runtime.scene, to, button);
        Frames();
    }
    void Drag(Vec2i from, Vec2i to) { Drag(PlaceOf(from), PlaceOf(to)); }
    /// A click that comes late enough to be meant for what is shown now.
    void ClickAt(Vec2 place, int button = 0) {
        // Lets the debounce time run out first. Drag alone doesn't wait, so calling it with one
        // place twice makes a click that follows too quickly.
        runtime.Step(Input::DebounceTime, Input::DebounceTime);
        Drag(place, place, button);
    }
    void Click(Vec2i cell, int button = 0) { ClickAt(PlaceOf(cell), button); }
    void Click(SceneObject& part) { ClickAt(part.Rect()->WorldCenter()); }
    void Click(const char* name) { Click(Part(name)); }
    void Type(std::string_view keys) {
        runtime.input.TextEntered(keys);
        Frames();
    }
    /// Of the first board, as it lies in the file.
    std::vector<TileData> SavedTiles(const char* name = "1") {
        // Saves the open level, whatever name is given; the name only chooses the file that is
        // read afterwards. One question is answered with yes, be it about a faulty level or about
        // a file that others have changed, so a test that cares about the question has to save by
        // hand.
        Type(std::string(1, Keys::Control('S')));
        if (Part("message").IsActive()) Click("yes");
        const auto level = LevelFileHelper(folder.path / "levels").TryLoadLevel(*LevelName::Parse(name));
        // A file that can't be loaded gives an empty list too, so an empty result alone does not
        // prove that an empty board was saved.
        return level.Success() ? level.Data.BoardsList.at(0).TilesList : std::vector<TileData>();
    }
    // Leaves the plain tile in hand: a click on another free cell afterwards draws a second one.
    void SaveOneTile() {
        Click("Plain");
        Click({0, 0});
        EXPECT_EQ(SavedTiles().size(), 1u);
    }
    /// Changes the level's file, as another author could: to a board of one row.
    void SaveElsewhere(const std::string& row) {
        // Goes past the editor, straight to the disk. One letter makes one tile: "ooo" is a board
        // of three.
        WriteFile(folder.path / "levels/lvl_1.json",
                  R"({"boards": [{"icons": 1, "layers": [[")" + row + R"("]]}]})");
    }

    // Members are made in this order and destroyed in reverse. The log is there before the runtime
    // starts and after it ends, and the folder has to exist before the runtime takes its path from
    // it.
    LogRecorder log;
    TempFolder folder;
    Runtime runtime{{.data = folder.path / "game",
                     .content = "packed",
                     .arguments = {},
                     .windowSize = {1400, 1000},
                     .isVisible = false,
                     .isStepped = true}};
    Ref<SceneObject> canvas;
    Ref<LevelEditor> editor;
};

TEST_F(LevelEditorTest, DrawsWithTheMouse) {
    Click("Plain");
    for (const Vec2i cell : {Vec2i{-5, 0}, Vec2i{-2, 0}, Vec2i{1, 0}}) Click(cell);
    // Button 3 on an empty cell puts the tile out of hand, so the next click draws nothing and
    // three tiles stay three. On a tile, as further down, the same button adds it to the
    // selection.
    Click({0, 5}, 3);  // that is enough
    Click({0, 5});
    auto tiles = SavedTiles();
    ASSERT_EQ(tiles.size(), 3u);
    const Vec2i first = tiles[0].Position;

    // A rectangle around the first two, and the third one in addition.
    Drag(Vec2i{-7, -3}, Vec2i{-2, 2});
    EXPECT_EQ(Part("subject").Get<Label>()->Text(), "2 tiles: Plain");
    Click({1, 0}, 3);
    EXPECT_EQ(Part("subject").Get<Label>()->Text(), "3 tiles: Plain");
    // The mouse takes hold of the third tile only, but the selection moves as one: from 1, 0 to 2,
    // 3 is a shift of 1, 3, and that is checked on the first tile. One undo takes the whole move
    // back.
    Drag(Vec2i{1, 0}, Vec2i{2, 3});
    tiles = SavedTiles();
    EXPECT_EQ(tiles[0].Position, first + (Vec2i{1, 3}));
    Type(std::string(1, Keys::Control('Z')));
    EXPECT_EQ(SavedTiles()[0].Position, first);

    Click("tie");
    Drag(Vec2i{-5, 0}, Vec2i{1, 0});
    // The third tile is called 3 here, though its index in the list is 2. Dragging between the
    // same two tiles the other way round unties them again.
    EXPECT_EQ(SavedTiles()[0].Connections, std::vector{3});
    Drag(Vec2i{1, 0}, Vec2i{-5, 0});
    EXPECT_TRUE(SavedTiles()[0].Connections.empty());
    // The text after << is only evaluated when the check fails, so front() is not called on an
    // empty log.
    EXPECT_EQ(log.Count(LogType::Error), 0) << log.lines.front().message;
}

/// A box that lies on a tile comes last in the file, after the belt on which its tiles fall.
TEST_F(LevelEditorTest, ChecksTheLevelAsItWillBeSaved) {
    // Tile 4 lies at the position of tile 1 and stands before the belt, tile 5, in this text.
    // Saving would put it after the belt, and the fault must be found for that order, not for the
    // one that was read.
    WriteFile(folder.path / "levels/lvl_1.json", R"({"BoardsList": [{"UniqueTiles": 3, "TilesList": [
{"Id": 1, "Position": {"x": -1, "y": 2}}, {"Id": 2, "Position": {"x": -5, "y": -6}},
{"Id": 3, "Position": {"x": 3, "y": -6}},
{"Id": 4, "Position": {"x": -1, "y": 2}, "SpecialTileType": 34, "IsFixed": true, "GoodyBagTiles": [{"TilesCount": 3}]},
{"Id": 5, "Position": {"x": -3, "y": 0}, "SpecialTileType": 22, "IsFixed": true, "TileSize": {"x": 6, "y": 2},
 "GoodyBagTiles": [{"TilesCount": 3}]}]}]})");
    Start("1");
    EXPECT_EQ(Part("faults").Get<Label>()->Text(), "All conveyor tiles have to be exposed.\nBoard numbed 1");
}

TEST_F(LevelEditorTest, AKeyThatIsHeldActsOnce) {
    Click("Plain");
    Click({-4, 0});
    // Sends one real press and two repeats. The flag is set back at the end, or the Control-S of
    // SavedTiles would count as a repeat as well.
    const auto hold = [this](char key) {
        for (const bool isRepeated : {false, true, true}) {
            runtime.input.KeyPressed(isRepeated);
            Type(std::string(1, key));
        }
        runtime.input.KeyPressed(false);
    };
    hold(Keys::Right);  // arrows go on
    hold(Keys::Enter);
    const auto tiles = SavedTiles();
    ASSERT_EQ(tiles.size(), 2u);
    // Three steps to the right lead from the first tile to a place 3 further on. Enter came three
    // times as well but drew once, which makes two tiles in all.
    EXPECT_EQ(tiles[1].Position.x, tiles[0].Position.x + 3);
}

TEST_F(LevelEditorTest, PutsBoardsIntoAnotherOrder) {
    Click("Plain");
    Click({0, 0});
    Click("add");
    EXPECT_TRUE(SavedTiles().size() == 1);
    // The new, empty board is the open one. Moved to the front it becomes the board that
    // SavedTiles reads, so the list is empty until it moves back behind the board with the tile.
    Click("moveLeft");
    EXPECT_TRUE(SavedTiles().empty());
    Click("moveLeft");  // there is nothing before it
    Click("moveRight");
    EXPECT_EQ(SavedTiles().size(), 1u);
    Type(std::string(1, Keys::Control('Z')));
    EXPECT_TRUE(SavedTiles().empty());
}

TEST_F(LevelEditorTest, TakesNumbersFromTheKeyboard) {
    Click("Plain");
    Click({0, 0});
    // Puts the tile out of hand, so that the next click selects the one on the board and the
    // number is set for that one, not for tiles still to be drawn.
    Click({0, 5}, 3);
    Click({0, 0});
    SceneObject& pile = *Part("Pile of").Find("number");
    const Vec2 place = pile.Rect()->WorldCenter();
    ClickAt(place);
    Type("3");
    Type("[\n");  // no shortcut while a number is typed, and no number
    EXPECT_EQ(SavedTiles().at(0).StackSize, 3);
    ClickAt(place);
    // There is no Enter here: the 4 is still being typed when Control-S comes, and the save has to
    // take it along.
    Type(std::string(1, Keys::Back) + "4");
    EXPECT_EQ(SavedTiles().at(0).StackSize, 4) << "what is saved is what one sees";
}

TEST_F(LevelEditorTest, LosesNothingThatIsNotSaved) {
    Click("Plain");
    Click({0, 0});
    editor->KeepDraft();
    Click("name");
    Type("2\n");
    ASSERT_TRUE(Part("message").IsActive());
    Click("no");
    EXPECT_EQ(Part("name").Find("text")->Get<Label>()->Text(), "lvl_1");

    WriteFile(folder.path / "levels/lvl_3.json", "{");
    for (const char* level : {"2", "3"}) {
        Start(level);  // as after a crash
        ASSERT_TRUE(Part("yes").IsActive());
        // Much time passes while the question about the draft is open. Neither that nor KeepDraft
        // may replace the waiting draft with the level that was asked for, even when, as with 3,
        // its file can't be read.
        runtime.Step(1 / 60.0, 11);
        editor->KeepDraft();  // and closed before there was an answer
    }
    Start("2");
    Click("yes");
    // The draft opens under its own name although level 2 was asked for: the tile is found in
    // lvl_1, the file that SavedTiles reads by default.
    EXPECT_EQ(SavedTiles().size(), 1u);
    Start("2");
    EXPECT_FALSE(Part("message").IsActive());
}

TEST_F(LevelEditorTest, TheDraftHasTheLastChange) {
    Click("Plain");
    Click({-4, 0});
    Click({0, 0});
    // KeepDraft isn't called in this test. The editor has to keep the draft by itself, with both
    // tiles and not just the first.
    runtime.Step(1 / 60.0, 11);  // and nobody touches anything meanwhile
    Start("1");
    Click("yes");
    EXPECT_EQ(SavedTiles().size(), 2u);
}

TEST_F(LevelEditorTest, WritesOverNobodyElsesChanges) {
    SaveOneTile();
    SaveElsewhere("ooo");
    // Gives the editor time to look at the file again. Nothing is unsaved, so it takes the three
    // tiles without asking.
    runtime.Step(1 / 60.0, 2);
    Frames();
    EXPECT_FALSE(Part("message").IsActive()) << "nothing would be lost";
    Click({0, 5}, 3);
    Drag(Vec2i{-7, -6}, Vec2i{6, 6});
    EXPECT_EQ(Part("subject").Get<Label>()->Text(), "3 tiles: Plain");

    Type(std::string(1, Keys::Delete));
    SaveElsewhere("oooooo");
    runtime.Step(1 / 60.0, 2);
    Frames();
    EXPECT_FALSE(Part("message").IsActive()) << "a key that is on its way would answer";
    Type(std::string(1, Keys::Control('S')));
    ASSERT_TRUE(Part("message").IsActive());
    // No keeps the author's own version, yes takes the one on disk. SavedTiles would answer yes if
    // the question came again and end up with six tiles, so zero also shows that it is asked only
    // once.
    Click("no");
    EXPECT_EQ(SavedTiles().size(), 0u) << "they have chosen their own";

    Click("Plain");
    Click({0, 0});
    SaveElsewhere("oooooo");
    Type(std::string(1, Keys::Control('S')));
    Click("yes");
    EXPECT_EQ(SavedTiles().size(), 6u);
    // Taking the others' version is a step that can be undone, and undoing it brings back the
    // single tile drawn before.
    Type(std::string(1, Keys::Control('Z')));
    EXPECT_EQ(SavedTiles().size(), 1u) << "their own";

    std::filesystem::remove(folder.path / "levels/lvl_1.json");
    runtime.Step(1 / 60.0, 2);
    EXPECT_EQ(SavedTiles().size(), 1u) << "a level isn't lost with its file";
    std::filesystem::remove(folder.path / "levels/lvl_1.json");
    // Nothing was changed since the last save, but with its file gone the level counts as changed,
    // so a draft is kept.
    editor->KeepDraft();
    Start("1");
    Click("yes");
    EXPECT_EQ(SavedTiles().size(), 1u) << "nor when the editor ends";
}

TEST_F(LevelEditorTest, WritesOverNoLevelThatItCannotRead) {
    const std::filesystem::path file = folder.path / "levels/lvl_1.json", away = folder.path / "away";
    const auto hide = [&] {
        std::filesystem::rename(file, away);
        std::filesystem::create_symlink(file, file);  // is there, and nobody can open it
    };
    SaveOneTile();
    Click({-4, 0});
    hide();
    Type(std::string(1, Keys::Control('S')));
    Click("yes");  // though two tiles make no level
    // Had the save replaced what it could not read, an ordinary file would lie here instead of the
    // link.
    EXPECT_TRUE(std::filesystem::is_symlink(file));
    Click("ok");
    std::filesystem::rename(away, file);
    EXPECT_EQ(SavedTiles().size(), 2u) << "what was drawn meanwhile is still there";

    Start("2");
    Click("Plain");
    Click({0, 0});
    Click("name");
    Type("1\n");
    // Comes after the question was raised, so that reading fails just when the open level is about
    // to be given up. Level 2 has to stay open then.
    hide();
    Click("yes");  // leaves what was drawn behind
    EXPECT_EQ(Part("name").Find("text")->Get<Label>()->Text(), "lvl_2") << "not lvl_1 without its tiles";
    EXPECT_TRUE(Part("ok").IsActive());
}

TEST_F(LevelEditorTest, ADraftWritesOverNobodyElsesChanges) {
    SaveOneTile();
    Click({-4, 0});
    editor->KeepDraft();
    SaveElsewhere("ooo");
    Start("1");
    Click("yes");
    // The draft carries the text its file had when the author began. The file now holds three
    // tiles, so the difference is noticed even though this editor never saw the older text.
    Type(std::string(1, Keys::Control('S')));
    ASSERT_TRUE(Part("message").IsActive());
    Click("yes");
    EXPECT_EQ(SavedTiles().size(), 3u);
}

TEST_F(LevelEditorTest, NumbersKeepToTheStepsOfTheirField) {
    SceneObject &seconds = Part("Coin rush (0 none)"), &slider = *seconds.Find("slider");
    // A reference to the label's own text, so it shows the current number after each click and
    // each entry below.
    const std::string& shown = seconds.Find("number/text")->Get<Label>()->Text();
    const Vec2 middle = slider.Rect()->WorldCenter();
    for (const float way : {0.0f, 0.3f, 0.4f, 0.5f}) {
        ClickAt(middle + Vec2{way, 0});
        EXPECT_TRUE(shown.ends_with('0') || shown.ends_with('5')) << shown;
    }
    for (const auto& [typed, taken] :
         {std::pair("23", "20"), std::pair("9999", "900"), std::pair("x", "0")}) {
        Click(*seconds.Find("number"));
        Type(typed);
        Type("\n");
        EXPECT_EQ(shown, taken);
    }
}

TEST_F(LevelEditorTest, CopiesLevelsAsTheWindowSays) {
    SaveOneTile();
    Click({-4, 0});
    Click("files");
    Click("yes");  // to save that, too
    Click("yes");  // though two tiles make no level
    const auto type = [this](const char* field, std::string_view text) {
        SceneObject& place = *Part(field).Find("text");
        const Vec2 center = place.Rect()->WorldCenter();
        ClickAt(center);
        Type(text);
        Type("\n");
    };
    const auto press = [this](const char* field) {
        const Vec2 center = Part(field).Find("switch")->Rect()->WorldCenter();
        ClickAt(center);
    };
    // Pressed twice, the switch is back where it was, and lvl_1 is still there at the end.
    press("Delete the originals");
    press("Delete the originals");
    Click("override");
    EXPECT_FALSE(Part("yes").IsActive()) << "they are not said to go anywhere";
    Click("ok");
    // The later number replaces 600, and a text that is no number leaves 1449 in force. So one
    // copy is made, not two.
    type("Copy to level", "600");
    type("Copy to level", "1449");
    type("Copy to level", "nowhere");
    Click("override");
    // The second of two quick clicks on the button falls on "Yes", and must not count.
    const Vec2 place{Part("yes").Rect()->WorldCenter().x, Part("override").Rect()->WorldCenter().y};
    Click("no");
    ClickAt(place);
    Drag(place, place);
    ASSERT_TRUE(Part("yes").IsActive());
    Click("yes");
    const LevelFileHelper levels(folder.path / "levels");
    EXPECT_EQ(levels.Names(), (std::vector<LevelName>{{.Number = 1}, {.Number = 1449}}));
    EXPECT_EQ(levels.TryLoadLevel({.Number = 1449}).Data.BoardsList.at(0).TilesList.size(), 2u);
}

TEST_F(LevelEditorTest, LevelFilesCanBeCopiedWithoutWhatIsNotSaved) {
    SaveOneTile();
    Click({-4, 0});
    Click("files");
    Click("no");
    EXPECT_TRUE(Part("override").IsActive());
    const LevelFileHelper levels(folder.path / "levels");
    EXPECT_EQ(levels.TryLoadLevel({.Number = 1}).Data.BoardsList.at(0).TilesList.size(), 1u);
}

TEST_F(LevelEditorTest, FilesOfOtherKindsAreNotTakenForLevelsOfThatNumber) {
    SaveOneTile();
    // Has the number 1 like lvl_1, which lies in the same folder. If the window took over the bare
    // number, it would offer to work on lvl_1, a level that isn't open.
    Start("dc_lvl_1");
    Click("files");
    Click("removeFirst");
    EXPECT_FALSE(Part("yes").IsActive());
    EXPECT_EQ(Part("message").FindBelow("message")->Get<Label>()->Text(), "Can't parse range values");
}

TEST_F(LevelEditorTest, EndsWhileSomebodyTypes) {
    for (const char* field : {"top/name", "right/fields/Icons/number"}) {
        Start("1");
        const Vec2 place = Part("screen").Find(field)->Rect()->WorldCenter();
        ClickAt(place);
        Type("x");
        // The field still has the typing when its editor goes away. The frames afterwards give
        // anything left over the chance to run, and an exception from it would show in the log.
        canvas->Destroy();
        Frames();
    }
    EXPECT_EQ(log.Count(LogType::Exception), 0);
}

TEST_F(LevelEditorTest, ExplainsTheFieldBelowTheMouse) {
    runtime.input.PointerMoved(runtime.scene, Part("Adds seconds").Rect()->WorldCenter());
    Frames();
    EXPECT_NE(Part("hint").Get<Label>()->Text().find("clocks"), std::string::npos);
}

TEST_F(LevelEditorTest, KeepsPresets) {
    Click("Plain");
    Click({-4, 0});
    Click({0, 0});
    Click({0, 5}, 3);
    Drag(Vec2i{-7, -6}, Vec2i{6, 6});
    Click("keep");
    // Keeps a second time so that the text before the latest one holds the preset as well. That is
    // the one read after the latest has been spoiled.
    Click("keep");
    WriteFile(folder.path / "data/presets.json", "{");  // leaves the text before it
    Start("2");
    // Level 1 was never saved, so its draft may be offered here. Declining it leaves level 2 open,
    // where the preset is to go.
    if (Part("message").IsActive()) Click("no");
    Click("preset");
    EXPECT_EQ(SavedTiles("2").size(), 2u);
    Click("remove preset");
    Click("yes");
    EXPECT_EQ(canvas->FindBelow("preset"), nullptr);
}

TEST_F(LevelEditorTest, NewTilesLookAsTheyWillLie) {
    Click("Plain");
    const Vec2 place = Part("Pile of").Find("number")->Rect()->WorldCenter();
    ClickAt(place);
    Type("4\n");
    // With nothing selected the number applies to the tile in hand, and a pile of 4 is shown as 4
    // pictures at the mouse.
    EXPECT_EQ(Part("ghost").Children().size(), 4u);
    Click("Magic box");
    EXPECT_EQ(Part("ghost").FindBelow("number")->Get<Label>()->Text(), "3");
}

TEST_F(LevelEditorTest, ShowsABeltThatCarriesNothing) {
    for (const char* kind : {"Belt", "Lift"}) {
        Click(kind);
        Click({0, 0});
        Click({0, 7}, 3);
        Click({0, 0});
        const Vec2 place = Part("Holds").Find("text")->Rect()->WorldCenter();
        ClickAt(place);
        // Empties the field by hand, one character for each key. Ten are enough for the short text
        // that a new belt or lift has there.
        for (int i = 0; i < 10; ++i) Type(std::string(1, Keys::Back));
        Type("\n");
        EXPECT_TRUE(SavedTiles().at(0).GoodyBagTiles.empty());
        EXPECT_NE(canvas->FindBelow("Tile_1"), nullptr) << kind;
        // Clears the board for the next kind, which is looked up at index 0 and as Tile_1 again.
        Type(std::string(1, Keys::Delete));
    }
}

}  // namespace
}  // namespace vantrel
