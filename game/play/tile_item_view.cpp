#include "game/play/tile_item_view.h"

#include <algorithm>
#include <boost/describe/enum_to_string.hpp>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/views/view_files.h"

namespace vantrel {

namespace {

constexpr int MatchingSortingLayer = 1000, LowestSortingLayer = -800;
constexpr float CoverFadeTime = 0.18f;

/// Kinds that a touch can do something with. Keys, gifts and the like are taken by other means.
bool IsTappable(SpecialTileType type) {
    switch (type) {
        case SpecialTileType::Key:
        case SpecialTileType::Vortex:
        case SpecialTileType::Connected:
        case SpecialTileType::Stone:
        case SpecialTileType::Chain:
        case SpecialTileType::Gift:
        case SpecialTileType::Conveyor:
        case SpecialTileType::Puzzle:
        case SpecialTileType::MultipleKeys:
        case SpecialTileType::Big:
        case SpecialTileType::Escalator:
        case SpecialTileType::TickerBlock:
        case SpecialTileType::TickerBlockClock:
        case SpecialTileType::MagicBox:
            return false;
        default:
            return true;
    }
}

std::string LookOf(SpecialTileType kind) {
    return std::string(boost::describe::enum_to_string(kind, "")) + "TileView";
}
std::string LookOf(SpecialTileEffect effect) {
    return std::string(boost::describe::enum_to_string(effect, "")) + "TileEffect";
}

}  // namespace

int64_t DrawOrderOf(const GameplayTileData& tile) {
    if (tile.State <= TileItemState::Exposed)
        return std::max<int64_t>(tile.EffectiveLayer() - tile.Position.y, LowestSortingLayer);
    const bool isFlying =
        tile.State == TileItemState::MovingMatching || tile.State == TileItemState::MovingBoard;
    return MatchingSortingLayer + (isFlying ? 10 : 0);
}

void TileItemView::Initialize(const TilePtr& data, const Sprite* icon) {
    _data = data;
    _iconImage->SetSprite(icon);
    Object().SetName("Tile_" + std::to_string(data->Id));
    Object().SetLocalScale(data->IsBigTile() ? 2.1f : 1);
    _isCovered = data->State == TileItemState::Unavailable;
    _cover->SetAlpha(_isCovered ? 1 : 0);
    if (!data->IsPlain()) AddLook(LookOf(data->SpecialTileType), data->SpecialTileVariation);
    for (const SpecialTileEffect effect : data->SpecialEffects)
        AddLook(LookOf(effect), data->BambooLockLevel - 1);
    ShowState();
}

void TileItemView::AddLook(const std::string& name, int variation) {
    SceneObject* look = Engine().views->Create(Object().GetScene(), name, &Object());
    if (!look) return;
    look->SetName(name);
    SetVariation(*look, variation);
}

SceneObject* TileItemView::Look(SpecialTileType kind) const { return Object().Find(LookOf(kind)); }
SceneObject* TileItemView::Look(SpecialTileEffect effect) const { return Object().Find(LookOf(effect)); }

void TileItemView::SetVariation(SceneObject& look, int variation) {
    const SceneObject* variations = look.Find("variations");
    if (!variations) return;
    const int last = static_cast<int>(variations->Children().size()) - 1;
    for (int i = 0; i <= last; ++i)
        variations->Children()[static_cast<size_t>(i)]->SetActive(i == std::clamp(variation, 0, last));
}

void TileItemView::ShowState() {
    const TileItemState state = _data->State;
    _sortingGroup->SetSorting(SortingLayer::Default, DrawOrderOf(*_data));
    _collider->SetSize(
        {static_cast<float>(_data->TileSize.x) * CellSize, static_cast<float>(_data->TileSize.y) * CellSize});
    _collider->SetTakesTouches(state == TileItemState::Exposed);
    const bool isCovered = state == TileItemState::Unavailable;
    if (isCovered == _isCovered) return;
    _isCovered = isCovered;
    Engine().tweens->KillTarget(*_cover);
    Engine().tweens->Fade(*_cover, isCovered ? 1 : 0, CoverFadeTime);
}

Vec3 TileItemView::PlaceOnBoard() const {
    const GameplayTileData& tile = *_data;
    Vec2 place{(static_cast<float>(tile.Position.x) + static_cast<float>(tile.TileSize.x) / 2) * CellSize,
               (static_cast<float>(tile.Position.y) + static_cast<float>(tile.TileSize.y) / 2) * CellSize};
    if (tile.Position.y <= OutRow) place.y += 0.4f;  // clear of the rack
    if (tile.Stacked) {
        constexpr float step = 0.1f;
        const float shift = step * static_cast<float>(tile.StackLayer);
        switch (tile.StackDirection) {
            case StackDirection::Up:
                place.y += shift;
                break;
            case StackDirection::Down:
                place.y -= shift;
                break;
            case StackDirection::Left:
                place.x -= shift;
                break;
            case StackDirection::Right:
                place.x += shift;
                break;
        }
    }
    return {place.x, place.y, -0.01f * static_cast<float>(tile.Position.y)};
}

bool TileItemView::IsClickable() const {
    return _data && _data->State == TileItemState::Exposed && IsTappable(_data->SpecialTileType);
}

}  // namespace vantrel
