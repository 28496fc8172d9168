#include "tools/editor/tile_picture.h"

#include <algorithm>

#include "engine/bundles/asset_source.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/views/view_files.h"

namespace vantrel {

const std::vector<TileKind>& GetTileKinds() {
    using enum SpecialTileType;
    static const std::vector<TileKind> kinds{{Undefined, "Plain", ""},
                                             {Big, "Big", ""},
                                             {Flipped, "Face down", ""},
                                             {Joker, "Joker", "icon_joker"},
                                             {Frozen, "Ice", ""},
                                             {Fire, "Fire", "icon_fire"},
                                             {Chain, "Bamboo", ""},
                                             {Curtains, "Curtain", ""},
                                             {Lock, "Lock", "icon_lock"},
                                             {Key, "Key", "icon_key"},
                                             {MultipleKeys, "Key ring", "icon_key"},
                                             {Water, "Water", "pond_lotus"},
                                             {Switching, "Switching", "icon_shuffle"},
                                             {Jumping, "Jumping", "pond_frog"},
                                             {Barrier, "Gong", "festival_drum"},
                                             {Bomb, "Mallet", "icon_bolt"},
                                             {Stone, "Stone", "icon_gem"},
                                             {Hammer, "Hammer", "icon_magnet"},
                                             {Glass, "Glass", "icon_search"},
                                             {Connected, "Tied", "festival_ribbon"},
                                             {TickingBomb, "Bomb", "icon_bomb"},
                                             {Time, "Time", "icon_clock"},
                                             {TickerBlock, "Counted", "icon_hourglass"},
                                             {TickerBlockClock, "Counter", "icon_bell"},
                                             {GoodyBag, "Bag", "icon_ticket"},
                                             {MagicBox, "Magic box", "icon_chest"},
                                             {Conveyor, "Belt", "icon_back"},
                                             {Escalator, "Escalator", "icon_three_out"},
                                             {Gift, "Gift", "icon_gift"},
                                             {Reward, "Reward", "icon_coin"},
                                             {Puzzle, "Jigsaw", "icon_puzzle"},
                                             {PiaP, "Pair", "icon_party"},
                                             {Vortex, "Vortex", "icon_globe"},
                                             {Yin, "Yin", "icon_dragon"},
                                             {Yang, "Yang", "icon_cat"}};
    return kinds;
}

const TileKind& GetTileKind(SpecialTileType type) {
    const auto& kinds = GetTileKinds();
    return *std::find_if(kinds.begin(), kinds.end(),
                         [type](const TileKind& kind) { return kind.Type == type; });
}

void Clear(SceneObject& container) {
    while (!container.Children().empty()) container.Children().back()->Destroy();
}

TilePictures::TilePictures(SceneObject& somewhere) {
    const std::string* icons = somewhere.GetScene().Engine().assets->FindData("config", "TileIconsConfig");
    if (icons && FromJson(*icons, _icons)) _icons.Initialize();
}

TileItemView& TilePictures::Create(SceneObject& parent, const TilePtr& tile) const {
    const Engine& engine = parent.GetScene().Engine();
    auto& view = *engine.views->Create(parent.GetScene(), "Tile", &parent)->Get<TileItemView>();
    const bool isReward = tile->SpecialTileType == SpecialTileType::Reward;
    const std::string& icon = _icons.GetImageForTileType(isReward ? 0 : tile->IconIndex);
    const bool isCurtain = tile->SpecialTileType == SpecialTileType::Curtains;
    // Play deals what an author leaves open.
    if (isCurtain) tile->CurtainIconIndices.resize(static_cast<size_t>(std::max(tile->UniqueIcons, 1)));
    view.Initialize(tile, icon.empty() ? nullptr : engine.assets->FindSprite(icon));
    if (isCurtain) ShowCurtainIcons(view);
    if (!tile->IsPlain() && !view.Look(tile->SpecialTileType))
        AddSprite(view, GetTileKind(tile->SpecialTileType).Sprite);
    for (const SpecialTileEffect effect : tile->SpecialEffects) {
        if (!view.Look(effect)) AddSprite(view, GetTileKind(ToSpecialTileType(effect)).Sprite);
    }
    view.Object().SetLocalPosition({});
    // Without it, a touch goes on to what is around the tile.
    view.SetEnabled(false);
    return view;
}

void TilePictures::ShowCurtainIcons(TileItemView& view) const {
    auto index = view.Data()->CurtainIconIndices.begin();
    for (const auto& part : view.Look(SpecialTileType::Curtains)->Children()) {
        if (!part->Name().starts_with("icon") || !part->IsActiveSelf()) continue;
        const std::string& icon = _icons.GetImageForTileType(*index++);
        part->Get<SpriteRenderer>()->SetSprite(icon.empty() ? nullptr
                                                            : view.Engine().assets->FindSprite(icon));
    }
}

void TilePictures::AddSprite(TileItemView& view, const char* sprite) const {
    const TileData& tile = *view.Data();
    const Engine& engine = view.Engine();
    if (!tile.IsBigTile()) {
        const Vec2 scale{static_cast<float>(tile.TileSize.x) / TileSize.x,
                         static_cast<float>(tile.TileSize.y) / TileSize.y};
        for (const char* part : {"shadow", "face", "cover"}) view.Object().Find(part)->SetLocalScale(scale);
    }
    SceneObject& picture = view.Object().AddChild("kind");
    auto& renderer = picture.Add<SpriteRenderer>();
    renderer.SetSprite(engine.assets->FindSprite(sprite));
    renderer.SetSize({0.95f, 0.95f});
    renderer.SetSorting(SortingLayer::Default, 5);
}

SceneObject& TilePictures::CreateSample(SceneObject& parent, const TileData& tile, float size) const {
    const auto data = std::make_shared<GameplayTileData>(0, tile, 0);
    data->State = TileItemState::Exposed;
    SceneObject& picture = Create(parent, data).Object();
    const int longest = std::max({data->TileSize.x, data->TileSize.y, TileSize.x});
    // A large one is a little larger here, too.
    const float scale = size / (CellSize * static_cast<float>(longest));
    picture.SetLocalScale(data->IsBigTile() ? scale * 2.5f : scale);
    return picture;
}

}  // namespace vantrel
