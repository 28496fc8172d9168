#pragma once

#include <memory>

#include "framework/net/connection_service_interface.h"
#include "framework/net/internet_connection_service.h"
#include "framework/socket/socket_service.h"

namespace vantrel {

class LoadingScreenController;

/// Joins the network and the socket. While a socket that was there connects again, players see that the game
/// is waiting; once it is lost for good, they are told, and the game starts anew.
///
/// A game that never opens a socket misses none.
class ConnectionService : public IConnectionService {
public:
    void CheckConnection(std::function<void(const ResultOf<ConnectionStatus>&)> callback,
                         bool waitForSocket) override;
    void Dispose() override;

protected:
    void Initialize() override;

private:
    void SocketChanged(SocketConnectionStatus status);
    void Wait(bool isWaiting);

    std::shared_ptr<LoadingScreenController> _screen;
};

}  // namespace vantrel
