#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/base/event.h"
#include "engine/base/listener.h"
#include "engine/base/ref.h"
#include "engine/scene/scene_object.h"
#include "tools/editor/field_list.h"
#include "tools/editor/level_file_helper.h"

namespace vantrel {

/// Tells the author something, or asks. It keeps the rest of the screen from being touched meanwhile.
class PopupController : public Listener {
public:
    explicit PopupController(SceneObject& view);

    void ShowNotification(const std::string& message);
    void ShowYesNoModal(const std::string& message, std::function<void()> onYes,
                        std::function<void()> onNo = {});
    bool IsShown() const { return _view->IsActiveSelf(); }
    /// Answers as a click on OK, or on yes or no.
    void Answer(bool isYes);

private:
    void PreparePopup(bool isYesNo, const std::string& message);

    Ref<SceneObject> _view;
    std::function<void()> _onYesButtonEvent, _onNoButtonEvent;
};

/// Work on many level files at once: copies and moves them, takes away their first boards, and writes the
/// table of all levels.
class LevelFilesPopup : public Listener {
public:
    /// `levels` is the folder into which the table goes too.
    LevelFilesPopup(SceneObject& view, const LevelFileHelper& folder, PopupController& info,
                    std::filesystem::path tables);

    void Show(const LevelName& level);
    void Hide();
    bool IsShown() const { return _view->IsActiveSelf(); }

private:
    void ShowFields();
    /// Whether the author has said which levels. Tells them otherwise.
    bool HasRange();
    std::string NameRange(int first, const std::string& variant) const;
    void OnOverrideClick();
    void OnRemoveSubLevelClick();
    void ExportTable();
    void Tell(const ResultOf<int>& result, const std::string& success);

    Ref<SceneObject> _view;
    const LevelFileHelper& _folder;
    PopupController& _infoPopup;
    const std::filesystem::path _tables;
    FieldList _fields;
    LevelFileHelper::Transfer _transfer;
};

}  // namespace vantrel
