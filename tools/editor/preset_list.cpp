#include "tools/editor/preset_list.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/records/json.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/ui/button.h"
#include "engine/views/view_files.h"
#include "game/level/levels/tile_board.h"

namespace vantrel {

PresetList::PresetList(SceneObject& container, const TilePictures& pictures, PopupController& popup,
                       std::filesystem::path file)
    : _container(container), _pictures(pictures), _popup(popup), _file(std::move(file)) {
    if (const auto text = ReadFile(_file)) FromJson(*text, _config);
    Show();
}

void PresetList::Save(std::vector<TileData> tiles) {
    _config._presetDatas.push_back({std::move(tiles)});
    Write();
}

void PresetList::Write() {
    if (!WriteFile(_file, ToJson(_config))) _popup.ShowNotification("The presets can't be kept.");
    Show();
}

void PresetList::Show() {
    StopListening();
    Clear(*_container);
    for (size_t i = 0; i < _config._presetDatas.size(); ++i) {
        SceneObject& item = *_container->GetScene().Engine().views->Create(
            _container->GetScene(), "LevelEditorPreset", _container.Get());
        item.SetName("preset");
        ShowTiles(*item.Find("tiles"), _config._presetDatas[i].TileDatas);
        Listen(item.Get<Button>(), [this, i] {
            if (OnAdd) OnAdd(_config._presetDatas[i].TileDatas);
        });
        Listen(item.Find("remove preset")->Get<Button>(), [this, i] {
            _popup.ShowYesNoModal("The preset will be deleted\nAre you sure?", [this, i] {
                _config._presetDatas.erase(_config._presetDatas.begin() + static_cast<std::ptrdiff_t>(i));
                Write();
            });
        });
    }
}

void PresetList::ShowTiles(SceneObject& place, const std::vector<TileData>& tiles) const {
    Random chance(1);
    SingleBoard board;
    board.TilesList = tiles;
    const TileBoard play{GameplayBoard(board, chance)};
    Box area{{100, 100}, {-100, -100}};
    std::vector<SceneObject*> pictures;
    for (const TilePtr& tile : play.Tiles()) {
        TileItemView& view = _pictures.Create(place, tile);
        const Vec3 center = view.PlaceOnBoard();
        view.Object().SetLocalPosition(center);
        const Vec2 half{static_cast<float>(tile->TileSize.x) * CellSize / 2,
                        static_cast<float>(tile->TileSize.y) * CellSize / 2};
        area.min = {std::min(area.min.x, center.x - half.x), std::min(area.min.y, center.y - half.y)};
        area.max = {std::max(area.max.x, center.x + half.x), std::max(area.max.y, center.y + half.y)};
        pictures.push_back(&view.Object());
    }
    for (SceneObject* picture : pictures)
        picture->SetLocalPosition(picture->LocalPosition() + Vec3(-area.Center()));
    const Vec2 room = place.Rect()->Size(), size = area.Size();
    place.SetLocalScale(std::min({room.x / size.x, room.y / size.y, room.x / (4 * CellSize)}));
    place.Add<SortingGroup>();
}

}  // namespace vantrel
