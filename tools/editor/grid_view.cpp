#include "tools/editor/grid_view.h"

#include <cmath>

#include "engine/base/random.h"
#include "engine/bundles/asset_source.h"
#include "engine/input/input.h"
#include "engine/records/json.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/clear.h"
#include "engine/scene/scene.h"
#include "engine/ui/touch_area.h"
#include "game/level/levels/tile_board.h"
#include "tools/editor/board_order.h"

namespace vantrel {

namespace {

constexpr float CellPixels = 112;  ///< on the canvas
constexpr float TilesScale = CellPixels / CellSize;
constexpr float LineThickness = 4, TieThickness = 14;
constexpr int RightButton = 3;
/// The grid has more rows below its origin than above.
constexpr Vec2 Origin{0, CellPixels / 2};

constexpr Color LineColor{1, 1, 1, 0.16f}, CenterLineColor{1, 0.91f, 0.6f, 0.6f},
    TieColor{0.86f, 0.3f, 0.2f, 1}, SelectedColor{1, 0.8f, 0.1f, 0.55f},
    DuplicatedColor{1, 0.25f, 0.2f, 0.5f};

/// What decides how a tile looks, but not where.
std::string LookOf(TileData tile) {
    tile.Id = tile.Layer = 0;
    tile.Position = {};
    return ToJson(tile);
}

/// A tile on which nothing lies.
TilePtr AsOpenTile(const TileData& tile) {
    const auto open = std::make_shared<GameplayTileData>(tile.Id, tile, 0);
    open->State = TileItemState::Exposed;
    return open;
}

}  // namespace

void GridView::Initialize(LevelDocument& document, const TilePictures& pictures) {
    _document = &document;
    _pictures = &pictures;
    Object().Rect()->SetSize(Vec2{GridSize.x * CellPixels, GridSize.y * CellPixels});
    TouchArea::MakeTouchable(Object());
    CreateLines();
    const auto addLayer = [this](const char* name) -> SceneObject& {
        SceneObject& layer = Object().AddChild(name);
        layer.SetLocalPosition(Vec3(Origin));
        layer.SetLocalScale(TilesScale);
        // Within it, tiles lie on each other as they do in play.
        layer.Add<SortingGroup>();
        return layer;
    };
    _tiles = addLayer("tiles");
    _ghost = addLayer("ghost");
    _ghost->Add<CanvasGroup>().SetAlpha(0.75f);
    _marks = Object().AddChild("marks");
    _marks->AddRect().Fill();
    _rectangle = AddImage(Object(), "white", {1, 0.9f, 0.4f, 0.3f});
    _line = AddImage(Object(), "white", TieColor);
}

Image& GridView::AddImage(SceneObject& parent, const char* sprite, Color color) const {
    SceneObject& object = parent.AddChild(sprite);
    object.AddRect();
    Image& image = object.Add<Image>();
    image.SetSprite(Engine().assets->FindSprite(sprite));
    image.SetColor(color);
    return image;
}

void GridView::CreateLines() {
    const Vec2 size = Object().Rect()->Size();
    const auto add = [this](Vec2 place, Vec2 length, bool isCenter) {
        Image& line = AddImage(Object(), "white", isCenter ? CenterLineColor : LineColor);
        line.Object().Rect()->SetSize(length);
        line.Object().Rect()->SetAnchoredPosition(place);
    };
    for (int x = 0; x <= GridSize.x; ++x)
        add({static_cast<float>(x) * CellPixels - size.x / 2, 0}, {LineThickness, size.y}, x == -GridMin.x);
    // Drawings have their middle between the eighth row and the ninth one.
    for (int y = 0; y <= GridSize.y; ++y)
        add({0, static_cast<float>(y) * CellPixels - size.y / 2}, {size.x, LineThickness}, y == -GridMin.y);
}

Vec2i GridView::ScreenToGridPoint(Vec2 world) const {
    const Vec2 place = (Object().ToLocal(world) - Origin) / CellPixels;
    return {static_cast<int>(std::floor(place.x)), static_cast<int>(std::floor(place.y))};
}

Vec2 GridView::CenterOf(const TileData& tile) const {
    const Vec2 middle{static_cast<float>(tile.Position.x) + static_cast<float>(tile.TileSize.x) / 2,
                      static_cast<float>(tile.Position.y) + static_cast<float>(tile.TileSize.y) / 2};
    return middle * CellPixels + Origin;
}

void GridView::Refresh() {
    ShowTiles();
    ShowGhost();
    ShowMarks();
}

void GridView::ShowTiles() {
    Random chance(1);
    const SingleBoard& board = _document->Board();
    const TileBoard play{GameplayBoard(board, chance)};
    auto next = play.Tiles().begin();
    std::map<TileKey, ShownTile> shown;
    const auto show = [&](const TileData& tile, int part, const TilePtr& data) {
        ShownTile& now = shown[{tile.Id, part}];
        if (const auto known = _shown.find({tile.Id, part}); known != _shown.end()) {
            now = known->second;
            _shown.erase(known);
        }
        std::string look = LookOf(*data);
        if (!now.view || now.look != look) {
            if (now.view) now.view->Object().Destroy();
            now = {_pictures->Create(*_tiles, data), std::move(look)};
        } else {
            *now.view->Data() = *data;
            now.view->ShowState();
        }
        SceneObject& object = now.view->Object();
        object.SetName("Tile_" + std::to_string(tile.Id));
        object.SetLocalPosition(now.view->CalculatePositionOnGrid());
    };
    for (const TileData& tile : board.TilesList) {
        const bool isPile = tile.Stacked && tile.SpecialTileType != SpecialTileType::Escalator;
        int part = 0;
        if (!isPile && (next == play.Tiles().end() || (*next)->Id != tile.Id)) {
            // Play leaves out a belt that carries nothing. Its author has yet to say what it shall carry.
            show(tile, part, AsOpenTile(tile));
            continue;
        }
        for (const int count = isPile ? tile.StackSize : 1; part < count;) show(tile, part++, *next++);
        while (next != play.Tiles().end() && (*next)->IsMember()) show(tile, part++, *next++);
    }
    for (const auto& [key, gone] : _shown) gone.view->Object().Destroy();
    _shown = std::move(shown);
}

void GridView::ShowGhost() {
    const TileData* ghost = _document->Ghost();
    const std::string look = ghost ? LookOf(*ghost) : "";
    if (look != _ghostLook) {
        _ghostLook = look;
        Clear(*_ghost);
        if (ghost) ShowNewTile(*ghost);
    }
    if (ghost) _ghost->SetLocalPosition(Vec3(CenterOf(*ghost)));
}

/// With all of its pile, and with what it holds.
void GridView::ShowNewTile(const TileData& ghost) {
    SingleBoard board;
    board.TilesList = {ghost};
    Random chance(1);
    std::vector<TilePtr> parts = TileBoard(GameplayBoard(board, chance)).Tiles();
    if (parts.empty()) parts = {AsOpenTile(ghost)};  // a belt that carries nothing yet
    const Vec3 center((CenterOf(ghost) - Origin) / TilesScale);
    for (const TilePtr& part : parts) {
        TileItemView& view = _pictures->Create(*_ghost, part);
        view.Object().SetLocalPosition(view.CalculatePositionOnGrid() - center);
    }
}

void GridView::DrawLine(Image& line, Vec2 from, Vec2 to) const {
    constexpr float degrees = 180 / 3.14159265f;
    const Vec2 way = to - from;
    line.Object().Rect()->SetSize({way.Length(), TieThickness});
    line.Object().Rect()->SetAnchoredPosition((from + to) / 2);
    line.Object().SetLocalRotation(std::atan2(way.y, way.x) * degrees);
}

void GridView::ShowMarks() {
    Clear(*_marks);
    const std::set<int> duplicated = TryFindDuplicatedTiles(_document->Board());
    for (const TileData& tile : _document->Board().TilesList) {
        const bool isDuplicated = duplicated.contains(tile.Id);
        if (!isDuplicated && !_document->IsSelected(tile.Id)) continue;
        Image& mark = AddImage(*_marks, "card", isDuplicated ? DuplicatedColor : SelectedColor);
        mark.Object().Rect()->SetSize(
            Vec2{static_cast<float>(tile.TileSize.x), static_cast<float>(tile.TileSize.y)} * CellPixels);
        mark.Object().Rect()->SetAnchoredPosition(CenterOf(tile));
    }
    for (const TileData& tile : _document->Board().TilesList) {
        for (const int id : tile.Connections) {
            const TileData* other = _document->GetItemWithId(id);
            if (other && tile.Id < id)
                DrawLine(AddImage(*_marks, "white", TieColor), CenterOf(tile), CenterOf(*other));
        }
    }
    _rectangle->Object().SetActive(_drag == Drag::Select);
    _line->Object().SetActive(_drag == Drag::Connect);
}

void GridView::OnUpdate() {
    const Vec2 pointer = Engine().input->PointerPosition();
    if (pointer == _lastPointer) return;
    _lastPointer = pointer;
    if (Object().Rect()->LocalBox().Contains(Object().ToLocal(pointer)))
        _document->UpdateGhostTilePosition(ScreenToGridPoint(pointer));
}

void GridView::OnPointerDown(const PointerEvent& event) { _pressedAt = event.world; }

void GridView::OnPointerClick(const PointerEvent& event) {
    const Vec2i cell = ScreenToGridPoint(event.world);
    const TileData* tile = _document->TileAt(cell);
    if (event.button == RightButton) {
        if (_document->Ghost()) return _document->StopPlacing();
        if (tile) _document->AddOrRemoveMultipleSelection(tile->Id);
    } else if (event.button == 0 && _document->Ghost()) {
        _document->UpdateGhostTilePosition(cell);
        _document->CreateTileFromGhost();
    } else if (event.button == 0) {
        _document->SetSelectedTiles(tile ? std::vector{tile->Id} : std::vector<int>());
    }
}

void GridView::OnBeginDrag(const PointerEvent& event) {
    if (event.button != 0 || _document->Ghost()) return;
    _dragCell = _lastCell = ScreenToGridPoint(_pressedAt);
    const TileData* tile = _document->TileAt(_dragCell);
    _drag = IsConnecting ? tile ? Drag::Connect : Drag::None : tile ? Drag::Move : Drag::Select;
    _document->EndStep();
    if (_drag == Drag::Move && !_document->IsSelected(tile->Id)) _document->SetSelectedTiles({tile->Id});
    if (_drag == Drag::Move) _document->StartMultipleSelectionUpdate();
    if (_drag == Drag::Select) _document->SetSelectedTiles({});
    OnDrag(event);
    ShowMarks();
}

void GridView::OnDrag(const PointerEvent& event) {
    const Vec2i cell = ScreenToGridPoint(event.world);
    const Vec2 from = Object().ToLocal(_pressedAt), to = Object().ToLocal(event.world);
    if (_drag == Drag::Move && cell != _lastCell) {
        _document->UpdateMultipleSelection(cell - _dragCell);
        _lastCell = cell;
    } else if (_drag == Drag::Select) {
        _rectangle->Object().Rect()->SetSize({std::abs(to.x - from.x), std::abs(to.y - from.y)});
        _rectangle->Object().Rect()->SetAnchoredPosition((from + to) / 2);
        _document->TrySelectMultipleTiles(_dragCell, cell);
    } else if (_drag == Drag::Connect) {
        DrawLine(*_line, from, to);
    }
}

void GridView::OnEndDrag(const PointerEvent& event) {
    const Drag drag = std::exchange(_drag, Drag::None);
    _document->EndStep();
    if (event.button == 0 && _document->Ghost()) {
        _document->CreateTileFromGhost();
    } else if (drag == Drag::Connect) {
        const TileData *from = _document->TileAt(_dragCell),
                       *to = _document->TileAt(ScreenToGridPoint(event.world));
        if (from && to && _document->IsConnectionExist(from->Id, to->Id)) {
            _document->TryRemoveConnection(from->Id, to->Id);
        } else if (from && to) {
            _document->CreateConnection(from->Id, to->Id);
        }
    }
    ShowMarks();
}

}  // namespace vantrel
