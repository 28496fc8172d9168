#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "game/level/levels/level_data.h"
#include "tools/editor/undo_controller.h"

namespace vantrel {

constexpr Vec2i GridMin{-7, -9}, GridSize{14, 17};  ///< the cells that a board has

/// The level that is open in the editor: which of its boards is shown, which tiles are selected, what has
/// been done and can be undone. Views show it and call it; it knows nothing of them.
///
/// Either tiles are selected, or new ones are being placed: then a ghost stands where the next one would go.
/// What is asked of "the tiles" is then asked of the ghost.
class LevelDocument {
public:
    LevelDocument() { Open({}); }

    Event<> OnChanged;  ///< anything that can be seen, the selection included

    void Open(LevelData level);
    /// Shows the level as its file has it now, after another program has changed that. Undo brings back what
    /// was here.
    void TakeSaved(LevelData level);
    const LevelData& Level() const { return _level; }
    /// Whether anything has changed since it was opened or saved.
    bool HasChanges() const;
    void MarkSaved();
    /// Says that the level's file is gone, so that it counts as changed.
    void MarkUnsaved();

    // Boards.
    const SingleBoard& Board() const { return _level.BoardsList[_view.Board]; }
    size_t BoardIndex() const { return _view.Board; }
    void LoadBoard(size_t index);
    void AddNewBoard();
    /// Removes the shown board. The last one is emptied instead.
    void RemoveBoard();
    /// Moves the shown board before the one on its left, or behind the one on its right. It stays shown.
    void MoveBoardLeft();
    void MoveBoardRight();
    void EditLevel(const std::string& what, const std::function<void(LevelData&)>& edit);
    void EditBoard(const std::string& what, const std::function<void(SingleBoard&)>& edit);

    // Selection.
    const std::vector<int>& SelectedItems() const { return _view.Selection; }
    bool IsSelected(int id) const;
    void SetSelectedTiles(std::vector<int> ids);
    void AddOrRemoveMultipleSelection(int id);
    /// Selects all tiles whose position lies between the two cells.
    void TrySelectMultipleTiles(Vec2i a, Vec2i b);
    const TileData* GetItemWithId(int id) const;
    /// The topmost tile that covers the cell.
    const TileData* TileAt(Vec2i cell) const;

    // New tiles.
    void StartPlacing(SpecialTileType kind);
    void StopPlacing();
    /// The ghost, none while nothing is being placed.
    const TileData* Ghost() const { return _ghost ? &*_ghost : nullptr; }
    /// Moves the ghost as soon as the pointer leaves it.
    void UpdateGhostTilePosition(Vec2i cell);
    void CreateTileFromGhost();

    // The tiles: those that are selected, or the ghost.
    /// The first of them, none when there is none.
    const TileData* Sample() const;
    /// Changes all of these tiles. Several edits of the same kind in a row are undone together.
    void EditTiles(const std::string& what, const std::function<void(TileData&)>& edit);
    /// Makes the tiles another kind. Kinds that are effects are laid on them. Piles stay what they are when
    /// the kind is not for them.
    void ConvertCurrentTile(SpecialTileType kind);
    void SetEffect(SpecialTileEffect effect, bool isOn);
    void UpdateSelectedItemsPosition(Vec2i cells);
    /// Begins a drag. It moves the tiles from where they are now: whatever the edge of the grid has held
    /// comes back with the pointer.
    void StartMultipleSelectionUpdate();
    void UpdateMultipleSelection(Vec2i cells);
    void LayerDown();
    void LayerUp();
    void DeleteSelectedItems();

    void SetCopyBuffer();
    bool HasCopyBuffer() const { return !_copyBuffer.empty(); }
    void Paste() { Add(_copyBuffer); }
    void CreateDuplicate() { Add(SelectedTiles()); }
    /// Adds tiles at the same place, or beside it when others lie there already. They are selected.
    void Add(const std::vector<TileData>& tiles);
    std::vector<TileData> SelectedTiles() const;

    // Connections go both ways.
    bool IsConnectionExist(int a, int b) const;
    void CreateConnection(int a, int b);
    void TryRemoveConnection(int a, int b);

    bool CanUndo() const { return _history.CanUndo(); }
    bool CanRedo() const { return _history.CanRedo(); }
    void Undo();
    void Redo();
    /// Ends a step: what comes now is undone by itself.
    void EndStep() { _lastEdit.clear(); }

private:
    SingleBoard& CurrentBoard() { return _level.BoardsList[_view.Board]; }
    TileData* FindTile(int id);
    int NextId() const;
    /// How far from their own places the tiles can be added as they lie, with none exactly on one alike.
    Vec2i FindRoom(const std::vector<TileData>& tiles) const;
    /// Puts what has been edited in order and remembers it.
    void Edited(const std::string& what = {});
    void Show(std::optional<LevelSnapshot> snapshot);
    void Changed();

    LevelData _level;
    LevelView _view;
    LevelView _seen;  ///< `_view` as it was before the edit that is under way
    UndoController _history;
    std::string _saved, _lastEdit;
    std::map<int, Vec2i> _startPositions;  ///< of the tiles that are dragged, by id
    std::optional<TileData> _ghost;
    std::vector<TileData> _copyBuffer;
};

}  // namespace vantrel
