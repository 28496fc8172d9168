#include "apps/game/view_stage.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/ui/canvas.h"
#include "framework/core/enum_names.h"
#include "game/level/play/tile_item_view.h"
#include "tools/editor/tile_kinds.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

constexpr float TileSizeOnStage = 600, LookInterval = 0.25f;
constexpr int FramesToSettle = 120, Shrink = 2, Gap = 12;

/// Pictures side by side, each a part of its size.
class Sheet {
public:
    Sheet(int count, Vec2i size)
        : _columns(std::max(1, static_cast<int>(std::ceil(std::sqrt(2.0 * count))))),
          _cell{size.x / Shrink + Gap, size.y / Shrink + Gap} {
        _picture.size = {_columns * _cell.x, (count + _columns - 1) / _columns * _cell.y};
        _picture.pixels.resize(
            4 * static_cast<size_t>(_picture.size.x) * static_cast<size_t>(_picture.size.y), 255);
    }

    void Add(const Picture& picture) {
        const Vec2i corner{_count % _columns * _cell.x, _count / _columns * _cell.y};
        ++_count;
        for (int y = 0; y < picture.size.y / Shrink; ++y) {
            for (int x = 0; x < picture.size.x / Shrink; ++x) {
                for (int channel = 0; channel < 3; ++channel) {
                    int sum = 0;
                    for (int i = 0; i < Shrink * Shrink; ++i) {
                        const Vec2i from{x * Shrink + i % Shrink, y * Shrink + i / Shrink};
                        sum += picture.pixels[static_cast<size_t>(4 * (from.y * picture.size.x + from.x) +
                                                                  channel)];
                    }
                    const Vec2i to{corner.x + x, corner.y + y};
                    _picture.pixels[static_cast<size_t>(4 * (to.y * _picture.size.x + to.x) + channel)] =
                        static_cast<uint8_t>(sum / (Shrink * Shrink));
                }
            }
        }
    }
    const Picture& Finished() const { return _picture; }

private:
    const int _columns;
    const Vec2i _cell;
    Picture _picture;
    int _count = 0;
};

}  // namespace

ViewStage::ViewStage(Runtime& runtime, fs::path folder) : _runtime(runtime), _folder(std::move(folder)) {
    _runtime.views.ShowSamples();
    ReadChanges();
}

/// What has been saved since the last time; true when there is anything.
bool ViewStage::ReadChanges() {
    bool isChanged = false;
    std::error_code gone;  // a file that is just being saved comes next time
    for (const auto& entry : fs::recursive_directory_iterator(_folder, gone)) {
        if (entry.path().extension() != ".json") continue;
        const auto time = entry.last_write_time(gone);
        if (gone || std::exchange(_read[entry.path()], time) == time) continue;
        if (const auto text = ReadFile(entry.path()))
            _runtime.views.Replace(entry.path().stem().string(), *text);
        isChanged = true;
    }
    return isChanged;
}

/// The looks of tiles need a tile.
bool ViewStage::ShowTile(const std::string& look, SceneObject& canvas) {
    constexpr std::string_view kindEnd = "TileView", effectEnd = "TileEffect";
    std::optional<SpecialTileType> kind;
    if (look.ends_with(kindEnd))
        kind = EnumFromName<SpecialTileType>(look.substr(0, look.size() - kindEnd.size()));
    if (look.ends_with(effectEnd)) {
        const auto effect = EnumFromName<SpecialTileEffect>(look.substr(0, look.size() - effectEnd.size()));
        if (effect) kind = ToSpecialTileType(*effect);
    }
    if (!kind) return false;
    const auto data = std::make_shared<GameplayTileData>(0, MakeTile(*kind), 0);
    data->State = TileItemState::Exposed;
    data->CurtainIconIndices.resize(static_cast<size_t>(data->UniqueIcons));
    auto& tile = *_runtime.views.Create(_runtime.scene, "Tile", &canvas)->Get<TileItemView>();
    tile.Initialize(data, _runtime.assets.FindSprite("fruit_peach"));
    const int longest = std::max(data->TileSize.x, data->TileSize.y);
    tile.Object().SetLocalScale(TileSizeOnStage / (CellSize * static_cast<float>(longest)));
    return true;
}

bool ViewStage::Show(const std::string& name) {
    Scene& scene = _runtime.scene;
    scene.Clear();
    _runtime.views.Create(scene, "Garden", nullptr);
    if (name == "Garden") return true;
    SceneObject& canvas = scene.Create("Canvas");
    canvas.Add<Canvas>();
    if (ShowTile(name, canvas)) return true;
    if (name.ends_with("Popup")) _runtime.views.Create(scene, "PopupUiBlocker", &canvas);
    SceneObject* view = _runtime.views.Create(scene, name, &canvas);
    // What has no rectangle belongs to the board.
    if (view && !view->Rect()) view->SetParent(nullptr, KeepPlace::Local);
    return view;
}

Picture ViewStage::TakePicture() {
    for (int frame = 0; frame < FramesToSettle; ++frame) _runtime.Step(1 / 60.0, 1 / 60.0);
    return _runtime.TakePicture();
}

void ViewStage::ShowAnew(const std::string& name) {
    if (ReadChanges()) Show(name);
    _runtime.tweens.DelayedCall(nullptr, LookInterval, [=, this] { ShowAnew(name); });
}

void ViewStage::ShowWhileEdited(const std::string& name) {
    ShowAnew(name);
    _runtime.Run();
}

bool ViewStage::DrawSheets(const std::string& subfolder, const fs::path& output) {
    std::map<std::string, std::vector<std::string>> views;
    for (const auto& [file, time] : _read) {
        const std::string first = *fs::relative(file, _folder).begin();
        if (subfolder.empty() || first == subfolder) views[first].push_back(file.stem());
    }
    for (const auto& [first, names] : views) {
        std::optional<Sheet> sheet;
        for (const std::string& name : names) {
            Show(name);
            const Value caption = Value::Map{{"use", "ViewCaption"}, {"text", name}};
            _runtime.views.Build(_runtime.scene, caption, nullptr, "caption");
            const Picture picture = TakePicture();
            if (!sheet) sheet.emplace(static_cast<int>(names.size()), picture.size);
            sheet->Add(picture);
        }
        const fs::path file = output / (first + ".png");
        if (!WritePng(file, sheet->Finished())) return false;
        std::printf("%s\n", file.c_str());
    }
    return !views.empty();
}

}  // namespace vantrel
