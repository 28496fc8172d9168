#include <algorithm>
#include <cstdio>
#include <exception>
#include <random>

#include "apps/game/driver.h"
#include "apps/game/level_builder_loader.h"
#include "apps/game/options.h"
#include "apps/game/session.h"
#include "apps/game/view_stage.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/device/link_value.h"
#include "engine/render/window.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/storage/folder_lock.h"
#include "framework/flow/time_utils.h"
#include "game/ground/notifications/local_notifications_service.h"
#include "game/ground/notifications/system_reminders.h"
#include "game/shell/start/vantrel_client.h"
#include "standin/schedule.h"
#include "tools/editor/level_file_helper.h"

namespace vantrel {
namespace {

namespace fs = std::filesystem;

/// Whether a person plays, and no script or tool.
bool IsForEyes(const Options& options) {
    return Window::HasDisplay() && !options.isDriven && options.drive.empty() && options.remind.empty() &&
           options.picture.empty() && !options.views;
}

int ShowViews(Runtime& runtime, const Options& options, bool hasWindow) {
    const fs::path pictures = SourceFolder() / "build/pictures/views";
    ViewStage stage(runtime, SourceFolder() / "content");
    if (options.views) {
        if (stage.DrawSheets(*options.views, pictures)) return 0;
        std::fprintf(stderr, "No views were drawn of content/views/%s.\n", options.views->c_str());
        return 1;
    }
    if (!stage.Show(options.view)) {
        std::fprintf(stderr, "content/views has no view %s that can be shown.\n", options.view.c_str());
        return 1;
    }
    if (hasWindow) {
        stage.ShowWhileEdited(options.view);
        return 0;
    }
    const fs::path picture = options.picture.empty() ? pictures / (options.view + ".png") : options.picture;
    if (!WritePng(picture, stage.TakePicture())) return 1;
    std::puts(picture.c_str());
    return 0;
}

/// A second start of the game with the same data brings the one that runs to the front, and hands it the link
/// that was opened.
void Welcome(FolderLock& folder, Runtime& runtime) {
    if (runtime.IsQuitting()) return;  // the second one waits, and can soon play itself
    for (std::string& link : folder.TakeMessages()) {
        if (IsDeepLink(link)) runtime.device.SetLaunchUrl(std::move(link));
        runtime.BringToFront();
    }
}

/// What keeps the level editor from opening; empty when nothing does.
std::string FaultOfEditing(const Options& options, bool isUnseen) {
    if (!options.edit->empty() && !LevelName::Parse(*options.edit))
        return "There is no level " + *options.edit + "; their names are like 7 or 7_easy.";
    if (isUnseen && options.picture.empty()) return "The level editor needs a display.";
    if (!fs::is_directory(SourceFolder() / "content/levels"))
        return "The level editor needs the game's source, with its folder content/levels.";
    return {};
}

int Edit(Runtime& runtime, const Options& options, FolderLock& folder) {
    const LevelBuilderLoader workshop(runtime, options);
    if (options.isDriven) return ObeyDriver(runtime, options.isImpatient);
    if (options.picture.empty()) {
        runtime.Run([&] { Welcome(folder, runtime); });
        return 0;
    }
    for (int frame = 0; frame < 60; ++frame) runtime.Step(1 / 60.0, 1 / 60.0);
    return WritePng(options.picture, runtime.TakePicture()) ? 0 : 1;
}

/// Whether the player's data are meant to last. Tests and trials have theirs in a temporary folder.
bool IsForGood(const fs::path& data) {
    const std::string folder = fs::weakly_canonical(data), temporary = TemporaryFolder();
    return !folder.starts_with(temporary) && !folder.starts_with("/tmp/");
}

/// Without a display, a script plays the first minutes and leaves pictures.
void ChooseFirstMinutes(Options& options) {
    std::puts(
        "There is no display here, so the game plays its first minutes by itself. Look into "
        "build/pictures/.");
    options.drive = SourceFolder() / "apps/game/first_minutes.drive";
    if (Contains(options.all, "--data")) {
        const fs::path data = options.data / "first-minutes";
        fs::remove_all(data);
        options.all.insert(options.all.end(), {"--data", data.string()});
    }
    fs::current_path(SourceFolder());
}

int Start(Options& options);

int Play(Options& options) {
    if (!options.remind.empty()) return ShowReminder(options.data, options.remind);
    const bool isForViews = options.views || !options.view.empty();
    const bool hasWindow = IsForEyes(options);
    const bool isUnseen = !hasWindow && !options.isDriven && options.drive.empty();
    if (const std::string fault = options.edit ? FaultOfEditing(options, isUnseen) : ""; !fault.empty()) {
        std::fprintf(stderr, "%s\n", fault.c_str());
        return 1;
    }
    if (isUnseen && !options.edit && !isForViews) ChooseFirstMinutes(options);
    if (!options.drive.empty() && !options.isDriven) return Drive(options, Start);

    const bool isForPlayers =
        options.environment.value_or(Environment::production) == Environment::production;
    if (options.edit) {
        // Levels are tried by a player of their own, whose progress means nothing.
        FolderLock(options.data);  // removes links, of which that player's folder may be one
        options.data /= "editor";
    }
    std::optional<FolderLock> folder;
    if (!isForViews) folder.emplace(options.data);
    if (folder && folder->IsTaken()) {
        const auto link = std::ranges::find_if(options.all, IsDeepLink);
        folder->LeaveMessage(link == options.all.end() ? "" : *link);
        if (hasWindow && !folder->AwaitAnswer(std::chrono::seconds(3)))
            throw std::runtime_error(
                "Vantrel is already running, but it doesn't answer. Close it, or try again in a moment.");
        if (folder->IsTaken()) {
            std::fprintf(stderr, "Vantrel is already running with the data in %s.\n", options.data.c_str());
            return hasWindow ? 0 : 1;
        }
    }
    // Whoever starts the game again shall not meet the same luck again.
    if (!options.seed) options.seed = hasWindow && !isForViews ? std::random_device()() : 0;
    SetConsole(isForPlayers ? ConsoleLog::Faults : ConsoleLog::Everything);
    Runtime runtime({.data = options.data,
                     .content = ContentFolder(),
                     .arguments = options.all,
                     .seed = *options.seed,
                     .windowSize = options.size,
                     .mayWindowGrow = !Contains(options.all, "--size"),
                     .isVisible = hasWindow,
                     .isStepped = !hasWindow});
    if (options.isDriven && options.date) {
        runtime.clock.SetUtc(*options.date);
        StepNowMs(ToUnixMs(*options.date));
    }
    VantrelClient::AddComponents(runtime);
    if (isForViews) return ShowViews(runtime, options, hasWindow);
    if (options.edit) return Edit(runtime, options, *folder);
    const Session session(runtime, options, [&](Client& client) {
        if (hasWindow && SystemReminders::IsAvailable() && IsForGood(options.data))
            client.Services().Resolve<LocalNotificationsService>()->RemindWhenClosed(
                std::make_unique<SystemReminders>(options.data));
    });
    if (options.isDriven) return ObeyDriver(runtime, options.isImpatient);
    runtime.Run([&] { Welcome(*folder, runtime); });
    return 0;
}

/// Starts the game. Whatever keeps it from playing is told in one sentence.
int Start(Options& options) {
    try {
        return Play(options);
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        // A game that was started from the desktop's menu has no terminal to show the message.
        if (IsForEyes(options)) Window::ShowFault("Vantrel", failure.what());
        return 1;
    }
}

}  // namespace
}  // namespace vantrel

int main(int argc, char** argv) {
    vantrel::LogUnhandledExceptions();
    vantrel::Window::PrepareEnvironment();
    vantrel::Options options;
    std::string error;
    if (!vantrel::ReadOptions({argv + 1, argv + argc}, options, error)) {
        std::fprintf(stderr, "%s\n", error.c_str());
        return 2;
    }
    if (options.isHelpWanted) {
        std::fputs(vantrel::HelpText, stdout);
        return 0;
    }
    return vantrel::Start(options);
}
