#include "apps/game/session.h"

#include <stdexcept>

#include "engine/bundles/bundle_file.h"
#include "engine/device/program.h"
#include "engine/records/json.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "framework/content/asset_bundles_service.h"

namespace vantrel {

std::filesystem::path ContentFolder() {
    return OwnProgram().parent_path().parent_path().parent_path() / "packed";
}

std::filesystem::path SourceFolder() { return ContentFolder().parent_path().parent_path().parent_path(); }

/// Maps are merged; anything else takes the place of what was there.
static void Change(Value& value, const Value& changes) {
    const auto* entries = changes.As<Value::Map>();
    if (!entries || !value.As<Value::Map>()) {
        value = changes;
        return;
    }
    for (const auto& [key, entry] : *entries) Change(value[key], entry);
}

Session::Session(Runtime& runtime, const Options& options, std::function<void(Client&)> onStart)
    : _runtime(runtime), _options(options), _onStart(std::move(onStart)) {
    if (!options.content.empty() && !std::filesystem::exists(options.content / "AssetBundles"))
        throw std::runtime_error("Nothing was published into " + options.content.string() +
                                 "; publish_content does that.");
    if (options.server.empty()) {
        const std::string* manifest = runtime.assets.FindData("manifest", "Embedded");
        _server.emplace(
            Served("features"), options.data / "server", Served("letters"),
            GameServer::Content{manifest ? *manifest : "", ContentFolder() / EmbeddedAssetsFolderName,
                                options.content, ContentFolder() / "videos"});
        _server->SetTrouble(options.trouble);
        if (options.isDriven) _server->SetSeed(options.seed.value_or(0));
    }
    const std::string* people = runtime.assets.FindData("server", "social");
    _friends.emplace(people ? *people : "", options.data / "server", options.social);
    // Forgets the environment that was chosen in an earlier run, which would count for more than the command
    // line's.
    if (options.environment) runtime.preferences.Delete("environment");
    Start();
}

std::string Session::Served(const char* name) const {
    const std::string* text = _runtime.assets.FindData("server", name);
    if (!text) throw std::runtime_error("The packed content lacks the server's " + std::string(name) + ".");
    if (_options.served.empty()) return *text;
    Value served, changes;
    std::string error;
    if (!FromJson(ReadFile(_options.served).value_or(""), changes, &error))
        throw std::runtime_error(_options.served.string() + ": " + error);
    FromJson(*text, served);
    if (const Value* own = changes.Find(name)) Change(served, *own);
    return ToJson(served);
}

/// Newer content comes from where the game's settings say, unless somebody asks for other content or another
/// server. Without an address there, our own server has it; and so it does beside the sources, since who
/// works on these wants to see them.
std::string Session::ContentStorage(const std::string& server) const {
    ConfigResolver configs(_runtime.assets, _runtime.preferences);
    const auto* settings = configs.GetConfig<AssetBundlesConfig>();
    std::string storage = settings ? settings->CloudStorageBaseUrl : "";
    if (storage.ends_with('/')) storage.pop_back();
    const bool isAskedFor = !_options.content.empty() || !_options.server.empty();
    const bool isAtWork = std::filesystem::exists(SourceFolder() / "content/bundles.json");
    return isAskedFor || isAtWork || storage.empty() ? server + "/content" : storage;
}

void Session::Start() {
    _client.reset();  // there is one at a time
    VantrelClient::Server server{.address = _options.server, .social = _friends->Address()};
    if (_server) {
        server.address = _server->Address();
        server.timePort = _server->TimePort();
    }
    _client =
        std::make_unique<VantrelClient>(_runtime,
                                        Client::Options{.environment = _options.environment,
                                                        .contentStorage = ContentStorage(server.address),
                                                        .takesOlderContent = !_options.content.empty(),
                                                        .probeAddress = _options.server,
                                                        .onRestart = [this] { Start(); }},
                                        std::move(server));
    // What our server hands out is content, too, and newer content may be here already, or come while the
    // game starts.
    const auto serve = [this] {
        if (_server) _server->Serve(Served("features"), Served("letters"));
    };
    serve();
    _client->Start();
    _newerContent = _client->Services().Resolve<AssetBundlesService>()->OnServiceInitialized.Add(serve);
    if (_onStart) _onStart(*_client);
}

}  // namespace vantrel
