#include <gtest/gtest.h>

#include "game/level/levels/level_drawing.h"
#include "tools/editor/board_order.h"
#include "tools/editor/level_document.h"

namespace vantrel {
namespace {

using Ids = std::vector<int>;

/// Places plain tiles where they are wanted.
class LevelDocumentTest : public testing::Test {
protected:
    void Place(const std::vector<Vec2i>& cells, SpecialTileType kind = SpecialTileType::Undefined) {
        document.StartPlacing(kind);
        for (const Vec2i cell : cells) {
            document.UpdateSelectedItemsPosition(cell - document.Ghost()->Position);
            document.CreateTileFromGhost();
        }
        document.StopPlacing();
    }
    Ids Order() const {
        Ids ids;
        for (const TileData& tile : document.Board().TilesList) ids.push_back(tile.Id);
        return ids;
    }
    Ids Layers() const {
        Ids layers;
        for (const TileData& tile : document.Board().TilesList) layers.push_back(tile.Layer);
        return layers;
    }
    Vec2i PlaceOf(int id) const { return document.GetItemWithId(id)->Position; }

    LevelDocument document;
};

TEST_F(LevelDocumentTest, LaysTilesOnEachOther) {
    Place({{0, 0}, {1, 1}, {2, 2}});
    EXPECT_EQ(Layers(), (Ids{0, 1, 2}));
    Place({{2, 2}});
    EXPECT_EQ(Layers(), (Ids{0, 1, 2, 3}));
    EXPECT_EQ(TryFindDuplicatedTiles(document.Board()), std::set<int>{4});
    EXPECT_FALSE(IsExposed(document.Board(), *document.GetItemWithId(3)));
    EXPECT_TRUE(IsExposed(document.Board(), *document.GetItemWithId(4)));
    EXPECT_EQ(document.TileAt({3, 3})->Id, 4);
    EXPECT_EQ(document.TileAt({4, 0}), nullptr);
}

TEST_F(LevelDocumentTest, MovesTilesThroughTheirHeap) {
    Place({{0, 0}, {1, 0}, {0, 1}, {-5, -5}});
    document.SetSelectedTiles({2});
    document.LayerUp();
    EXPECT_EQ(Order(), (Ids{1, 3, 2, 4}));
    EXPECT_EQ(Layers(), (Ids{0, 1, 2, 0}));
    document.LayerUp();  // it lies on top
    EXPECT_EQ(Order(), (Ids{1, 3, 2, 4}));
    document.LayerDown();
    document.LayerDown();
    EXPECT_EQ(Order(), (Ids{2, 1, 3, 4}));
    document.LayerDown();
    EXPECT_EQ(Order(), (Ids{2, 1, 3, 4}));
    // Two together pass the third and keep their own order.
    document.SetSelectedTiles({2, 1});
    document.LayerUp();
    EXPECT_EQ(Order(), (Ids{3, 2, 1, 4}));
    document.LayerDown();
    EXPECT_EQ(Order(), (Ids{2, 1, 3, 4}));
    // One that passes a tile under it alone takes the other along.
    document.Open({});
    Place({{0, 0}, {2, 0}, {1, 0}});
    document.SetSelectedTiles({2, 3});
    document.LayerDown();
    EXPECT_EQ(Order(), (Ids{2, 3, 1}));
}

TEST_F(LevelDocumentTest, KeepsTilesOnTheGrid) {
    const struct {
        SpecialTileType kind;
        Vec2i wanted, got;
    } cases[] = {{SpecialTileType::Undefined, {10, 20}, {5, 6}},
                 {SpecialTileType::Undefined, {-12, -12}, {-7, -9}},
                 {SpecialTileType::Big, {10, 20}, {3, 4}},
                 {SpecialTileType::Curtains, {10, 20}, {5, 4}}};
    for (const auto& [kind, wanted, got] : cases) {
        Place({wanted}, kind);
        EXPECT_EQ(document.Board().TilesList.back().Position, got);
    }
    // At the edge one stops while the other goes on.
    document.Open({});
    Place({{5, 0}, {0, 0}});
    document.TrySelectMultipleTiles({6, 1}, {-1, -1});
    document.UpdateSelectedItemsPosition({1, 0});
    EXPECT_EQ(PlaceOf(1), (Vec2i{5, 0}));
    EXPECT_EQ(PlaceOf(2), (Vec2i{1, 0}));
    // Drawn back from there, they lie as they did.
    document.StartMultipleSelectionUpdate();
    document.UpdateMultipleSelection({9, 0});
    EXPECT_EQ(PlaceOf(2), (Vec2i{5, 0}));
    document.UpdateMultipleSelection({-1, 0});
    EXPECT_EQ(PlaceOf(1), (Vec2i{4, 0}));
    EXPECT_EQ(PlaceOf(2), (Vec2i{0, 0}));
}

TEST_F(LevelDocumentTest, LetsTheGhostFollowThePointer) {
    document.StartPlacing(SpecialTileType::Undefined);
    document.UpdateSelectedItemsPosition(Vec2i{0, 0} - document.Ghost()->Position);
    const struct {
        Vec2i pointer, ghost;
    } steps[] = {{{1, 1}, {0, 0}}, {{2, 1}, {1, 0}}, {{-1, 0}, {-1, 0}}, {{0, 3}, {-1, 2}}};
    for (const auto& [pointer, ghost] : steps) {
        document.UpdateGhostTilePosition(pointer);
        EXPECT_EQ(document.Ghost()->Position, ghost);
    }
}

TEST_F(LevelDocumentTest, MakesSpecialTiles) {
    Place({{0, 0}}, SpecialTileType::Chain);
    const TileData chained = *document.GetItemWithId(1);
    EXPECT_EQ(chained.SpecialTileType, SpecialTileType::Undefined);
    EXPECT_TRUE(chained.HasSpecialTileEffect(SpecialTileEffect::Chain));
    EXPECT_EQ(chained.BambooLockLevel, 1);
    document.SetSelectedTiles({1});
    document.ConvertCurrentTile(SpecialTileType::Frozen);
    EXPECT_TRUE(document.GetItemWithId(1)->HasSpecialTileEffect(SpecialTileEffect::Frozen));
    document.SetEffect(SpecialTileEffect::Chain, false);
    EXPECT_EQ(document.GetItemWithId(1)->SpecialEffects, std::vector{SpecialTileEffect::Frozen});

    document.EditTiles("pile", [](TileData& tile) {
        tile.Stacked = true;
        tile.StackSize = 4;
    });
    EXPECT_EQ(GetTilesCount(document.Board()), 4);
    document.ConvertCurrentTile(SpecialTileType::Bomb);
    EXPECT_EQ(document.GetItemWithId(1)->SpecialTileType, SpecialTileType::Undefined);
    document.ConvertCurrentTile(SpecialTileType::Flipped);
    EXPECT_EQ(document.GetItemWithId(1)->SpecialTileType, SpecialTileType::Flipped);
    EXPECT_FALSE(document.GetItemWithId(1)->SpecialEffects.empty());
    document.EditTiles("pile", [](TileData& tile) { tile.Stacked = false; });
    document.ConvertCurrentTile(SpecialTileType::Barrier);
    EXPECT_TRUE(document.GetItemWithId(1)->SpecialEffects.empty()) << "nothing lies on a gong";
}

TEST_F(LevelDocumentTest, KeepsWhatItsAuthorSaysOfShuffles) {
    const auto isFixed = [this] { return document.GetItemWithId(1)->IsFixed; };
    Place({{0, 0}});
    document.SetSelectedTiles({1});
    document.SetEffect(SpecialTileEffect::Frozen, true);
    EXPECT_TRUE(isFixed()) << "as all frozen tiles";
    document.SetEffect(SpecialTileEffect::Frozen, false);
    EXPECT_FALSE(isFixed());
    document.EditTiles("fix", [](TileData& tile) { tile.IsFixed = true; });
    document.SetEffect(SpecialTileEffect::Water, true);
    document.ConvertCurrentTile(SpecialTileType::Joker);
    EXPECT_TRUE(isFixed());
}

TEST_F(LevelDocumentTest, MakesWhatAuthorsDraw) {
    Place({{-4, 0}, {-2, 0}, {0, 0}});
    Place({{2, 0}}, SpecialTileType::Fire);
    document.SetSelectedTiles({1});
    document.ConvertCurrentTile(SpecialTileType::Frozen);
    document.SetSelectedTiles({2});
    document.ConvertCurrentTile(SpecialTileType::Chain);
    document.SetSelectedTiles({3});
    document.ConvertCurrentTile(SpecialTileType::Flipped);
    document.EditBoard("icons", [](SingleBoard& board) { board.UniqueTiles = 1; });
    EXPECT_NE(WriteLevelFile(document.Level()).find("\"*c?f\""), std::string::npos);
}

TEST_F(LevelDocumentTest, CopiesBesideWhatLiesThere) {
    Place({{0, 0}, {2, 0}});
    document.CreateConnection(1, 2);
    document.SetSelectedTiles({1, 2});
    document.SetCopyBuffer();
    document.CreateDuplicate();
    EXPECT_EQ(document.SelectedItems(), (Ids{3, 4}));
    EXPECT_EQ(PlaceOf(3), (Vec2i{1, -1}));
    EXPECT_TRUE(document.GetItemWithId(3)->Connections.empty());
    document.AddNewBoard();
    document.Paste();
    EXPECT_EQ(PlaceOf(1), (Vec2i{0, 0}));
    EXPECT_EQ(PlaceOf(2), (Vec2i{2, 0}));
    // In the corner there is room only on the other side.
    document.Open({});
    Place({{3, -9}, {5, -9}});
    document.SetSelectedTiles({1, 2});
    document.CreateDuplicate();
    EXPECT_EQ(PlaceOf(3), (Vec2i{2, -8}));
    EXPECT_EQ(PlaceOf(4), (Vec2i{4, -8}));
}

TEST_F(LevelDocumentTest, ConnectsBothWays) {
    Place({{0, 0}, {2, 0}, {4, 0}});
    document.CreateConnection(1, 2);
    document.CreateConnection(2, 1);
    document.CreateConnection(3, 1);
    document.CreateConnection(3, 3);
    EXPECT_EQ(document.GetItemWithId(1)->Connections, (Ids{2, 3}));
    EXPECT_EQ(document.GetItemWithId(2)->Connections, (Ids{1}));
    document.TryRemoveConnection(2, 1);
    EXPECT_EQ(document.GetItemWithId(1)->Connections, (Ids{3}));
    document.SetSelectedTiles({3});
    document.DeleteSelectedItems();
    EXPECT_EQ(document.GetItemWithId(1)->Connections, Ids());
}

TEST_F(LevelDocumentTest, NumbersTilesWithoutBreakingRopes) {
    LevelData level;
    level.BoardsList.resize(1);
    for (const int id : {1, 0, 2, 3, 1}) level.BoardsList[0].TilesList.emplace_back().Id = id;
    level.BoardsList[0].TilesList[2].Connections = {3};
    document.Open(level);
    EXPECT_EQ(Order(), (Ids{1, 4, 2, 3, 5}));
}

TEST_F(LevelDocumentTest, UndoesStepByStep) {
    LevelData timed;
    timed.Time = 120;
    document.Open(timed);
    EXPECT_FALSE(document.CanUndo());
    Place({{0, 0}, {4, 0}});
    document.SetSelectedTiles({1});
    document.UpdateSelectedItemsPosition({1, 0});
    document.UpdateSelectedItemsPosition({1, 0});  // one drag
    document.EndStep();
    document.UpdateSelectedItemsPosition({0, 1});
    document.Undo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{2, 0}));
    document.Undo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{0, 0}));
    document.Redo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{2, 0}));
    // What changes nothing is no step.
    document.Undo();
    document.ConvertCurrentTile(SpecialTileType::Undefined);
    EXPECT_TRUE(document.CanRedo());
    document.Redo();
    document.DeleteSelectedItems();
    EXPECT_FALSE(document.CanRedo());
    while (document.CanUndo()) document.Undo();
    EXPECT_TRUE(document.Board().TilesList.empty());
    EXPECT_EQ(document.Level().Time, 120);
    EXPECT_FALSE(document.HasChanges());

    for (int i = 0; i < 120; ++i) Place({{0, 0}});
    int steps = 0;
    for (; document.CanUndo(); ++steps) document.Undo();
    EXPECT_EQ(steps, 99);
}

