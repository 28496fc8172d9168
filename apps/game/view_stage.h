#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "engine/render/picture.h"
#include "engine/scene/scene_object.h"
#include "framework/core/config_resolver.h"
#include "framework/core/running_services.h"

namespace vantrel {

class Runtime;
class VideoStage;

/// Shows views without the game, filled with their samples and in the system's language, for whoever works on
/// them: one in a window, which changes whenever its file or a text is saved, or all of them side by side.
class ViewStage {
public:
    /// `content` is the folder in which everything is authored.
    ViewStage(Runtime& runtime, const std::filesystem::path& content);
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
    const std::filesystem::path _folder;  ///< of the view files
    std::filesystem::path _texts;         ///< the file of the language that it speaks
    std::filesystem::file_time_type _textsTime{};
    std::map<std::filesystem::path, std::filesystem::file_time_type> _read;
    ConfigResolver _configs;
    ServiceResolver _services;
    const RunningServices _running;
    std::unique_ptr<VideoStage> _videos;  ///< only for a view that has any
};

}  // namespace vantrel
