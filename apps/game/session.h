#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "apps/game/options.h"
#include "game/shell/start/vantrel_client.h"
#include "standin/game_server.h"
#include "standin/social_server.h"

namespace vantrel {

/// Where the packed content lies: beside the program's folder, both in a build and in an installation.
std::filesystem::path ContentFolder();
/// The folder of the sources from which the program was built, for whoever works on the game.
std::filesystem::path SourceFolder();

/// The game with its server. A restart puts a new client in the place of the old one.
class Session {
public:
    /// `onStart` gets each new client before it has signed in.
    Session(Runtime& runtime, const Options& options, std::function<void(Client&)> onStart = {});

private:
    void Start();
    /// What our own server hands out, as written in content/server.
    std::string Served(const char* name) const;
    std::string ContentStorage(const std::string& server) const;

    Runtime& _runtime;
    const Options& _options;
    const std::function<void(Client&)> _onStart;
    std::optional<GameServer> _server;
    std::optional<SocialServer> _friends;
    std::unique_ptr<VantrelClient> _client;
    Subscription _newerContent;
};

}  // namespace vantrel
