#include "tools/editor/preset_list.h"

#include "engine/base/random.h"
#include "engine/records/json.h"
#include "engine/scene/clear.h"
#include "engine/scene/scene.h"
#include "engine/ui/button.h"
#include "engine/views/view_files.h"

namespace vantrel {

PresetList::PresetList(SceneObject& container, const TilePictures& pictures, PopupController& popup,
                       std::filesystem::path file)
    : _presetsContainer(container), _pictures(pictures), _popupController(popup), _file(std::move(file)) {
    _file.Read([this](const std::string& text) { return FromJson(text, _presetsConfig); });
    Show();
}

void PresetList::OnSavePresetClick(std::vector<TileData> tiles) {
    _presetsConfig._presetDatas.push_back({std::move(tiles)});
    Write();
}

void PresetList::Write() {
    if (!_file.Write(ToJson(_presetsConfig))) _popupController.ShowNotification("The presets can't be kept.");
    Show();
}

void PresetList::Show() {
    StopListening();
    Clear(*_presetsContainer);
    for (size_t i = 0; i < _presetsConfig._presetDatas.size(); ++i) {
        SceneObject& item = *_presetsContainer->GetScene().Engine().views->Create(
            _presetsContainer->GetScene(), "LevelEditorPreset", _presetsContainer.Get());
        item.SetName("preset");
        SingleBoard board;
        board.TilesList = _presetsConfig._presetDatas[i].TileDatas;
        for (TileData& tile : board.TilesList) tile.Connections.clear();  // tiles are added without ropes
        Random chance(1);
        _pictures.Show(*item.Find("tiles"), TileBoard(GameplayBoard(board, chance)));
        Listen(item.Get<Button>(), [this, i] {
            if (OnAddEvent) OnAddEvent(_presetsConfig._presetDatas[i].TileDatas);
        });
        Listen(item.Find("remove preset")->Get<Button>(), [this, i] {
            _popupController.ShowYesNoModal("The preset will be deleted\nAre you sure?", [this, i] {
                _presetsConfig._presetDatas.erase(_presetsConfig._presetDatas.begin() +
                                                  static_cast<std::ptrdiff_t>(i));
                Write();
            });
        });
    }
}

}  // namespace vantrel
