#pragma once

#include <functional>

#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

enum class ConnectionStatus { Connected = 0, NoInternetConnection = 1, NoSocketConnection = 2 };

/// Knows whether the game reaches its servers, by whatever way it talks to them.
class IConnectionService : public BaseService {
public:
    /// Asks for the connection. It always succeeds, and the answer is in the data. While the socket connects,
    /// the answer can wait for that.
    virtual void CheckConnection(std::function<void(const ResultOf<ConnectionStatus>&)> callback,
                                 bool waitForSocket) = 0;
};

}  // namespace vantrel
