/*
 * Builds pictures of tiles for interfaces, using the "Tile" view and the icon table from
 * "TileIconsConfig". The constructor reads that table once, and the other methods only look things
 * up in it. Create makes the view, fills in its icon and adds a sprite for a kind that the view
 * has no look for. CreateSample goes through Create as well, with data of its own for a tile that
 * has no place, and then scales the result to the interface.
 */
#include "tools/editor/tile_picture.h"

#include <algorithm>

#include "engine/bundles/asset_source.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/views/view_files.h"

namespace vantrel {

// Relies on Destroy taking the child out of Children() right away, as the loop ends only when the
// list is empty.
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
    // The caller's own tile is changed here: a curtain's list of icons is resized to UniqueIcons,
    // and to one entry when that is 0.
    const bool isCurtain = tile->SpecialTileType == SpecialTileType::Curtains;
    // Play deals what an author leaves open.
    if (isCurtain) tile->CurtainIconIndices.resize(static_cast<size_t>(std::max(tile->UniqueIcons, 1)));
    view.Initialize(tile, icon.empty() ? nullptr : engine.assets->FindSprite(icon));
    if (isCurtain) ShowCurtainIcons(view);
    if (!tile->IsPlain() && !view.Look(tile->SpecialTileType)) AddSprite(view, "icon_info");
    view.Object().SetLocalPosition({});
    // Without it, a touch goes on to what is around the tile.
    view.SetEnabled(false);
    return view;
}

// Parts and indices go in step: the nth active child whose name starts with "icon" takes the nth
// index, and hidden ones use none up. The list must have an entry for each such child, so Create
// sizes it first.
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
    // A tile twice as long as TileSize.x gets half the scale, while a shorter one counts as
    // TileSize.x long and so is not blown up.
    const int longest = std::max({data->TileSize.x, data->TileSize.y, TileSize.x});
    // A large one is a little larger here, too.
    const float scale = size / (CellSize * static_cast<float>(longest));
    picture.SetLocalScale(data->IsBigTile() ? scale * 2.5f : scale);
    return picture;
}

}  // namespace vantrel
