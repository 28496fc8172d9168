#pragma once

#include <string>

#include "framework/core/base_service.h"

namespace vantrel {

/// The addresses of the game's server and of the time server.
class ServerAddress : public BaseService {
public:
    ServerAddress(std::string server, std::string timeHost, int timePort)
        : Server(std::move(server)), TimeHost(std::move(timeHost)), TimePort(timePort) {}

    const std::string Server;  ///< "http://127.0.0.1:4242"
    const std::string TimeHost;
    const int TimePort;
};

}  // namespace vantrel
