#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"

namespace vantrel {

class Runtime;
class VideoStage;

/// Shows views without the game, filled with their samples, for whoever works on them: one in a window, which
/// changes whenever its file is saved, or all of them side by side.
class ViewStage {
public:
    /// `folder` is that of the view files.
    ViewStage(Runtime& runtime, std::filesystem::path folder);
    ~ViewStage();

    /// Shows a view in front of the garden, or of whatever players see it on. False when there is no such
    /// view.
    bool Show(const std::string& name);
    /// Draws what has been shown, once everything has come to its place.
    Picture TakePicture();
    /// Shows a view until the window is closed, anew whenever its file is saved.
    void ShowWhileEdited(const std::string& name);
    /// Draws one sheet for each subfolder, or for the one that is named. False when there is nothing to draw,
    /// or no way to write it.
    bool DrawSheets(const std::string& subfolder, const std::filesystem::path& output);

private:
    bool ReadChanges();
    bool ShowTile(const std::string& look, SceneObject& canvas);
    void ShowAnew(const std::string& name);

    Runtime& _runtime;
    const std::filesystem::path _folder;
    std::map<std::filesystem::path, std::filesystem::file_time_type> _read;
    std::unique_ptr<VideoStage> _videos;  ///< only for a view that has any
};

}  // namespace vantrel
