#include "apps/game/view_stage.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "apps/game/video_stage.h"
#include "engine/base/log.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/ui/canvas.h"
#include "framework/core/enum_names.h"
#include "framework/platform/localization_service.h"
#include "framework/platform/vocabulary.h"
#include "game/ground/language/localization_feature.h"
#include "game/level/special/tile_pictures.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

constexpr float TileSizeOnStage = 600, LargestScale = 2.5f, LookInterval = 0.25f;
constexpr Vec2 RoomOnStage{950, 1200};
constexpr int FramesToSettle = 120, CaptionHeight = 72, Gap = 12;

/// Pictures side by side, at half their size, each below its caption.
class Sheet {
public:
    Sheet(int count, Vec2i size)
        : _columns(std::max(1, static_cast<int>(std::ceil(std::sqrt(2.0 * count))))),
          _caption(size.y * CaptionHeight / 2400),
          _cell{size.x / 2 + Gap, (size.y + _caption) / 2 + Gap} {
        _picture.size = {_columns * _cell.x, (count + _columns - 1) / _columns * _cell.y};
        _picture.pixels.resize(PixelAt(_picture, {0, _picture.size.y}), 255);
    }

    /// The caption is the upper edge of a picture of its own.
    void Add(const Picture& caption, const Picture& picture) {
        const Vec2i corner{_count % _columns * _cell.x, _count / _columns * _cell.y};
        Put(caption, _caption, corner);
        Put(picture, picture.size.y, {corner.x, corner.y + _caption / 2});
        ++_count;
    }
    const Picture& Finished() const { return _picture; }

private:
    static size_t PixelAt(const Picture& picture, Vec2i place) {
        return 4 * (static_cast<size_t>(place.y) * static_cast<size_t>(picture.size.x) +
                    static_cast<size_t>(place.x));
    }

    void Put(const Picture& from, int height, Vec2i corner) {
        for (int y = 0; y < height / 2; ++y) {
            for (int x = 0; x < from.size.x / 2; ++x) {
                const size_t upper = PixelAt(from, {2 * x, 2 * y}), lower = PixelAt(from, {2 * x, 2 * y + 1});
                const size_t to = PixelAt(_picture, {corner.x + x, corner.y + y});
                for (size_t i = 0; i < 3; ++i) {
                    const int sum = from.pixels[upper + i] + from.pixels[upper + i + 4] +
                                    from.pixels[lower + i] + from.pixels[lower + i + 4];
                    _picture.pixels[to + i] = static_cast<uint8_t>(sum / 4);
                }
            }
        }
    }

    const int _columns, _caption;
    const Vec2i _cell;
    Picture _picture;
    int _count = 0;
};

/// Whether a file was saved since this time, which is renewed.
bool IsNew(const fs::path& file, fs::file_time_type& time) {
    std::error_code gone;  // a file that is just being saved comes next time
    const auto now = fs::last_write_time(file, gone);
    return !gone && std::exchange(time, now) != now;
}

/// A piece of a screen in the middle of the stage. Rows, which have no width of their own, fill it.
void ShowLarge(SceneObject& piece) {
    RectTransform& rect = *piece.Rect();
    Vec2 size = rect.SizeDelta();
    if (size.x < 1) size.x = RoomOnStage.x;
    rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSizeDelta(size);
    rect.SetAnchoredPosition({});
    const float room = std::min(RoomOnStage.x / size.x, RoomOnStage.y / std::max(size.y, 1.0f));
    piece.SetLocalScale(piece.LocalScale() * std::clamp(room, 1.0f, LargestScale));
}

}  // namespace

