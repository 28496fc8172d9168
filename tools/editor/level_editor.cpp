#include "tools/editor/level_editor.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/input/input.h"
#include "engine/input/keys.h"
#include "engine/records/json.h"
#include "engine/render/camera.h"
#include "engine/render/draw_groups.h"
#include "engine/scene/clear.h"
#include "engine/scene/scene.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/input_field.h"
#include "engine/ui/toggle.h"
#include "engine/views/view_files.h"
#include "framework/ui/typed_text.h"
#include "tools/editor/board_order.h"

namespace vantrel {

namespace {

constexpr Vec2 LeastSize{3360, 2400};                   ///< what the screen needs, in canvas units
constexpr double DraftInterval = 10, FileInterval = 1;  ///< seconds

std::string Count(int count, const char* one, const char* many) {
    return std::to_string(count) + " " + (count == 1 ? one : many);
}

/// "Plain, Ice"
std::string DescribeTile(const TileData& tile) {
    std::string text = KindOf(tile.SpecialTileType).Name;
    for (const SpecialTileEffect effect : tile.SpecialEffects)
        text += std::string(", ") + KindOf(ToSpecialTileType(effect)).Name;
    return text;
}

}  // namespace

void LevelEditor::Initialize(const Options& options) {
    Object().AddRect();
    SceneObject& screen = *Engine().views->Create(GetScene(), "LevelEditor", &Object());
    screen.SetName("screen");
    _folder.emplace(options.Levels);
    _draft.emplace(options.Data / "draft.json");
    _pictures.emplace(Object());
    _popupController.emplace(Part("message"));
    _fields.emplace(Part("right/fields"));
    _filesPopup.emplace(Part("files"), *_folder, *_popupController, options.Data);
    _presets.emplace(Part("left/presets/list"), *_pictures, *_popupController, options.Data / "presets.json");
    _presets->OnAddEvent = [this](const std::vector<TileData>& tiles) { _document.Add(tiles); };
    _gridView = Part("board").Add<GridView>();
    _gridView->Initialize(_document, *_pictures);
    Listen(_document.OnChanged, [this] { _isOutdated = _isDraftOutdated = true; });
    CreatePalette();

    OnClick("top/previous", [this] { Step(-1); });
    OnClick("top/next", [this] { Step(1); });
    OnClick("top/save", [this] { Save(); });
    OnClick("top/undo", [this] { _document.Undo(); });
    OnClick("top/redo", [this] { _document.Redo(); });
    OnClick("top/files", [this] { ShowFiles(); });
    OnClick("top/play", [this] { Play(); });
    OnClick("boards/add", [this] { _document.AddNewBoard(); });
    OnClick("boards/remove", [this] { _document.RemoveBoard(); });
    OnClick("boards/moveLeft", [this] { _document.MoveBoardLeft(); });
    OnClick("boards/moveRight", [this] { _document.MoveBoardRight(); });
    OnClick("tools/copy", [this] { _document.SetCopyBuffer(); });
    OnClick("tools/paste", [this] { _document.Paste(); });
    OnClick("tools/duplicate", [this] { _document.CreateDuplicate(); });
    OnClick("tools/down", [this] { _document.LayerDown(); });
    OnClick("tools/up", [this] { _document.LayerUp(); });
    OnClick("tools/delete", [this] { _document.DeleteSelectedItems(); });
    OnClick("left/keep", [this] { _presets->OnSavePresetClick(_document.SelectedTiles()); });
    Listen(Part("tools/tie").Get<Toggle>()->OnValueChanged, [this](bool isOn) {
        _document.StopPlacing();
        _gridView->IsConnecting = isOn;
    });
    auto& name = *Part("top/name").Get<InputField>();
    Part("top/name/text").Add<TypedText>().StartsEmpty = true;
    Listen(name.OnEndEdit, [this](const std::string& typed) { TryOpen(typed); });
}

SceneObject& LevelEditor::Part(std::string_view path) const { return *Object().Find("screen")->Find(path); }

void LevelEditor::OnClick(std::string_view button, std::function<void()> action) {
    Listen(Part(button).Get<Button>(), std::move(action));
}

void LevelEditor::CreatePalette() {
    for (const TileKind& kind : TileKinds()) {
        if (!kind.IsOffered) continue;
        SceneObject& item = *Engine().views->Create(GetScene(), "LevelEditorKind", &Part("left/kinds"));
        item.SetName(kind.Name);
        item.Find("label")->Get<Label>()->SetText(kind.Name);
        _pictures->Show(*item.Find("tile"), kind.Type);
        Listen(item.Get<Button>(), [this, type = kind.Type] {
            Part("tools/tie").Get<Toggle>()->SetOn(false);
            if (_document.SelectedItems().empty()) {
                _document.StartPlacing(type);
            } else {
                _document.ConvertCurrentTile(type);
            }
        });
    }
}

void LevelEditor::Start(const std::string& level) {
    const LevelName wanted = LevelName::Parse(level).value_or(LevelName());
    std::string fault;
    if (const Result opened = Open(wanted); opened.Failed()) {
        // Opens an unused name, so that a new level does not replace this one by mistake.
        LevelName unused = wanted;
        for (const LevelName& name : _folder->Names())
            unused.Number = std::max(unused.Number, name.Number + 1);
        Open(unused);
        fault = opened.Messages().front();
    }
    EditorDraft draft;
    _draft->Read([&draft](const std::string& text) { return FromJson(text, draft); });
    const auto name = LevelName::Parse(draft.Name);
    if (name && !draft.Level.BoardsList.empty()) {
        if (!fault.empty()) fault += "\n";
        _popupController->ShowYesNoModal(
            fault + name->ToString() + " was not saved the last time.\nGo on with it?",
            [this, unsaved = *name, draft] { GoOnWith(unsaved, draft); });
    } else if (!fault.empty()) {
        _popupController->ShowNotification(fault);
    }
}

void LevelEditor::GoOnWith(const LevelName& name, const EditorDraft& draft) {
    const ResultOf<LevelData> saved = _folder->TryLoadLevel(name);
    _name = name;
    _fileText = draft.File;
    // Undo leads back to what was saved, if there is any.
    _document.Open(saved.Success() ? saved.Data : draft.Level);
    _document.EditLevel({}, [&](LevelData& data) { data = draft.Level; });
    if (saved.Failed()) _document.MarkUnsaved();
}

void LevelEditor::NoticeLoss() {
    if (_fileText && !_folder->Contains(_name)) _document.MarkUnsaved();
}

void LevelEditor::KeepDraft() {
    NoticeLoss();
    _draftTime = Engine().clock->RealTime();
    const bool hasChanges = _document.HasChanges();
    if (!hasChanges && _popupController->IsShown())
        return;  // it may be asking whether to go on with the draft
    _isDraftOutdated = false;
    if (hasChanges) {
        _draft->Write(ToJson(EditorDraft{_name.ToString(), _document.Level(), _fileText}));
    } else {
        _draft->Delete();
    }
}

Result LevelEditor::Open(const LevelName& name) {
    // The text comes first: if the file changes in between, the level counts as outdated and is read anew.
    const auto text = _folder->TextOf(name);
    const ResultOf<LevelData> level = _folder->TryLoadLevel(name);
    if (level.Failed() && _folder->Contains(name)) return level;
    _name = name;
    _fileText = text;
    _document.Open(level.Data);
    return {};
}

bool LevelEditor::TakeOthersChanges() {
    _fileTime = Engine().clock->RealTime();
    NoticeLoss();
    const auto text = _folder->TextOf(_name);
    if (!text || text == _fileText) return false;
    _fileText = text;  // authors who keep their own version are not asked again
    const ResultOf<LevelData> level = _folder->TryLoadLevel(_name);
    if (level.Failed()) {
        _popupController->ShowNotification("This file has changed meanwhile.\n" + level.Messages().front());
    } else if (!_document.HasChanges()) {
        _document.TakeSaved(level.Data);
    } else {
        _popupController->ShowYesNoModal(
            _name.ToString() + " has changed meanwhile.\nOpen it anew? Undo brings your own changes back.",
            [this, theirs = level.Data] { _document.TakeSaved(theirs); });
    }
    return true;
}

void LevelEditor::TryOpen(const std::string& typed) {
    NoticeLoss();
    const auto name = LevelName::Parse(typed.empty() ? _name.ToString() : typed);
    if (!name) {
        _popupController->ShowNotification(
            "A level's name is a number, such as 7,\nor 7_easy for a variant of it.");
    } else if (*name != _name) {
        const auto open = [this, wanted = *name] {
            const Result opened = Open(wanted);
            if (opened.Failed()) _popupController->ShowNotification(opened.Messages().front());
        };
        const bool isKnown = _folder->Contains(*name);
        const ResultOf<LevelData> level = isKnown ? _folder->TryLoadLevel(*name) : ResultOf<LevelData>();
        if (level.Failed()) {
            _popupController->ShowNotification(level.Messages().front());
        } else if (_document.HasChanges()) {
            _popupController->ShowYesNoModal(
                _name.ToString() + " has changes that are not saved.\nLeave them behind?", open);
        } else if (!isKnown) {
            _popupController->ShowYesNoModal("There is no " + name->ToString() + " yet.\nBegin it?", open);
        } else {
            open();
        }
    }
    _isOutdated = true;
}

void LevelEditor::Step(int direction) {
    if (const auto next = _folder->FindNeighbour(_name, direction)) TryOpen(next->ToString());
}

void LevelEditor::Save(const std::function<void()>& onSaved) {
    if (TakeOthersChanges() && _popupController->IsShown()) return;
    if (LevelFileHelper::Check(_document.Level()).Success()) return WriteFile(onSaved);
    _popupController->ShowYesNoModal("This level can't be played to its end as it is.\nSave it all the same?",
                                     [this, onSaved] { WriteFile(onSaved); });
}

void LevelEditor::WriteFile(const std::function<void()>& onSaved) {
    const Result saved = _folder->SaveLevel(_name, _document.Level());
    if (saved.Failed()) return _popupController->ShowNotification(saved.Messages().front());
    _fileText = _folder->TextOf(_name);
    _document.MarkSaved();
    KeepDraft();
    if (onSaved) onSaved();
}

void LevelEditor::ShowFiles() {
    const auto show = [this] { _filesPopup->Show(_name); };
    if (!_document.HasChanges()) return show();
    _popupController->ShowYesNoModal(
        _name.ToString() +
            " has changes that are not saved.\nSave them first? Only what is saved can be copied.",
        [this, show] { Save(show); }, show);
}

void LevelEditor::Play() {
    for (const SingleBoard& board : _document.Level().BoardsList) {
        if (board.TilesList.empty())
            return _popupController->ShowNotification("Sub-level can't have 0 tiles.");
    }
    KeepDraft();
    OnPlay.Raise(_document.Level(), _name, Part("top/yinYang").Get<Toggle>()->IsOn());
}

void LevelEditor::Refresh() {
    auto& name = *Part("top/name").Get<InputField>();
    if (!name.IsEditing()) name.SetText(_name.ToString());
    const bool hasChanges = _document.HasChanges();
    Part("top/changed").SetActive(hasChanges);
    const auto allow = [this](const char* button, bool isAllowed) {
        Part(button).Get<Button>()->SetInteractable(isAllowed);
        Part(button).Get<CanvasGroup>()->SetAlpha(isAllowed ? 1 : 0.45f);
    };
    allow("top/save", hasChanges);
    allow("top/undo", _document.CanUndo());
    allow("top/redo", _document.CanRedo());
    Part("top/yinYang").SetActive(_name.GameType == GameType::Default);
    const bool hasSelection = !_document.SelectedItems().empty();
    for (const char* button : {"tools/copy", "tools/duplicate", "tools/down", "tools/up", "tools/delete"})
        allow(button, hasSelection);
    allow("tools/paste", _document.HasCopyBuffer());
    allow("left/keep", _document.SelectedItems().size() > 1);
    allow("boards/moveLeft", _document.BoardIndex() > 0);
    allow("boards/moveRight", _document.BoardIndex() + 1 < _document.Level().BoardsList.size());

    const TileData* sample = _document.Sample();
    _fields->Show(sample ? GetTileFields(_document) : GetLevelFields(_document));
    std::string title = "Board " + std::to_string(_document.BoardIndex() + 1) + " and level";
    if (sample) {
        title = _document.Ghost() ? "New tile"
                : _document.SelectedItems().size() == 1
                    ? "Tile " + std::to_string(sample->Id)
                    : Count(static_cast<int>(_document.SelectedItems().size()), "tile", "tiles");
        title += ": " + DescribeTile(*sample);
    }
    Part("right/subject").Get<Label>()->SetText(title);
    _gridView->Refresh();
    ShowBoards();
    ShowCheck();
    ShowHint();
}

void LevelEditor::ShowBoards() {
    SceneObject& tabs = Part("boards/tabs");
    const size_t count = _document.Level().BoardsList.size();
    if (_boardSubscriptions.size() != count) {
        _boardSubscriptions.clear();
        Clear(tabs);
        for (size_t i = 0; i < count; ++i) {
            SceneObject& tab = *Engine().views->Create(GetScene(), "LevelEditorTab", &tabs);
            tab.SetName("board " + std::to_string(i + 1));
            tab.Find("label")->Get<Label>()->SetText(std::to_string(i + 1));
            _boardSubscriptions.push_back(tab.Get<Toggle>()->OnValueChanged.Add([this, i](bool) {
                _document.LoadBoard(i);
                _isOutdated = true;
            }));
        }
    }
    size_t index = 0;
    for (const auto& tab : tabs.Children()) {
        if (auto* toggle = tab->Get<Toggle>()) toggle->SetOnSilently(index++ == _document.BoardIndex());
    }
}

void LevelEditor::ShowCheck() {
    const SingleBoard& board = _document.Board();
    int exposed = 0;
    for (const TileData& tile : board.TilesList)
        exposed += tile.SpecialTileType == SpecialTileType::Undefined && IsExposed(board, tile);
    Part("right/counts")
        .Get<Label>()
        ->SetText(Count(GetTilesCount(board), "tile", "tiles") + ", " + std::to_string(exposed) + " open, " +
                  Count(GetMaxLayer(board), "layer", "layers"));
    const Result check = LevelFileHelper::Check(_document.Level());
    std::string text;
    for (const std::string& message : check.Messages()) text += (text.empty() ? "" : "\n") + message;
    Part("right/good").SetActive(check.Success());
    Part("right/faults").SetActive(check.Failed());
    Part("right/faults").Get<Label>()->SetText(text);
}

void LevelEditor::ShowHint() {
    const char* hint =
        "Choose a tile on the left to place it. Drag over tiles to select them, or right-click one after the "
        "other.";
    if (!_fieldHelp.empty()) {
        hint = _fieldHelp.c_str();
    } else if (_gridView->IsConnecting) {
        hint = "Drag from tile to tile to put them on a rope, or to part them again.";
    } else if (_document.Ghost()) {
        hint = "Click, or arrow keys and Enter, to place. Right click or Esc when you are done.";
    } else if (!_document.SelectedItems().empty()) {
        hint =
            "Drag or arrow keys to move. [ and ] for a layer down or up. A kind on the left changes the "
            "tiles.";
    }
    Part("hint").Get<Label>()->SetText(hint);
}

void LevelEditor::FollowMouse() {
    std::string help = _fields->HelpAt(Engine().input->PointerPosition());
    if (help == _fieldHelp) return;
    _fieldHelp = std::move(help);
    ShowHint();
}

void LevelEditor::PressKey(char key) {
    const bool isBusy = _popupController->IsShown() || _filesPopup->IsShown();
    if (_popupController->IsShown() && key == Keys::Enter) return _popupController->Answer(true);
    if (isBusy) return;
    switch (key) {
        case Keys::Delete:
            return _document.DeleteSelectedItems();
        case Keys::Enter:
            return _document.CreateTileFromGhost();
        case '[':
            return _document.LayerDown();
        case ']':
            return _document.LayerUp();
        case Keys::Left:
            return _document.UpdateSelectedItemsPosition({-1, 0});
        case Keys::Right:
            return _document.UpdateSelectedItemsPosition({1, 0});
        case Keys::Up:
            return _document.UpdateSelectedItemsPosition({0, 1});
        case Keys::Down:
            return _document.UpdateSelectedItemsPosition({0, -1});
        case Keys::Control('Z'):
            return _document.Undo();
        case Keys::Control('Y'):
            return _document.Redo();
        case Keys::Control('D'):
            return _document.CreateDuplicate();
        case Keys::Control('C'):
            return _document.SetCopyBuffer();
        case Keys::Control('V'):
            return _document.Paste();
        case Keys::Control('S'):
            return Save();
        default:
            return;
    }
}

void LevelEditor::OnUpdate() {
    Input& input = *Engine().input;
    if (input.WentBack()) {
        if (_popupController->IsShown()) {
            _popupController->Answer(false);
        } else if (_filesPopup->IsShown()) {
            _filesPopup->Hide();
        } else {
            _document.SetSelectedTiles({});
        }
    }
    if (std::exchange(_isSaving, false)) PressKey(Keys::Control('S'));
    // Keys belong to a text field while it is edited. Only Ctrl+S ends that first, so that what was typed is
    // saved, too.
    if (input.Selected()) {
        _isSaving = input.PressedText().find(Keys::Control('S')) != std::string::npos;
        if (_isSaving) input.Select(nullptr);
    } else {
        // Held down, an arrow goes on moving; everything else happens once.
        const auto isArrow = [](char key) { return key >= Keys::Right && key <= Keys::Down; };
        for (const char key : input.EnteredText()) {
            if (isArrow(key)) PressKey(key);
        }
        for (const char key : input.PressedText()) {
            if (!isArrow(key)) PressKey(key);
        }
    }
    const double now = Engine().clock->RealTime();
    const bool isAtWork = !_popupController->IsShown() && !_filesPopup->IsShown();
    // With unsaved changes, the question comes when the author saves. If it came by itself, the key that
    // places tiles could answer it.
    if (isAtWork && now - _fileTime > FileInterval && !_document.HasChanges()) TakeOthersChanges();
    if (std::exchange(_isOutdated, false)) Refresh();
    if (_isDraftOutdated && now - _draftTime > DraftInterval) KeepDraft();
    FollowMouse();
}

void LevelEditor::OnLayout() {
    // A small window shows everything, only smaller.
    SceneObject& screen = *Object().Find("screen");
    const Vec2 shown = Engine().camera->Visible().Size() / Canvas::WorldPerUnit;
    const float scale = std::min({1.0f, shown.x / LeastSize.x, shown.y / LeastSize.y});
    if (screen.Rect()->Size() == shown / scale) return;
    screen.SetLocalScale(scale);
    screen.Rect()->SetSize(shown / scale);
}

void LevelEditor::OnDestroy() {
    // A field that is being typed into still tells its text when there is nothing left to show it.
    StopListening();
    _fields.reset();
    _filesPopup.reset();
}

}  // namespace vantrel
