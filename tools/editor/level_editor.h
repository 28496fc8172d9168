#pragma once

#include <filesystem>
#include <optional>

#include "engine/base/listener.h"
#include "engine/storage/kept_file.h"
#include "framework/core/result.h"
#include "tools/editor/editor_popups.h"
#include "tools/editor/field_list.h"
#include "tools/editor/grid_view.h"
#include "tools/editor/level_file_helper.h"
#include "tools/editor/preset_list.h"

namespace vantrel {

/// What was not saved when the editor ended, however that came.
struct EditorDraft {
    std::string Name;
    LevelData Level;
    std::optional<std::string> File;  ///< its text when the author began
};
BOOST_DESCRIBE_STRUCT(EditorDraft, (), (Name, Level, File))

/// The level editor's screen: the board in the middle, tiles and presets to take from on the left, and what
/// can be said of them on the right. It puts mouse, keys and buttons together with the document, and shows
/// the document again in the frame after each change.
class LevelEditor : public Component, public Listener {
public:
    struct Options {
        std::filesystem::path Levels;  ///< the folder of the level files
        std::filesystem::path Data;    ///< where presets and tables go
    };
    void Initialize(const Options& options);
    /// Opens this level, or the one that was not saved the last time.
    void Start(const std::string& level);
    /// Keeps what has been changed and not saved, for the next start.
    void KeepDraft();

    /// Raised when the level shall be played, as it is now, or with tiles of the yin-yang event.
    Event<const LevelData&, const LevelName&, bool> OnPlay;

    void OnUpdate() override;
    void OnLayout() override;
    void OnDestroy() override;

private:
    SceneObject& Part(std::string_view path) const;
    void OnClick(std::string_view button, std::function<void()> action);
    void CreatePalette();
    void Refresh();
    void ShowBoards();
    void ShowCheck();
    void ShowHint();
    /// Explains the field on which the mouse rests.
    void FollowMouse();
    void PressKey(char key);

    /// A level whose file is gone counts as changed: the editor has the last copy, and shall not lose it.
    void NoticeLoss();
    /// Opens the level that was typed. Asks first when something would be lost.
    void TryOpen(const std::string& typed);
    /// Opens the next file, or the one before.
    void Step(int direction);
    /// Opens a level, or begins it where there is no file. What was changed before is lost. Fails when there
    /// is one that can't be read, and nothing changes then.
    Result Open(const LevelName& name);
    /// Opens a level as it was left without saving it.
    void GoOnWith(const LevelName& name, const EditorDraft& draft);
    /// Shows the open level's file if another program has changed it, and asks first if the author has
    /// unsaved changes. False if the file is the same.
    bool TakeOthersChanges();
    void Save(const std::function<void()>& onSaved = {});
    void WriteFile(const std::function<void()>& onSaved);
    /// Opens the window that works on files. It would miss what isn't saved.
    void ShowFiles();
    void Play();

    LevelDocument _document;
    std::optional<LevelFileHelper> _folder;
    std::optional<TilePictures> _pictures;
    std::optional<FieldList> _fields;
    std::optional<PresetList> _presets;
    std::optional<PopupController> _popupController;
    std::optional<LevelFilesPopup> _filesPopup;
    LevelName _name;
    std::optional<std::string> _fileText;  ///< that the level was made from
    double _fileTime = 0;                  ///< when it was looked at
    std::optional<KeptFile> _draft;
    double _draftTime = 0;
    bool _isDraftOutdated = false;
    std::string _fieldHelp;
    Ref<GridView> _gridView;
    bool _isOutdated = true;
    bool _isSaving = false;  ///< saves in the next frame, after the text field has handed over its value
    Subscriptions _boardSubscriptions;

    BOOST_DESCRIBE_CLASS(LevelEditor, (Component), (), (), ())
};

}  // namespace vantrel