TEST_F(LevelDocumentTest, UndoesBackToWhatWasSaved) {
    Place({{0, 0}});
    document.SetSelectedTiles({1});
    document.UpdateSelectedItemsPosition({1, 0});
    document.MarkSaved();
    document.UpdateSelectedItemsPosition({1, 0});
    document.Undo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{1, 0}));
    EXPECT_FALSE(document.HasChanges());
    for (const int way : {1, 1, -1, -1}) document.UpdateSelectedItemsPosition({way, 0});
    document.Undo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{0, 0})) << "to move it there and back was no step";
}

// Tiles of two boards can have the same ids: what is selected must stay with its board.
TEST_F(LevelDocumentTest, UndoesWithTheBoardAndTheTilesOfThatTime) {
    Place({{0, 0}});
    document.AddNewBoard();
    Place({{4, 4}});
    document.SetSelectedTiles({1});
    document.MoveBoardLeft();
    document.Undo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{4, 4}));
    EXPECT_EQ(document.SelectedItems(), Ids{1});
    document.Redo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{4, 4}));
    document.Undo();

    document.LoadBoard(0);
    document.AddNewBoard();
    document.LoadBoard(2);
    document.SetSelectedTiles({1});
    document.Undo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{0, 0}));
    EXPECT_EQ(document.SelectedItems(), Ids());

    document.RemoveBoard();
    document.SetSelectedTiles({1});
    document.Undo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{0, 0}));
    EXPECT_EQ(document.SelectedItems(), Ids());

    document.TakeSaved({});
    Place({{1, 1}});
    document.SetSelectedTiles({1});
    document.Undo();
    document.Undo();
    EXPECT_EQ(PlaceOf(1), (Vec2i{0, 0}));
    EXPECT_EQ(document.SelectedItems(), Ids());
}

