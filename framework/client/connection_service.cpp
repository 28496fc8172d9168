#include "framework/client/connection_service.h"

#include "framework/client/client.h"
#include "framework/controllers/loading_screen.h"
#include "framework/overlays/system_alerts_service.h"

namespace vantrel {

void ConnectionService::Initialize() {
    auto* socket = GetService<SocketService>();
    Listen(socket->OnConnectionStatusChange,
           [this](const SocketService::StatusResult& result) { SocketChanged(result.Data); });
    Listen(GetService<InternetConnectionService>()->OnConnectionSpeedChange,
           [this, socket](ConnectionSpeed speed) {
               if (socket->ConnectionStatus() == SocketConnectionStatus::Connected)
                   Wait(speed == ConnectionSpeed::None);
           });
}

void ConnectionService::SocketChanged(SocketConnectionStatus status) {
    if (status == SocketConnectionStatus::NotInitialized) return;
    Wait(status == SocketConnectionStatus::Reconnect);
    if (status != SocketConnectionStatus::Disconnected) return;
    if (auto* alerts = GetService<SystemAlertsService>()) {
        alerts->ShowSocketDisconnectionAlert(
            [](const Result&) { Client::RestartApplication("Socket connection status: Disconnected"); });
    }
}

void ConnectionService::Wait(bool isWaiting) {
    if (!isWaiting) {
        if (const auto screen = std::exchange(_screen, nullptr)) screen->HideLoadingScreen(true);
        return;
    }
    auto* screens = GetService<LoadingScreenService>();
    if (_screen || !screens || !(_screen = screens->CreateLoadingScreen())) return;
    if (_screen->GetBaseView()) _screen->GetBaseView()->Object().SetName("Connection Loading Screen");
    _screen->ShowLoadingScreen();
}

void ConnectionService::CheckConnection(std::function<void(const ResultOf<ConnectionStatus>&)> callback,
                                        bool waitForSocket) {
    GetService<InternetConnectionService>()->CheckConnection([this, callback,
                                                              waitForSocket](const Result& internet) {
        const auto tell = [callback](ConnectionStatus status) {
            callback(ResultOf<ConnectionStatus>(status));
        };
        if (internet.Failed()) return tell(ConnectionStatus::NoInternetConnection);
        auto* socket = Services() ? Services()->Find<SocketService>() : nullptr;
        const bool isUsed =
            socket && (waitForSocket || socket->ConnectionStatus() != SocketConnectionStatus::NotInitialized);
        if (!isUsed) return tell(ConnectionStatus::Connected);
        socket->CheckConnection(
            [tell](const SocketService::StatusResult& result) {
                tell(result.Success() ? ConnectionStatus::Connected : ConnectionStatus::NoSocketConnection);
            },
            waitForSocket);
    });
}

void ConnectionService::Dispose() {
    if (const auto screen = std::exchange(_screen, nullptr)) screen->Dispose();
    IConnectionService::Dispose();
}

}  // namespace vantrel
