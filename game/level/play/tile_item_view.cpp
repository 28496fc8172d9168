#include "game/level/play/tile_item_view.h"

#include <algorithm>
#include <boost/describe/enum_to_string.hpp>
#include <limits>

#include "engine/animation/tweens.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/views/view_files.h"

namespace vantrel {

namespace {

constexpr int MatchingSortingLayer = 1000, LowestSortingLayer = -800, MostLayersOnGround = 100, TopRow = 8;
constexpr float Thickness = 0.16f;  ///< of a tile, which shows below its cells
constexpr float CoverFadeTime = 0.18f;

std::string LookOf(SpecialTileType kind) {
    return std::string(boost::describe::enum_to_string(kind, "")) + "TileView";
}
std::string LookOf(SpecialTileEffect effect) {
    return std::string(boost::describe::enum_to_string(effect, "")) + "TileEffect";
}

int VariationOf(const GameplayTileData& tile) {
    if (tile.SpecialTileType == SpecialTileType::Reward) return tile.IconIndex - 1;
    if (tile.SpecialTileType == SpecialTileType::MagicBox)
        return static_cast<int>(tile.GoodyBagTileDatas.size());
    return tile.SpecialTileType == SpecialTileType::Jumping ? tile.Revealed : tile.SpecialTileVariation;
}
int VariationOf(const GameplayTileData& tile, SpecialTileEffect effect) {
    switch (effect) {
        case SpecialTileEffect::TickingBomb:
            return tile.TickingBombTaps;
        case SpecialTileEffect::Water:
            return tile.WaterSteps - 1;
        default:
            return tile.BambooLockLevel - 1;
    }
}

/// Whether it has a tile's face, and is as thick. The others are only what their look shows.
bool LooksLikeTile(const GameplayTileData& tile) {
    return tile.SpecialTileType != SpecialTileType::Puzzle &&
           tile.SpecialTileType != SpecialTileType::Curtains &&
           (tile.TileSize == TileSize || tile.IsBigTile());
}

/// However many there are, the uppermost one lies in the upper half.
float HeightInEscalator(int index, int count) {
    constexpr float height = 2 * CellSize, lowerOfTwo = 0.55f;
    if (index + 1 >= count) return height;
    return height * (count == 2 ? lowerOfTwo : static_cast<float>(index) / static_cast<float>(count - 1));
}

}  // namespace

int64_t DrawOrderOf(const GameplayTileData& tile) {
    const int depth = tile.CarriedTiles.empty() ? 0 : tile.TileSize.y;  // behind all that it carries
    if (tile.State <= TileItemState::Exposed) {
        const int64_t order = tile.EffectiveLayer() - tile.Position.y - depth;
        if (order >= LowestSortingLayer) return order;
        // Where nothing lay, layers begin with the smallest number. They keep their order all the same.
        constexpr int64_t lowest = int64_t{std::numeric_limits<int>::min()} - TopRow;
        return LowestSortingLayer + std::clamp<int64_t>(order - lowest, 0, MostLayersOnGround);
    }
    const bool isFlying =
        tile.State == TileItemState::MovingMatching || tile.State == TileItemState::MovingBoard;
    return MatchingSortingLayer + (isFlying ? 10 : 0);
}

void TileItemView::Initialize(const TilePtr& data, const IconSource& icons) {
    MoveTo(data);
    const bool hasIcon = data->SpecialTileType != SpecialTileType::Reward;  // it shows what it brings
    _iconImage->SetSprite(hasIcon ? icons(data->TileType) : nullptr);
    Object().SetLocalScale(ScaleOnBoard());
    _isCovered = data->State == TileItemState::Unavailable;
    if (!LooksLikeTile(*data)) {
        for (const auto& part : Object().Children()) part->SetActive(false);
    }
    if (!data->IsPlain()) AddLook(LookOf(data->SpecialTileType), VariationOf(*data), icons);
    for (const SpecialTileEffect effect : data->SpecialEffects)
        AddLook(LookOf(effect), VariationOf(*data, effect), icons);
    SetShade(_isCovered ? 1 : 0);
    ShowState();
}

void TileItemView::MoveTo(const TilePtr& data) {
    _data = data;
    SetShade(_shade);  // in a pile, it has another colour
    Object().SetName("Tile_" + std::to_string(data->Id));
}

void TileItemView::AddLook(const std::string& name, int variation, const IconSource& icons) {
    SceneObject* look = Engine().views->Create(Object().GetScene(), name, &Object());
    if (!look) return;
    look->SetName(name);
    _looks.push_back(*look);
    if (auto* more = look->Get<SpecialTileItemView>()) more->SetTile(_data, icons);
    SetVariation(*look, variation);
    for (auto* part : look->GetAllBelow<Drawable>()) {
        if (part->Order() >= _cover->Order()) _overCover.emplace_back(*part, part->GetColor());
    }
}

void TileItemView::SetShade(float shade) {
    constexpr Color dark{0.6f, 0.66f, 0.65f, 1};  // as the cover makes what is white
    _shade = shade;
    Color cover = _data->Stacked ? _unavailableStackedTileColor : _unavailableTileColor;
    cover.a *= shade;
    _cover->SetColor(cover);
    for (const auto& [part, own] : _overCover) {
        if (!part) continue;
        const auto tint = [depth = cover.a](float value, float by) { return value * Lerp(1.0f, by, depth); };
        part->SetColor({tint(own.r, dark.r), tint(own.g, dark.g), tint(own.b, dark.b), part->Alpha()});
    }
}

bool TileItemView::IsNamed(const SceneObject& look) const {
    const auto& effects = _data->SpecialEffects;
    return look.Name() == LookOf(_data->SpecialTileType) ||
           std::ranges::any_of(effects,
                               [&](SpecialTileEffect effect) { return look.Name() == LookOf(effect); });
}

void TileItemView::ShedLooks() {
    constexpr float seconds = 0.2f;
    for (const auto& look : _looks) {
        if (!look || IsNamed(*look)) continue;
        look->SetName("shed");
        Tweens& tweens = *Engine().tweens;
        for (auto* part : look->GetAllBelow<Drawable>()) tweens.Fade(*part, 0, seconds);
        tweens.Scale(*look, look->LocalScale() * 1.4f, seconds)->OnComplete([look = look] {
            if (look) look->Destroy();
        });
    }
    std::erase_if(_looks, [](const auto& look) { return !look || look->Name() == "shed"; });
}

SceneObject* TileItemView::GetTileEffect(SpecialTileType kind) const { return Object().Find(LookOf(kind)); }
SceneObject* TileItemView::Look(SpecialTileEffect effect) const { return Object().Find(LookOf(effect)); }

void TileItemView::SetVariation(SceneObject& look, int variation) {
    if (const SceneObject* number = look.Find("number"))
        number->Get<Label>()->SetText(std::to_string(variation));
    const SceneObject* variations = look.Find("variations");
    if (!variations) return;
    const int last = static_cast<int>(variations->Children().size()) - 1;
    for (int i = 0; i <= last; ++i)
        variations->Children()[static_cast<size_t>(i)]->SetActive(i == std::clamp(variation, 0, last));
}

void TileItemView::ShowState() {
    const TileItemState state = _data->State;
    _sortingGroup->SetSorting(SortingLayer::Default, DrawOrderOf(*_data));
    const Vec2i cells = _data->IsBigTile() ? TileSize : _data->TileSize;  // a big one is scaled
    const float below = LooksLikeTile(*_data) ? Thickness : 0;
    _collider->SetSize(
        {static_cast<float>(cells.x) * CellSize, static_cast<float>(cells.y) * CellSize + below},
        {0, below / -2});
    // One that doesn't answer still keeps touches from what it covers.
    _collider->SetTakesTouches(state <= TileItemState::Exposed);
    const bool isCovered = state == TileItemState::Unavailable || _isSpent;
    if (isCovered == _isCovered) return;
    _isCovered = isCovered;
    Engine().tweens->KillTarget(*_cover);
    Engine().tweens->To(
        _cover.Get(), [this] { return Shade(); }, [this](float shade) { SetShade(shade); },
        isCovered ? 1.0f : 0.0f, CoverFadeTime);
}

void TileItemView::Land(float scale) {
    constexpr Vec2 flat{1.1f, 0.88f};
    constexpr float springTime = 0.14f;
    Object().SetLocalScale(flat * scale);
    Engine().tweens->Scale(Object(), scale, springTime)->SetEase(Ease::OutBack);
}

void TileItemView::HoldStill() {
    Engine().tweens->KillTarget(Object());
    Object().SetLocalScale(ScaleOnBoard());
}

void TileItemView::SetSpent(bool isSpent) {
    _isSpent = isSpent;
    ShowState();
}

Vec3 TileItemView::CalculatePositionOnGrid() const {
    const GameplayTileData& tile = *_data;
    Vec2 place{(static_cast<float>(tile.Position.x) + static_cast<float>(tile.TileSize.x) / 2) * CellSize,
               (static_cast<float>(tile.Position.y) + static_cast<float>(tile.TileSize.y) / 2) * CellSize};
    if (tile.Stacked) {
        constexpr float step = 0.1f;
        const float shift = tile.IsEscalatorTile ? HeightInEscalator(tile.StackLayer, tile.StackSize)
                                                 : step * static_cast<float>(tile.StackLayer);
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
    if (!_data) return false;
    const TileTouch touch = KindOf(_data->SpecialTileType).Touch;
    return touch != TileTouch::Nothing &&
           (_data->State == TileItemState::Exposed ||
            (_data->State == TileItemState::Unavailable && touch == TileTouch::Explains));
}

}  // namespace vantrel
