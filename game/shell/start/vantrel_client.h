#pragma once

#include "framework/client/client.h"

namespace vantrel {

class Parts;

/// All parts of the game, from the ground floor up.
Parts AllParts();

/// The game: its services, its features, and the states that it runs through.
class VantrelClient : public Client {
public:
    struct Server {
        std::string address;  ///< "http://127.0.0.1:4242"
        int timePort = 0;     ///< where it tells the time too; none when a public server does
        std::string social;   ///< the friends network's
    };

    VantrelClient(Runtime& runtime, Options options, Server server)
        : Client(runtime, std::move(options)), _server(std::move(server)) {}

    /// Makes the components known that the game's view files name.
    static void AddComponents(Runtime& runtime);

protected:
    void InitializeGame() override;
    void InitializeAnalyticsProvider() override;

private:
    void InitializeAppFSM();
    void InitializeClientActions();

    const Server _server;
};

}  // namespace vantrel