TEST_F(LevelDocumentTest, UndoInTheMiddleOfADragEndsIt) {
    Place({{0, 0}});
    document.AddNewBoard();
    Place({{4, 4}});
    document.LoadBoard(0);
    document.SetSelectedTiles({1});
    document.UpdateSelectedItemsPosition({1, 0});
    document.LoadBoard(1);
    document.SetSelectedTiles({1});
    document.StartMultipleSelectionUpdate();
    document.Undo();
    document.UpdateMultipleSelection({1, 1});
    EXPECT_EQ(PlaceOf(1), (Vec2i{0, 0}));
}

TEST_F(LevelDocumentTest, ShowsTheBoardOnWhichSomethingIsUndone) {
    Place({{0, 0}});
    document.AddNewBoard();
    document.LoadBoard(0);
    document.LoadBoard(1);
    Place({{2, 2}});
    document.LoadBoard(0);
    document.Undo();
    EXPECT_EQ(document.BoardIndex(), 1u);
    EXPECT_TRUE(document.Board().TilesList.empty());
    document.Undo();
    EXPECT_EQ(document.Level().BoardsList.size(), 1u);
    document.RemoveBoard();
    EXPECT_TRUE(document.Board().TilesList.empty());
    EXPECT_EQ(document.Level().BoardsList.size(), 1u);
}

}  // namespace
}  // namespace vantrel
