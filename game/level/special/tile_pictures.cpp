#include "game/level/special/tile_pictures.h"

#include <algorithm>
#include <map>

#include "engine/base/random.h"
#include "engine/bundles/asset_source.h"
#include "engine/records/json.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "game/level/special/rope_view.h"

namespace vantrel {

TilePictures::TilePictures(SceneObject& somewhere) {
    const std::string* icons =
        somewhere.GetScene().Engine().assets->FindData("config", "DefaultTileIconsConfig");
    if (icons && FromJson(*icons, _icons)) _icons.Initialize();
}

TileItemView& TilePictures::Create(SceneObject& parent, const TilePtr& tile) const {
    const Engine& engine = parent.GetScene().Engine();
    auto& view = *engine.views->Create(parent.GetScene(), "Tile", &parent)->Get<TileItemView>();
    // Icons that the author has left open are dealt only in play.
    tile->TileType = tile->IconIndex;
    if (tile->SpecialTileType == SpecialTileType::Curtains)
        tile->CurtainIconIndices.resize(static_cast<size_t>(std::max(tile->UniqueIcons, 1)));
    view.Initialize(tile, [&](TileType type) {
        const std::string& icon = _icons.GetImageForTileType(type);
        return icon.empty() ? nullptr : engine.assets->FindSprite(icon);
    });
    if (SceneObject* look = view.GetTileEffect(tile->SpecialTileType)) {
        look->SetActive(true);  // in play, some wait for their time
    } else if (!tile->IsPlain()) {
        view.SetIcon(engine.assets->FindSprite("icon_info"));
    }
    view.Object().SetName("picture");  // no tile of a board is meant
    view.Object().SetLocalPosition({});
    // Disabled, so that a touch goes on to what is around the tile.
    view.SetEnabled(false);
    return view;
}

void TilePictures::Show(SceneObject& place, const TileBoard& board) const {
    std::map<const GameplayTileData*, SceneObject*> pictures;
    Box area{{100, 100}, {-100, -100}};
    for (const TilePtr& tile : board.Tiles()) {
        TileItemView& view = Create(place, tile);
        const Vec3 center = view.CalculatePositionOnGrid();
        view.Object().SetLocalPosition(center);
        const Vec2 half{static_cast<float>(tile->TileSize.x) * CellSize / 2,
                        static_cast<float>(tile->TileSize.y) * CellSize / 2};
        area.min = {std::min(area.min.x, center.x - half.x), std::min(area.min.y, center.y - half.y)};
        area.max = {std::max(area.max.x, center.x + half.x), std::max(area.max.y, center.y + half.y)};
        pictures[tile.get()] = &view.Object();
    }
    for (const auto& [tile, picture] : pictures)
        picture->SetLocalPosition(picture->LocalPosition() + Vec3(-area.Center()));
    const Vec2 room = place.Rect()->Size(), size = area.Size();
    place.SetLocalScale(std::min(room.x / size.x, room.y / size.y));
    place.Add<SortingGroup>();
    for (const TilePtr& tile : board.Tiles()) {
        for (const TilePtr& other : board.FindConnected(*tile)) {
            if (other->Id < tile->Id) continue;  // one rope for the two
            SceneObject* rope = place.GetScene().Engine().views->Create(place.GetScene(), "RopeView", &place);
            if (rope) rope->Get<RopeView>()->Tie(*pictures[tile.get()], *pictures[other.get()]);
        }
    }
}

void TilePictures::Show(SceneObject& place, SpecialTileType kind) const {
    SingleBoard board;
    board.TilesList = {MakeTile(kind)};
    if (kind == SpecialTileType::MultipleKeys) {
        board.TilesList.assign(2, MakeTile(SpecialTileType::Key));
        board.TilesList[1].Position.x = TileSize.x;
        board.TilesList[1].SpecialTileVariation = 1;
    }
    if (kind == SpecialTileType::Connected) {
        board.TilesList.assign(2, MakeTile(SpecialTileType::Undefined));
        board.TilesList[1].Position.x = TileSize.x;
        board.TilesList[0].Connections = {2};
        board.TilesList[0].Id = 1;
        board.TilesList[1].Id = 2;
    }
    Random chance(1);
    const GameplayBoard sample(board, chance);
    int icon = 0;
    for (const TilePtr& tile : sample.TilesList) {
        tile->Revealed = true;
        if (KindOf(tile->SpecialTileType).HasIcon) tile->IconIndex = ++icon;
        if (kind == SpecialTileType::Curtains) tile->CurtainIconIndices = {1, 2};
    }
    Show(place, TileBoard(sample));
}

}  // namespace vantrel
