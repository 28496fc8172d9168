#include "apps/game/session.h"

#include <stdexcept>

#include "engine/bundles/bundle_file.h"
#include "engine/device/child_process.h"
#include "engine/records/json.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "framework/content/asset_bundles_service.h"
#include "game/level/levels/level_drawing.h"

namespace vantrel {

std::filesystem::path ContentFolder() {
    return OwnProgram().parent_path().parent_path().parent_path() / "packed";
}

std::filesystem::path SourceFolder() { return ContentFolder().parent_path().parent_path().parent_path(); }

/// What lies in "AllEnvironments" is for each of them, here also for those that have a file of their own.
static std::vector<std::string> PackedNames(const std::string& name) {
    constexpr std::string_view all = "AllEnvironments";
    if (!name.starts_with(all)) return {name};
    std::vector<std::string> names;
    for (const EnumInfo::Name& environment : static_cast<const EnumInfo&>(TypeOf<Environment>()).names)
        names.push_back(std::string(environment.name) + name.substr(all.size()));
    return names;
}

/// Each entry of the file takes the place of a whole file in content/, which it names.
static void UseOwnSettings(Assets& assets, const std::filesystem::path& file) {
    Value settings;
    std::string error;
    if (!FromJson(ReadFile(file).value_or(""), settings, &error) || !settings.As<Value::Map>())
        throw std::runtime_error(file.string() + ": " + error);
    for (const auto& [place, content] : *settings.As<Value::Map>()) {
        const std::string kind = place.substr(0, place.find('/')), name = place.substr(kind.size() + 1);
        for (const std::string& packed : PackedNames(name)) {
            if (!assets.FindData(kind, packed))
                throw std::runtime_error(file.string() + ": there is no content/" + place + ".json");
            const std::string text = ToJson(content);
            assets.Replace(kind, packed, kind == "levels" ? ToJson(ReadLevelFile(text)) : text);
        }
    }
}

/// A level that is tried in the editor is no player's: it would count in the statistics of a real server.
static void ReportNothing(Assets& assets) {
    for (const char* reports :
         {"AllEnvironments/AnalyticsServiceConfig", "AllEnvironments/AnalyticAppLaunchEventConfig"}) {
        for (const std::string& name : PackedNames(reports))
            assets.Replace("config", name, R"({"IsEnabled": false})");
    }
}

Session::Session(Runtime& runtime, const Options& options, std::function<void(Client&)> onStart)
    : _runtime(runtime), _options(options), _onStart(std::move(onStart)) {
    if (!options.content.empty() && !std::filesystem::exists(options.content / "AssetBundles"))
        throw std::runtime_error("Nothing was published into " + options.content.string() +
                                 "; publish_content does that.");
    if (!options.served.empty()) UseOwnSettings(runtime.assets, options.served);
    if (options.edit) ReportNothing(runtime.assets);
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
    return *text;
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
