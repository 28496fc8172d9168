#pragma once

#include <filesystem>
#include <functional>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/listener.h"
#include "engine/base/ref.h"
#include "engine/storage/kept_file.h"
#include "game/level/levels/level_data.h"
#include "game/level/special/tile_pictures.h"
#include "tools/editor/editor_popups.h"

namespace vantrel {

/// A group of tiles that its author wants again and again.
struct PresetData {
    std::vector<TileData> TileDatas;
};
BOOST_DESCRIBE_STRUCT(PresetData, (), (TileDatas))

struct PresetsConfig {
    std::vector<PresetData> _presetDatas;
};
BOOST_DESCRIBE_STRUCT(PresetsConfig, (), (_presetDatas))

/// Shows the presets, each with a small picture, and keeps them in a file.
class PresetList : public Listener {
public:
    PresetList(SceneObject& container, const TilePictures& pictures, PopupController& popup,
               std::filesystem::path file);

    std::function<void(const std::vector<TileData>&)> OnAddEvent;
    void OnSavePresetClick(std::vector<TileData> tiles);

private:
    void Write();
    void Show();

    Ref<SceneObject> _presetsContainer;
    const TilePictures& _pictures;
    PopupController& _popupController;
    KeptFile _file;
    PresetsConfig _presetsConfig;
};

}  // namespace vantrel
