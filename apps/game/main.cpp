#include <cstdio>
#include <stdexcept>

#include "apps/game/driver.h"
#include "apps/game/options.h"
#include "engine/base/log.h"
#include "engine/render/window.h"
#include "engine/runtime/runtime.h"
#include "engine/ui/canvas.h"
#include "game/shell/vantrel_client.h"
#include "standin/game_server.h"

namespace vantrel {
namespace {

namespace fs = std::filesystem;

/// The packed content lies beside the program's folder, both in a build and in an installation.
fs::path ContentFolder() {
    return fs::canonical("/proc/self/exe").parent_path().parent_path().parent_path() / "packed";
}

/// One view on a garden background, for whoever works on it.
int ShowView(Runtime& runtime, const Options& options) {
    runtime.views.Create(runtime.scene, "Garden", nullptr);
    SceneObject& canvas = runtime.scene.Create("Canvas");
    canvas.Add<Canvas>();
    if (options.view != "Garden" && !runtime.views.Create(runtime.scene, options.view, &canvas)) {
        std::fprintf(stderr, "There is no view %s in content/views.\n", options.view.c_str());
        return 1;
    }
    if (options.picture.empty()) {
        runtime.Run();
        return 0;
    }
    for (int frame = 0; frame < 120; ++frame) runtime.Step(1 / 60.0, 1 / 60.0);
    return WritePng(options.picture, runtime.TakePicture()) ? 0 : 1;
}

/// The game with its server. A restart puts a new client in the place of the old one.
class Session {
public:
    Session(Runtime& runtime, const Options& options) : _runtime(runtime), _options(options) {
        if (options.server.empty()) {
            const std::string* features = runtime.assets.FindData("server", "features");
            if (!features) throw std::runtime_error("The packed content lacks the server's features.");
            const std::string* letters = runtime.assets.FindData("server", "letters");
            _server.emplace(*features, options.data / "server", letters ? *letters : "{}");
            _server->SetTrouble(options.trouble);
        }
        Start();
    }

private:
    void Start() {
        _client.reset();  // there is one at a time
        VantrelClient::Server server{.address = _options.server, .timeHost = "127.0.0.1"};
        if (_server) {
            server.address = _server->Address();
            server.timePort = _server->TimePort();
        }
        _client = std::make_unique<VantrelClient>(
            _runtime, Client::Options{.environment = _options.environment, .onRestart = [this] { Start(); }},
            std::move(server));
        _client->Start();
    }

    Runtime& _runtime;
    const Options& _options;
    std::optional<GameServer> _server;
    std::unique_ptr<VantrelClient> _client;
};

int Play(Options& options, const std::string& program) {
    const bool hasWindow = Window::HasDisplay() && !options.isDriven && options.picture.empty();
    if (!hasWindow && !options.isDriven && options.drive.empty() && options.view.empty()) {
        std::puts(
            "There is no display here, so the game plays its first minutes by itself. Look into "
            "build/pictures/.");
        options.drive =
            ContentFolder().parent_path().parent_path().parent_path() / "apps/game/first_minutes.drive";
        options.data = fs::temp_directory_path() / "vantrel-first-minutes";
        fs::remove_all(options.data);
        options.all.insert(options.all.end(), {"--data", options.data.string()});
        fs::current_path(options.drive.parent_path().parent_path().parent_path());
    }
    if (!options.drive.empty() && !options.isDriven) return Drive(options, program);

    const bool isForPlayers =
        options.environment.value_or(Environment::production) == Environment::production;
    SetConsole(isForPlayers ? ConsoleLog::Faults : ConsoleLog::Everything);
    Runtime runtime({.data = options.data,
                     .content = ContentFolder(),
                     .arguments = options.all,
                     .seed = options.seed,
                     .windowSize = options.size,
                     .isVisible = hasWindow,
                     .isStepped = !hasWindow});
    VantrelClient::AddComponents(runtime);
    if (!options.view.empty()) return ShowView(runtime, options);
    const Session session(runtime, options);
    if (options.isDriven) return ObeyDriver(runtime);
    runtime.Run();
    return 0;
}

}  // namespace
}  // namespace vantrel

int main(int argc, char** argv) {
    vantrel::Options options;
    std::string error;
    if (!vantrel::ReadOptions(argc, argv, options, error)) {
        std::fprintf(stderr, "%s\n", error.c_str());
        return 2;
    }
    if (options.isHelpWanted) {
        std::fputs(vantrel::HelpText, stdout);
        return 0;
    }
    try {
        return vantrel::Play(options, std::filesystem::canonical("/proc/self/exe"));
    } catch (const std::exception& failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
}
