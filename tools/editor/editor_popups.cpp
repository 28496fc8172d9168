#include "tools/editor/editor_popups.h"

#include "engine/input/input.h"
#include "engine/scene/scene.h"
#include "engine/storage/files.h"
#include "engine/text/label.h"
#include "engine/ui/button.h"
#include "tools/editor/level_table.h"

namespace vantrel {

/// Shows a window or hides it. Touches are ignored for a moment, so that the second of two quick clicks does
/// not answer a question that nobody has read.
static void ShowWindow(SceneObject& window, bool isShown) {
    window.SetActive(isShown);
    const Scene& scene = window.GetScene();
    scene.Engine().input->Debounce(scene);
}

PopupController::PopupController(SceneObject& view) : _view(view) {
    const auto answer = [&](const char* button, bool isYes) {
        Listen(view.FindBelow(button)->Get<Button>(), [this, isYes] { Answer(isYes); });
    };
    answer("ok", false);
    answer("yes", true);
    answer("no", false);
    view.SetActive(false);
}

void PopupController::PreparePopup(bool isYesNo, const std::string& message) {
    _view->FindBelow("ok")->SetActive(!isYesNo);
    _view->FindBelow("yes")->SetActive(isYesNo);
    _view->FindBelow("no")->SetActive(isYesNo);
    _view->FindBelow("message")->Get<Label>()->SetText(message);
    ShowWindow(*_view, true);
}

void PopupController::ShowNotification(const std::string& message) {
    _onYesButtonEvent = _onNoButtonEvent = {};
    PreparePopup(false, message);
}

void PopupController::ShowYesNoModal(const std::string& message, std::function<void()> onYes,
                                     std::function<void()> onNo) {
    _onYesButtonEvent = std::move(onYes);
    _onNoButtonEvent = std::move(onNo);
    PreparePopup(true, message);
}

void PopupController::Answer(bool isYes) {
    ShowWindow(*_view, false);
    // Taken out first, since it may ask the next question.
    const auto onYes = std::exchange(_onYesButtonEvent, {}), onNo = std::exchange(_onNoButtonEvent, {});
    if (const auto& answer = isYes ? onYes : onNo) answer();
}

LevelFilesPopup::LevelFilesPopup(SceneObject& view, const LevelFileHelper& folder, PopupController& info,
                                 std::filesystem::path tables)
    : _view(view),
      _folder(folder),
      _infoPopup(info),
      _tables(std::move(tables)),
      _fields(*view.FindBelow("fields")) {
    const auto onClick = [&](const char* button, void (LevelFilesPopup::*action)()) {
        Listen(view.FindBelow(button)->Get<Button>(), [this, action] { (this->*action)(); });
    };
    onClick("override", &LevelFilesPopup::OnOverrideClick);
    onClick("removeFirst", &LevelFilesPopup::OnRemoveSubLevelClick);
    onClick("export", &LevelFilesPopup::ExportTable);
    onClick("close", &LevelFilesPopup::Hide);
    Hide();
}

void LevelFilesPopup::Show(const LevelName& level) {
    _transfer = {.From = 0, .To = 0};
    // Those of a daily challenge, say, have numbers of their own.
    if (level.GameType == GameType::Default)
        _transfer = {.From = level.Number,
                     .To = level.Number,
                     .VariantFrom = level.Variant,
                     .VariantTo = level.Variant};
    ShowWindow(*_view, true);
    ShowFields();
}

void LevelFilesPopup::Hide() { ShowWindow(*_view, false); }

void LevelFilesPopup::ShowFields() {
    std::vector<EditorField> fields;
    const auto number = [&](const char* name, int& place, bool mayBeEmpty = false) {
        fields.push_back({.Name = name,
                          .Kind = FieldKind::Text,
                          .Text = place ? std::to_string(place) : "",
                          .IsTypedAnew = true});
        fields.back().SetText = [&place, mayBeEmpty](const std::string& typed) {
            const auto parsed = LevelName::Parse(typed);
            const bool isNumber = parsed && *parsed == LevelName{.Number = parsed->Number};
            const bool isTaken = isNumber || (mayBeEmpty && typed.empty());
            if (isTaken) place = isNumber ? parsed->Number : 0;
            return isTaken;
        };
    };
    const auto variant = [&](const char* name, std::string& place) {
        fields.push_back({.Name = name, .Kind = FieldKind::Text, .Text = place});
        fields.back().SetText = [&place](const std::string& typed) {
            // Only what a level's name may end with.
            const auto parsed = LevelName::Parse(typed.empty() ? "1" : "1_" + typed);
            if (parsed) place = parsed->Variant;
            return parsed.has_value();
        };
    };
    number("From level", _transfer.From);
    number("To level", _transfer.To);
    number("Copy to level", _transfer.MoveTo, true);
    variant("Variant", _transfer.VariantFrom);
    variant("Copy as variant", _transfer.VariantTo);
    fields.push_back(
        {.Name = "Delete the originals", .Kind = FieldKind::Switch, .Value = _transfer.DeleteOriginal});
    fields.back().Set = [this](int isOn) { _transfer.DeleteOriginal = isOn != 0; };
    _fields.Show(std::move(fields));
}

void LevelFilesPopup::Tell(const ResultOf<int>& result, const std::string& success) {
    const char* unit = result.Data == 1 ? " file" : " files";
    std::string message = result.Success() ? success + "\n" + std::to_string(result.Data) + unit : "";
    for (const std::string& line : result.Messages()) message += (message.empty() ? "" : "\n") + line;
    _infoPopup.ShowNotification(message);
}

bool LevelFilesPopup::HasRange() {
    const bool hasRange = _transfer.From && _transfer.To;
    if (!hasRange) _infoPopup.ShowNotification("Can't parse range values");
    return hasRange;
}

/// The range from that number on: "lvl_7 to lvl_9".
std::string LevelFilesPopup::NameRange(int first, const std::string& variant) const {
    const auto name = [&](int number) { return LevelName{.Number = number, .Variant = variant}.ToString(); };
    const int last = first + _transfer.To - _transfer.From;
    return first == last ? name(first) : name(first) + " to " + name(last);
}

void LevelFilesPopup::OnOverrideClick() {
    if (!HasRange()) return;
    const int first = _transfer.MoveTo ? _transfer.MoveTo : _transfer.From;
    if (first == _transfer.From && _transfer.VariantTo == _transfer.VariantFrom)
        return _infoPopup.ShowNotification("Where shall they go?\nName another level, or another variant.");
    const std::string levels = NameRange(first, _transfer.VariantTo);
    _infoPopup.ShowYesNoModal("What lies in " + levels + " will be replaced.\nAre you sure?",
                              [this, transfer = _transfer] {
                                  Tell(_folder.OverrideLevels(transfer), "Levels overridden successfully");
                              });
}

void LevelFilesPopup::OnRemoveSubLevelClick() {
    if (!HasRange()) return;
    const std::string levels = NameRange(_transfer.From, _transfer.VariantFrom);
    _infoPopup.ShowYesNoModal(
        "The first board of " + levels + " will be deleted.\nAre you sure?", [this, transfer = _transfer] {
            Tell(_folder.RemoveFirstBoards(transfer.From, transfer.To, transfer.VariantFrom),
                 "First sub-level removed successfully");
        });
}

void LevelFilesPopup::ExportTable() {
    std::vector<LevelDesignData> rows;
    for (const LevelName& name : _folder.Names()) {
        const auto level = _folder.TryLoadLevel(name);
        if (level.Success()) rows.push_back(Summarize(name.ToString(), level.Data));
    }
    const std::filesystem::path file = _tables / "levels.csv";
    _infoPopup.ShowNotification(WriteFile(file, CsvSerializer::Serialize(',', rows))
                                    ? "The table of " + std::to_string(rows.size()) + " levels lies in\n" +
                                          file.string()
                                    : file.string() + "\ncan't be written.");
}

}  // namespace vantrel