ViewStage::ViewStage(Runtime& runtime, const fs::path& content)
    : _runtime(runtime),
      _folder(content / "views"),
      _texts(content / "texts" / (LocalizationFeature::DeviceLanguage() + ".json")),
      _configs(runtime.assets, runtime.preferences),
      _services(_configs),
      _running(_services) {
    if (!fs::exists(_texts)) _texts.replace_filename("EN.json");
    _services.Inject<LocalizationService>(std::make_shared<LocalizationService>(runtime.preferences));
    _services.InitializeServices();
    _runtime.views.ShowSamples();
    ReadChanges();
}

ViewStage::~ViewStage() { _services.DisposeAllServices(); }

/// What has been saved since the last time; true when there is anything.
bool ViewStage::ReadChanges() {
    bool isChanged = false;
    if (IsNew(_texts, _textsTime)) {
        VocabularyData texts;
        std::string error;
        isChanged = ReadVocabulary(ReadFile(_texts).value_or(""), texts, &error);
        if (isChanged)
            _services.Resolve<LocalizationService>()->SetTexts(_texts.stem(), texts);
        else
            LogError(_texts.string() + ": " + error);
    }
    std::error_code gone;
    for (const auto& entry : fs::recursive_directory_iterator(_folder, gone)) {
        if (entry.path().extension() != ".json" || !IsNew(entry.path(), _read[entry.path()])) continue;
        if (const auto text = ReadFile(entry.path()))
            _runtime.views.Replace(entry.path().stem().string(), *text);
        isChanged = true;
    }
    return isChanged;
}

/// Shows the look of a kind of tile, or of an effect, on a tile. False for any other view.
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
    SceneObject& place = canvas.AddChild("tile");
    place.AddRect().SetSize(Vec2{TileSizeOnStage, TileSizeOnStage});
    TilePictures(place).Show(place, *kind);
    return true;
}

bool ViewStage::Show(const std::string& name) {
    Scene& scene = _runtime.scene;
    _videos = nullptr;
    scene.Clear();
    _runtime.views.Create(scene, "Garden", nullptr);
    if (name == "Garden") return true;
    SceneObject& canvas = scene.Create("Canvas");
    canvas.Add<Canvas>();
    if (ShowTile(name, canvas)) return true;
    if (const auto obstacles = _runtime.views.FindObstacles(scene, name); !obstacles.empty()) {
        for (const std::string& obstacle : obstacles) LogError(obstacle);
        return false;
    }
    if (name.ends_with("Popup")) _runtime.views.Create(scene, "PopupUiBlocker", nullptr);
    SceneObject* view = _runtime.views.Create(scene, name, nullptr);
    if (!view) return false;
    for (const auto* video : view->GetAllBelow<BeginVideoPlayDataComponent>()) {
        if (!_videos) _videos = std::make_unique<VideoStage>(_runtime);
        _videos->Play(*video);
    }
    // A view without a rectangle belongs to the board, and not into a canvas.
    const auto* ownCanvas = view->Get<Canvas>();
    if (!view->Rect() || (ownCanvas && ownCanvas->Mode() != CanvasMode::World)) return true;
    view->SetParent(&canvas, KeepPlace::Local);
    if (view->Rect()->AnchorMin() == view->Rect()->AnchorMax()) ShowLarge(*view);
    return true;
}

Picture ViewStage::TakePicture() {
    for (int frame = 0; frame < FramesToSettle; ++frame) {
        _runtime.AwaitAnswers();
        _runtime.Step(1 / 60.0, 1 / 60.0);
    }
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
            const Picture picture = TakePicture();
            const Value caption = Value::Map{{"use", "ViewCaption"}, {"text", name}};
            _runtime.views.Build(_runtime.scene, caption, nullptr, "caption");
            _runtime.Step(0, 0);
            if (!sheet) sheet.emplace(static_cast<int>(names.size()), picture.size);
            sheet->Add(_runtime.TakePicture(), picture);
        }
        const fs::path file = output / (first + ".png");
        if (!WritePng(file, sheet->Finished())) return false;
        std::printf("%s\n", file.c_str());
    }
    return !views.empty();
}

}  // namespace vantrel
