#include "game/level/play/board_view.h"

#include <algorithm>
#include <utility>

#include "engine/animation/tweens.h"
#include "engine/base/contains.h"
#include "engine/bundles/asset_source.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "engine/views/view_files.h"

namespace vantrel {

namespace {

constexpr float SwitchTime = 0.5f;
/// More tiles than these come down closer to each other, so that the last one does not start later.
constexpr float TilesInARow = 45;
constexpr float RackBelow = 9.8f, Bottom = 3.35f - RackBelow;  ///< seen from the middle of a board

/// Where a board has tiles, and where boxes and bags put theirs.
Box AreaOf(const GameplayBoard& board) {
    constexpr int lowestRow = -9, rowsBelowBag = 4;
    Box cells{{100, 100}, {-100, -100}};
    const auto add = [&cells](const TileData& tile) {
        const Vec2 from{static_cast<float>(tile.Position.x), static_cast<float>(tile.Position.y)},
            size{static_cast<float>(tile.TileSize.x), static_cast<float>(tile.TileSize.y)};
        cells.min = {std::min(cells.min.x, from.x), std::min(cells.min.y, from.y)};
        cells.max = {std::max(cells.max.x, from.x + size.x), std::max(cells.max.y, from.y + size.y)};
    };
    for (const TilePtr& tile : board.TilesList) {
        if (tile->IsMember()) continue;  // it may wait outside
        add(*tile);
        if (tile->SpecialTileType == SpecialTileType::MagicBox) add(MouthOf(*tile));
        if (tile->SpecialTileType != SpecialTileType::GoodyBag) continue;
        TileData thrown = *tile;
        thrown.Position.y = std::max(thrown.Position.y - rowsBelowBag, lowestRow);
        add(thrown);
    }
    return {cells.min * CellSize, cells.max * CellSize};
}

}  // namespace

void BoardView::SetRoom(float top, float rack) {
    Object().SetLocalPosition({0, rack + RackBelow, 0});
    _top = top - rack - RackBelow;
}

void BoardView::BuildLevelBoards(const GameplayLevel& level, const GameplayTileIconsConfig& icons,
                                 float scale, const std::function<void(size_t, TileBoard&)>& arrange) {
    RemoveAllBoards();
    _icons = &icons;
    _scale = scale;
    for (const GameplayBoard& data : level.BoardsList) {
        SceneObject& container = GetScene().Create("board_" + std::to_string(_boards.size()), &Object());
        container.SetLocalPosition({});
        SceneObject& ground = GetScene().Create("ground", &container);
        Board& board = _boards.emplace_back(
            Board{std::make_unique<TileBoard>(data), container, ground, {}, {}, AreaOf(data)});
        if (arrange) arrange(_boards.size() - 1, *board.tiles);
        for (const TilePtr& tile : board.tiles->Tiles()) {
            if (!tile->CarriedTiles.empty()) board.windows.emplace_back(tile, CreateWindow(*tile, ground));
        }
        for (const TilePtr& tile : board.tiles->Tiles()) {
            TileItemView& view = CreateTileItem(tile, HomeOf(*tile, board));
            // It shows itself once all others lie there.
            if (tile->SpecialTileType == SpecialTileType::Puzzle) view.Object().SetActive(false);
            for (const TilePtr& held : tile->GoodyBagTileDatas)
                CreateTileItem(held, ground).Object().SetActive(false);
        }
        board.changes = board.tiles->OnItemStateChange.Add([this](GameplayTileData& tile) {
            ViewOf(tile).ShowState();
            TellFreed(ViewOf(tile));
        });
        container.SetActive(_boards.size() == 1);
    }
}

void BoardView::OnLayout() {
    const float width = Engine().camera->Visible().Size().x;
    for (Board& board : _boards) {
        const BoardFit fit = FitBoard(board.area, {Bottom, _top}, width, _scale);
        if (fit == std::exchange(board.fit, fit)) continue;
        board.ground->SetLocalPosition({0, fit.Height, 0});
        board.ground->SetLocalScale(fit.Scale);
        // Those below the board keep their distance to the rack, not to the other tiles.
        for (const TilePtr& tile : board.tiles->Tiles()) {
            TileItemView& view = ViewOf(*tile);
            if (tile->Position.y <= OutRow && !view.TweenMove) view.Object().SetLocalPosition(PlaceOf(view));
        }
    }
}

Vec3 BoardView::PlaceOf(const TileItemView& tile) {
    constexpr float gap = 0.2f;
    Vec3 place = tile.CalculatePositionOnGrid();
    const SceneObject& ground = CurrentGround();
    if (tile.Data()->Position.y <= OutRow)
        place.y = (Bottom - gap - ground.LocalPosition().y) / ground.LocalScale().y - CellSize;
    return place;
}

const Sprite* BoardView::GetImageForTileType(TileType type) const {
    return Engine().assets->FindSprite(_icons->GetImageForTileType(type));
}

TileItemView& BoardView::CreateTileItem(const TilePtr& tile) { return CreateTileItem(tile, CurrentGround()); }

TileItemView& BoardView::CreateTileItem(const TilePtr& tile, SceneObject& home) {
    auto& view = *Engine().views->Create(GetScene(), "Tile", &home)->Get<TileItemView>();
    view.Initialize(tile, Icons());
    if (_tileFace) view.SetCustomBackground(_tileFace);
    view.Object().SetLocalPosition(view.CalculatePositionOnGrid());
    view.OnClick = [this](TileItemView& taken) {
        if (OnItemClick) OnItemClick(taken);
    };
    _views.emplace(tile.get(), view);
    return view;
}

/// The window lies around the carrier, but has the board's place, so that tiles lie in it as they lie there.
SceneObject& BoardView::CreateWindow(const GameplayTileData& carrier, SceneObject& ground) {
    constexpr float thickness = 0.2f;  // of a tile, below its face
    const bool isRow = carrier.TileSize.x > carrier.TileSize.y;
    const Vec2 from{static_cast<float>(carrier.Position.x) * CellSize,
                    static_cast<float>(carrier.Position.y) * CellSize - (isRow ? thickness : 0)},
        size{static_cast<float>(carrier.TileSize.x) * CellSize,
             static_cast<float>(carrier.TileSize.y) * CellSize + (isRow ? 2 * thickness : 0)};
    SceneObject& window = GetScene().Create("window", &ground);
    RectTransform& area = window.AddRect();
    area.SetSize(size);
    area.SetPivot({-from.x / size.x, -from.y / size.y});
    window.SetLocalPosition({});
    window.Add<RectMask>();
    return window;
}

SceneObject& BoardView::HomeOf(const GameplayTileData& tile, const Board& board) {
    if (tile.IsMember()) {
        for (const auto& [carrier, window] : board.windows) {
            const auto& ids = carrier->CarriedTiles;
            if (Contains(ids, tile.Id)) return *window;
        }
    }
    return *board.ground;
}

SceneObject& BoardView::HomeOf(const GameplayTileData& tile) {
    return HomeOf(tile, _boards[_currentBoardIndex]);
}

void BoardView::RemoveAllBoards() {
    for (const auto& [tile, view] : _views) {
        if (view) view->Object().Destroy();
    }
    for (const Board& board : _boards) {
        if (board.container) board.container->Destroy();
    }
    _views.clear();
    _boards.clear();
    _currentBoardIndex = 0;
}

void BoardView::SinkAllBoards() {
    constexpr float time = 0.2f, depth = 1.5f;
    const auto sink = [this](SceneObject& object) {
        Tweens& tweens = *Engine().tweens;
        tweens.KillTarget(object);
        tweens.MoveLocalY(object, object.LocalPosition().y - depth, time)->SetEase(Ease::InQuad);
        auto& group = object.Add<CanvasGroup>();
        group.SetInteractable(false);
        tweens.Fade(group, 0, time);
        object.Destroy(time);
    };
    for (const auto& [tile, view] : std::exchange(_views, {})) {
        if (view && tile->State > TileItemState::Exposed) sink(view->Object());  // it lies in the rack
    }
    if (_currentBoardIndex < _boards.size()) {
        SceneObject& board = *std::exchange(_boards[_currentBoardIndex].container, {});
        board.SetParent(Object().Parent());  // the boards' own object is hidden until the next one comes
        sink(board);
    }
    RemoveAllBoards();
}

std::vector<TileItemView*> BoardView::TilesAsTheyFall() {
    std::vector<TileItemView*> falling;
    for (const TilePtr& tile : Current().Tiles()) falling.push_back(&ViewOf(*tile));
    std::ranges::stable_sort(falling, [](const TileItemView* a, const TileItemView* b) {
        const int64_t layerA = a->Data()->EffectiveLayer(), layerB = b->Data()->EffectiveLayer();
        return layerA != layerB ? layerA < layerB : a->Data()->Position.y < b->Data()->Position.y;
    });
    for (auto next = falling.begin(); next != falling.end();) {
        const std::vector<TilePtr> tied = Current().FindConnected(*(*next++)->Data());
        std::stable_partition(next, falling.end(),
                              [&](const TileItemView* other) { return Contains(tied, other->Data()); });
    }
    return falling;
}

void BoardView::PlayFallingTiles(std::function<void()> onComplete) {
    const std::vector<TileItemView*> falling = TilesAsTheyFall();
    if (falling.empty()) return onComplete();
    const FallingTilesAnimationConfig& fall = _fallingTilesAnimationConfig;
    const auto count = static_cast<float>(falling.size());
    const float interval = fall._tileInterval * std::min(1.0f, TilesInARow / count);
    for (size_t i = 0; i < falling.size(); ++i) {
        SceneObject& tile = falling[i]->Object();
        const Vec3 place = falling[i]->CalculatePositionOnGrid();
        tile.SetLocalPosition(place + fall._positionDelta);
        Engine()
            .tweens->MoveLocal(tile, place, fall._duration)
            ->SetEase(fall._easy)
            ->SetDelay(fall._delay + interval * static_cast<float>(i))
            ->OnComplete([view = falling[i], onLanded = i + 1 == falling.size() ? onComplete : nullptr] {
                if (view->Data()->CarriedTiles.empty()) view->Land(view->ScaleOnBoard());
                if (onLanded) onLanded();
            });
    }
    PlayPatter(fall._delay + fall._duration, interval * count);
}

void BoardView::LetFall(SceneObject& object, Vec2 place, std::function<void()> onLanded) {
    const FallingTilesAnimationConfig& fall = _fallingTilesAnimationConfig;
    // It waits above the screen, on which the lobby may still be seen.
    object.SetWorldPosition({place.x, Engine().camera->Visible().max.y + 2 * CellSize, 0});
    Engine()
        .tweens->Move(object, place, fall._duration)
        ->SetEase(fall._easy)
        ->SetDelay(fall._delay)
        ->OnComplete(std::move(onLanded));
}

void BoardView::PlayPatter(float delay, float seconds) {
    constexpr float end = 0.08f;  // of the last one
    Engine().tweens->DelayedCall(
        this, delay, [this, seconds] { _audioSourcePlayer->SetDuration(seconds + end).PlaySound(0); });
}

void BoardView::SwitchBoard(size_t index, std::function<void()> onComplete) {
    const float outside = std::max(20.0f, Engine().camera->Visible().Size().x * 0.8f);
    SceneObject& incoming = *_boards[index].container;
    incoming.SetLocalPosition({outside, 0, 0});
    incoming.SetActive(true);
    Engine().tweens->MoveLocalX(incoming, 0, SwitchTime)->SetEase(Ease::OutCubic);
    SceneObject& outgoing = CurrentContainer();
    Engine()
        .tweens->MoveLocalX(outgoing, -outside, SwitchTime)
        ->OnComplete([this, index, onComplete, &outgoing] {
            outgoing.SetActive(false);
            _currentBoardIndex = index;
            onComplete();
        });
}

void BoardView::ShowBoardView(size_t index) {
    CurrentContainer().SetActive(false);
    _currentBoardIndex = index;
    CurrentContainer().SetActive(true);
}

void BoardView::RemoveTileItem(const GameplayTileData& tile) {
    Current().Remove(tile);
    Current().RecalculateExposed();
}

void BoardView::AddTileItem(const TilePtr& tile, bool useLayerFromTile) {
    Current().Add(tile, useLayerFromTile);
    TileItemView& view = ViewOf(*tile);
    view.Object().SetParent(&HomeOf(*tile));
    Current().RecalculateExposed();
    view.ShowState();
}

void BoardView::LetGo(const std::vector<TilePtr>& tiles) {
    for (const TilePtr& tile : tiles) {
        Current().Remove(*tile);
        tile->State = TileItemState::Destroying;
    }
    Current().RecalculateExposed();
    OnItemsLeft.Raise(tiles);
    OnChanged.Raise();
}

void BoardView::MoveFaces(const std::vector<TilePtr>& tiles, const std::vector<TilePtr>& before) {
    std::vector<Ref<TileItemView>> views;
    for (const TilePtr& tile : before) views.push_back(ViewOf(*tile));
    for (size_t i = 0; i < tiles.size(); ++i) {
        views[i]->MoveTo(tiles[i]);
        _views[tiles[i].get()] = views[i];
    }
}

void BoardView::TellFreed(TileItemView& tile) {
    if (tile.Data()->State == TileItemState::Exposed) OnItemFreed.Raise(tile);
}

bool BoardView::IsWithinReach(const GameplayTileData& tile) {
    const SceneObject& object = ViewOf(tile).Object();
    const SceneObject* cover = Engine().input->CoverOf(GetScene(), object);
    if (!cover) return Engine().input->CanTouch(GetScene(), object);
    return !cover->Get<TileItemView>();  // anything but a tile covers it for a moment only
}

void BoardView::ShowAll() {
    for (const TilePtr& tile : Current().Tiles()) {
        TileItemView& view = ViewOf(*tile);
        view.Object().SetParent(&HomeOf(*tile));
        view.ShowState();
    }
}

}  // namespace vantrel
