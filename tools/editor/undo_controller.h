#pragma once

#include <optional>
#include <vector>

#include "game/level/levels/level_data.h"

namespace vantrel {

/// What its author sees of a level: one board, and which of its tiles are selected, in the order in which
/// they were chosen.
struct LevelView {
    size_t Board = 0;
    std::vector<int> Selection;
};

struct LevelSnapshot {
    LevelData Level;
    LevelView View;
    LevelView Before;  ///< what was seen as the edit began that led here
};

/// The history of a level, as whole levels: they are small, and this way no part can be forgotten.
class UndoController {
public:
    static constexpr size_t MaxUndoSteps = 100;

    /// Adds a level. What was undone is gone with it.
    void AddUndo(LevelSnapshot snapshot) {
        _undoList.resize(_undoList.empty() ? 0 : _currentUndoIndex + 1);
        _undoList.push_back(std::move(snapshot));
        if (_undoList.size() > MaxUndoSteps) _undoList.erase(_undoList.begin());
        _currentUndoIndex = _undoList.size() - 1;
    }
    /// Takes out the last level, which was only on the way to the next one.
    LevelSnapshot TakeLast() {
        LevelSnapshot last = std::move(_undoList.back());
        _undoList.pop_back();
        --_currentUndoIndex;
        return last;
    }

    /// The one that is shown, none before there is any.
    const LevelSnapshot* Current() const {
        return _undoList.empty() ? nullptr : &_undoList[_currentUndoIndex];
    }
    bool CanUndo() const { return _currentUndoIndex > 0; }
    bool CanRedo() const { return _currentUndoIndex + 1 < _undoList.size(); }
    /// The level before the last edit, seen as it was then, whatever has been looked at since.
    std::optional<LevelSnapshot> Undo() {
        if (!CanUndo()) return std::nullopt;
        const LevelView view = _undoList[_currentUndoIndex--].Before;
        LevelSnapshot earlier = _undoList[_currentUndoIndex];
        earlier.View = view;
        return earlier;
    }
    std::optional<LevelSnapshot> Redo() {
        if (!CanRedo()) return std::nullopt;
        return _undoList[++_currentUndoIndex];
    }
    void Clear() {
        _undoList.clear();
        _currentUndoIndex = 0;
    }

private:
    std::vector<LevelSnapshot> _undoList;  ///< oldest first
    size_t _currentUndoIndex = 0;          ///< of the one that is shown
};

}  // namespace vantrel
