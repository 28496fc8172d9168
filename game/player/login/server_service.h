#pragma once

#include <string>

#include "framework/core/base_service.h"

namespace vantrel {

/// Knows where the server is that this run talks to.
class ServerService : public BaseService {
public:
    ServerService(std::string server, int timePort) : Server(std::move(server)), TimePort(timePort) {}

    /// The address of a web page for people, which can also be a path on the game's server. Their browser
    /// must not learn what else the server's address says.
    std::string PageAt(const std::string& page) const {
        return page.starts_with('/') ? Server.substr(0, Server.find('/', Server.find("//") + 2)) + page
                                     : page;
    }

    const std::string Server;  ///< "http://127.0.0.1:4242"
    const int TimePort;        ///< on this machine; 0 when the server brings no time of its own
};

}  // namespace vantrel
