#include "apps/game/session.h"

#include <stdexcept>

#include "engine/bundles/bundle_file.h"
#include "engine/runtime/runtime.h"

namespace vantrel {

std::filesystem::path ContentFolder() {
    return std::filesystem::canonical("/proc/self/exe").parent_path().parent_path().parent_path() / "packed";
}

std::filesystem::path SourceFolder() { return ContentFolder().parent_path().parent_path().parent_path(); }

Session::Session(Runtime& runtime, const Options& options, std::function<void(Client&)> onStart)
    : _runtime(runtime), _options(options), _onStart(std::move(onStart)) {
    if (options.server.empty()) {
        const std::string* features = runtime.assets.FindData("server", "features");
        if (!features) throw std::runtime_error("The packed content lacks the server's features.");
        const std::string* letters = runtime.assets.FindData("server", "letters");
        const std::string* manifest = runtime.assets.FindData("manifest", "Embedded");
        _server.emplace(
            *features, options.data / "server", letters ? *letters : "{}",
            GameServer::Content{manifest ? *manifest : "", ContentFolder() / EmbeddedAssetsFolderName,
                                options.content, ContentFolder() / "videos"});
        _server->SetTrouble(options.trouble);
    }
    const std::string* people = runtime.assets.FindData("server", "social");
    _friends.emplace(people ? *people : "", options.data / "server", options.social);
    // Whoever starts the game for one environment can still choose another one in it.
    if (options.environment) runtime.preferences.Delete("environment");
    Start();
}

void Session::Start() {
    _client.reset();  // there is one at a time
    VantrelClient::Server server{.address = _options.server, .social = _friends->Address()};
    if (_server) {
        server.address = _server->Address();
        server.timePort = _server->TimePort();
    }
    _client = std::make_unique<VantrelClient>(_runtime,
                                              Client::Options{.environment = _options.environment,
                                                              .contentStorage = server.address + "/content",
                                                              .probeAddress = _options.server,
                                                              .onRestart = [this] { Start(); }},
                                              std::move(server));
    _client->Start();
    if (_onStart) _onStart(*_client);
}

}  // namespace vantrel
