#include "tools/editor/level_document.h"

#include <algorithm>
#include <set>

#include "engine/base/contains.h"
#include "engine/records/json.h"
#include "game/level/levels/gameplay_level.h"
#include "game/level/levels/level_drawing.h"
#include "game/level/levels/tile_board.h"
#include "tools/editor/board_order.h"

namespace vantrel {

namespace {

/// A tile stays within the grid, whatever its size.
Vec2i ClampTilePosition(Vec2i cell, Vec2i size) {
    return {std::max(std::min(cell.x, GridMin.x + GridSize.x - size.x), GridMin.x),
            std::max(std::min(cell.y, GridMin.y + GridSize.y - size.y), GridMin.y)};
}

/// Where a tile of two cells goes when the pointer is over that cell: it only moves once the pointer has left
/// it.
int Snap(int position, int cell) {
    if (cell < position) return cell;
    return cell > position + 1 ? cell - 1 : position;
}

/// Turns kinds that are effects into effects. Files and the palette have them as kinds.
TileData WithEffects(const TileData& tile) { return GameplayTileData(tile.Id, tile, 0); }

/// An edit that makes a tile another kind. Whether a shuffle leaves the tile in its place was the author's
/// choice. That stays, unless another choice is usual for the new kind.
std::function<void(TileData&)> Remake(std::function<void(TileData&)> edit) {
    return [edit = std::move(edit)](TileData& tile) {
        const bool wasFixed = IsUsuallyFixed(tile);
        edit(tile);
        if (IsUsuallyFixed(tile) != wasFixed) tile.IsFixed = !wasFixed;
    };
}

SingleBoard NewBoard() {
    SingleBoard board;
    board.UniqueTiles = 3;
    return board;
}

}  // namespace

/// The level as it is edited: with at least one board, and with an id for each tile.
static LevelData Prepared(LevelData level) {
    if (level.BoardsList.empty()) level.BoardsList.push_back(NewBoard());
    for (SingleBoard& board : level.BoardsList) {
        // Ropes name tiles by their ids: a new one may not be that of a tile further on.
        int last = 0;
        for (const TileData& tile : board.TilesList) last = std::max(last, tile.Id);
        std::set<int> ids;
        for (TileData& tile : board.TilesList) {
            tile = WithEffects(tile);
            if (tile.Id <= 0 || !ids.insert(tile.Id).second) tile.Id = ++last;
        }
        RecalculateLayers(board);
    }
    return level;
}

void LevelDocument::Open(LevelData level) {
    _level = Prepared(std::move(level));
    _view = {};
    _history.Clear();
    _ghost.reset();
    Edited();
    MarkSaved();
}

void LevelDocument::TakeSaved(LevelData level) {
    _level = Prepared(std::move(level));
    _view.Board = std::min(_view.Board, Level().BoardsList.size() - 1);
    _view.Selection.clear();  // the same numbers may be other tiles
    Edited();
    MarkSaved();
}

bool LevelDocument::HasChanges() const { return ToJson(Level()) != _saved; }

void LevelDocument::MarkSaved() {
    _saved = ToJson(Level());
    EndStep();  // to undo what comes now leads back to it
    Changed();
}

void LevelDocument::MarkUnsaved() {
    if (!std::exchange(_saved, {}).empty()) Changed();
}

void LevelDocument::Edited(const std::string& what) {
    SingleBoard& board = CurrentBoard();
    RecalculateLayers(board);
    std::erase_if(_view.Selection, [this](int id) { return !GetItemWithId(id); });
    const auto isAsBefore = [this] {
        const LevelSnapshot* last = _history.Current();
        return last && ToJson(last->Level) == ToJson(Level());
    };
    // What changes nothing is no step, and leaves what was undone.
    if (isAsBefore()) return Changed();
    LevelSnapshot snapshot{_level, _view, _seen};
    if (!what.empty() && what == _lastEdit) snapshot.Before = _history.TakeLast().Before;
    // Neither is a value that was changed and set back.
    const bool isStep = !isAsBefore();
    if (isStep) _history.AddUndo(std::move(snapshot));
    _lastEdit = isStep ? what : "";
    Changed();
}

void LevelDocument::Show(std::optional<LevelSnapshot> snapshot) {
    if (!snapshot) return;
    _level = std::move(snapshot->Level);
    _view = std::move(snapshot->View);
    if (_ghost) _view.Selection.clear();
    _startPositions.clear();  // of other tiles, if the pointer is dragging some
    EndStep();
    Changed();
}

void LevelDocument::Changed() {
    _seen = _view;
    OnChanged.Raise();
}

void LevelDocument::Undo() { Show(_history.Undo()); }
void LevelDocument::Redo() { Show(_history.Redo()); }

void LevelDocument::LoadBoard(size_t index) {
    if (index >= Level().BoardsList.size() || index == _view.Board) return;
    _view.Board = index;
    _view.Selection.clear();
    EndStep();
    Changed();
}

void LevelDocument::AddNewBoard() {
    auto& boards = _level.BoardsList;
    boards.insert(boards.begin() + static_cast<std::ptrdiff_t>(++_view.Board), NewBoard());
    _view.Selection.clear();
    Edited();
}

void LevelDocument::RemoveBoard() {
    auto& boards = _level.BoardsList;
    boards.erase(boards.begin() + static_cast<std::ptrdiff_t>(_view.Board));
    if (boards.empty()) boards.push_back(NewBoard());
    _view.Board = std::min(_view.Board, boards.size() - 1);
    _view.Selection.clear();
    Edited();
}

void LevelDocument::MoveBoardLeft() {
    if (!_level.MoveBoardLeft(_view.Board)) return;
    --_view.Board;
    Edited();
}

void LevelDocument::MoveBoardRight() {
    if (!_level.MoveBoardRight(_view.Board)) return;
    ++_view.Board;
    Edited();
}

void LevelDocument::EditLevel(const std::string& what, const std::function<void(LevelData&)>& edit) {
    edit(_level);
    Edited(what);
}

void LevelDocument::EditBoard(const std::string& what, const std::function<void(SingleBoard&)>& edit) {
    edit(CurrentBoard());
    Edited(what);
}

bool LevelDocument::IsSelected(int id) const { return Contains(_view.Selection, id); }

void LevelDocument::SetSelectedTiles(std::vector<int> ids) {
    _ghost.reset();
    _view.Selection = std::move(ids);
    EndStep();
    Changed();
}

void LevelDocument::AddOrRemoveMultipleSelection(int id) {
    std::vector<int> ids = _view.Selection;
    if (std::erase(ids, id) == 0) ids.push_back(id);
    SetSelectedTiles(std::move(ids));
}

void LevelDocument::TrySelectMultipleTiles(Vec2i a, Vec2i b) {
    const Vec2i min{std::min(a.x, b.x), std::min(a.y, b.y)}, max{std::max(a.x, b.x), std::max(a.y, b.y)};
    std::vector<int> ids;
    for (const TileData& tile : Board().TilesList) {
        const Vec2i place = tile.Position;
        if (place.x >= min.x && place.x <= max.x && place.y >= min.y && place.y <= max.y)
            ids.push_back(tile.Id);
    }
    if (ids != _view.Selection) SetSelectedTiles(std::move(ids));
}

const TileData* LevelDocument::GetItemWithId(int id) const {
    return const_cast<LevelDocument*>(this)->FindTile(id);
}

TileData* LevelDocument::FindTile(int id) {
    for (TileData& tile : CurrentBoard().TilesList) {
        if (tile.Id == id) return &tile;
    }
    return nullptr;
}

const TileData* LevelDocument::TileAt(Vec2i cell) const {
    TileData spot;
    spot.Position = cell;
    spot.TileSize = {1, 1};
    const auto& tiles = Board().TilesList;
    for (auto tile = tiles.rbegin(); tile != tiles.rend(); ++tile) {
        if (TileBoard::TileOverlaps(*tile, spot)) return &*tile;
    }
    return nullptr;
}

int LevelDocument::NextId() const {
    int id = 0;
    for (const TileData& tile : Board().TilesList) id = std::max(id, tile.Id);
    return id + 1;
}

void LevelDocument::StartPlacing(SpecialTileType kind) {
    const Vec2i place = _ghost ? _ghost->Position : Vec2i{-1, -1};
    _view.Selection.clear();
    _ghost = WithEffects(MakeTile(kind));
    _ghost->Position = ClampTilePosition(place, _ghost->TileSize);
    EndStep();
    Changed();
}

void LevelDocument::StopPlacing() {
    _ghost.reset();
    Changed();
}

void LevelDocument::UpdateGhostTilePosition(Vec2i cell) {
    if (!_ghost) return;
    const Vec2i from = _ghost->Position;
    _ghost->Position = ClampTilePosition({Snap(from.x, cell.x), Snap(from.y, cell.y)}, _ghost->TileSize);
    if (_ghost->Position != from) Changed();
}

void LevelDocument::CreateTileFromGhost() {
    if (!_ghost) return;
    TileData tile = *_ghost;
    tile.Id = NextId();
    CurrentBoard().TilesList.push_back(tile);
    Edited();
}

const TileData* LevelDocument::Sample() const {
    if (_ghost) return &*_ghost;
    return _view.Selection.empty() ? nullptr : GetItemWithId(_view.Selection.front());
}

void LevelDocument::EditTiles(const std::string& what, const std::function<void(TileData&)>& edit) {
    const auto change = [&edit](TileData& tile) {
        edit(tile);
        tile.Position = ClampTilePosition(tile.Position, tile.TileSize);
    };
    if (_ghost) {
        const Vec2i size = _ghost->TileSize;
        change(*_ghost);
        // Only before the tile is placed: then its author decides whether a shuffle leaves it where it is.
        if (_ghost->TileSize != size) _ghost->IsFixed = IsUsuallyFixed(*_ghost);
        return Changed();
    }
    if (_view.Selection.empty()) return;
    for (const int id : _view.Selection) change(*FindTile(id));
    Edited(what);
}

void LevelDocument::ConvertCurrentTile(SpecialTileType kind) {
    if (const SpecialTileEffect effect = ToSpecialTileEffect(kind); effect != SpecialTileEffect::Undefined)
        return SetEffect(effect, true);
    EditTiles({}, Remake([kind](TileData& tile) {
                  if (tile.Stacked && !KindOf(kind).CanBeStacked()) return;
                  const TileData fresh = MakeTile(kind);
                  // The number of a reward says what it is, not which icon it has.
                  if (fresh.IconIndex || tile.SpecialTileType == SpecialTileType::Reward)
                      tile.IconIndex = fresh.IconIndex;
                  tile.SpecialTileType = fresh.SpecialTileType;
                  tile.SpecialTileVariation = fresh.SpecialTileVariation;
                  tile.TileSize = fresh.TileSize;
                  tile.UniqueIcons = fresh.UniqueIcons;
                  tile.GoodyBagTiles = fresh.GoodyBagTiles;
                  std::erase_if(tile.SpecialEffects, [&tile](SpecialTileEffect effect) {
                      return !KindOf(tile.SpecialTileType).CanCarry(effect);
                  });
              }));
}

void LevelDocument::SetEffect(SpecialTileEffect effect, bool isOn) {
    EditTiles({}, Remake([effect, isOn](TileData& tile) {
                  tile.RemoveSpecialTileEffect(effect);
                  if (isOn && KindOf(tile.SpecialTileType).CanCarry(effect))
                      tile.SpecialEffects.push_back(effect);
                  if (!isOn) return;
                  if (effect == SpecialTileEffect::Chain && tile.BambooLockLevel == 0)
                      tile.BambooLockLevel = 1;
                  if (effect == SpecialTileEffect::TickingBomb && tile.TickingBombTaps == 0)
                      tile.TickingBombTaps = 10;
              }));
}

void LevelDocument::UpdateSelectedItemsPosition(Vec2i cells) {
    if (_ghost) {
        _ghost->Position = ClampTilePosition(_ghost->Position + cells, _ghost->TileSize);
        return Changed();
    }
    StartMultipleSelectionUpdate();
    UpdateMultipleSelection(cells);
}

void LevelDocument::StartMultipleSelectionUpdate() {
    _startPositions.clear();
    for (const int id : _view.Selection) _startPositions[id] = GetItemWithId(id)->Position;
}

void LevelDocument::UpdateMultipleSelection(Vec2i cells) {
    if (_view.Selection.empty()) return;
    auto& tiles = CurrentBoard().TilesList;
    for (const int id : _view.Selection) {
        const auto start = _startPositions.find(id);
        if (start == _startPositions.end()) continue;  // pasted meanwhile
        // What is moved comes to lie on top.
        const auto tile = std::ranges::find(tiles, id, &TileData::Id);
        tile->Position = ClampTilePosition(start->second + cells, tile->TileSize);
        std::rotate(tile, tile + 1, tiles.end());
    }
    Edited("move");
}

void LevelDocument::LayerDown() {
    if (vantrel::LayerDownSelectedTiles(CurrentBoard(), _view.Selection)) Edited();
}

void LevelDocument::LayerUp() {
    if (vantrel::LayerUpSelectedTiles(CurrentBoard(), _view.Selection)) Edited();
}

void LevelDocument::DeleteSelectedItems() {
    if (_view.Selection.empty()) return;
    auto& tiles = CurrentBoard().TilesList;
    std::erase_if(tiles, [this](const TileData& tile) { return IsSelected(tile.Id); });
    for (TileData& tile : tiles) std::erase_if(tile.Connections, [this](int id) { return IsSelected(id); });
    Edited();
}

std::vector<TileData> LevelDocument::SelectedTiles() const {
    std::vector<TileData> tiles;
    for (const TileData& tile : Board().TilesList) {
        if (IsSelected(tile.Id)) tiles.push_back(tile);
    }
    return tiles;
}

void LevelDocument::SetCopyBuffer() {
    if (!_view.Selection.empty()) _copyBuffer = SelectedTiles();
}

Vec2i LevelDocument::FindRoom(const std::vector<TileData>& tiles) const {
    const auto isFree = [&](Vec2i shift) {
        return std::ranges::all_of(tiles, [&](const TileData& tile) {
            const Vec2i place = tile.Position + shift;
            return place == ClampTilePosition(place, tile.TileSize) &&
                   std::ranges::none_of(Board().TilesList, [&](const TileData& other) {
                       return other.Position == place && other.TileSize == tile.TileSize;
                   });
        });
    };
    for (int steps = 0; steps < GridSize.x; ++steps) {
        for (const Vec2i way : {Vec2i{1, -1}, Vec2i{-1, -1}, Vec2i{1, 1}, Vec2i{-1, 1}}) {
            const Vec2i shift{way.x * steps, way.y * steps};
            if (isFree(shift)) return shift;
        }
    }
    return {};
}

void LevelDocument::Add(const std::vector<TileData>& tiles) {
    if (tiles.empty()) return;
    auto& board = CurrentBoard().TilesList;
    const Vec2i shift = FindRoom(tiles);
    std::vector<int> ids;
    for (TileData tile : tiles) {
        tile.Position = ClampTilePosition(tile.Position + shift, tile.TileSize);
        tile.Id = NextId();
        tile.Connections.clear();
        ids.push_back(tile.Id);
        board.push_back(std::move(tile));
    }
    _ghost.reset();
    _view.Selection = std::move(ids);
    Edited();
}

bool LevelDocument::IsConnectionExist(int a, int b) const {
    const TileData* tile = GetItemWithId(a);
    return tile && Contains(tile->Connections, b);
}

void LevelDocument::CreateConnection(int a, int b) {
    if (a == b || IsConnectionExist(a, b) || !GetItemWithId(a) || !GetItemWithId(b)) return;
    FindTile(a)->Connections.push_back(b);
    FindTile(b)->Connections.push_back(a);
    Edited();
}

void LevelDocument::TryRemoveConnection(int a, int b) {
    if (!IsConnectionExist(a, b)) return;
    std::erase(FindTile(a)->Connections, b);
    std::erase(FindTile(b)->Connections, a);
    Edited();
}

}  // namespace vantrel
