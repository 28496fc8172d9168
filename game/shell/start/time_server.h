#pragma once

#include <string>

#include "framework/core/base_service.h"

namespace vantrel {

/// Whom the game asks for the time.
class TimeServer : public BaseService {
public:
    TimeServer(std::string host, int port) : Host(std::move(host)), Port(port) {}
    const std::string Host;
    const int Port;
};

}  // namespace vantrel
