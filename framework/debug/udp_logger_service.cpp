/*
 * Copies log entries to a chosen machine over UDP. Initialize subscribes to the three logger
 * events and, where that service exists, to the choice of a back-office user; entries are dropped
 * until StartConnection has made a sender. _udpClient is both the sender and the mark of being
 * active, and the two public events tell listeners to read the state anew.
 */
#include "framework/debug/udp_logger_service.h"

#include <algorithm>

#include "framework/core/debugger.h"
#include "framework/debug/back_office_users_service.h"

namespace vantrel {

void UDPLoggerService::Initialize() {
    _ipAddress = Config().DefaultIPAddress;
    _port = Config().DefaultPort;
    if (auto* users = Services()->Find<BackOfficeUsersService>()) {
        Listen(users->OnUserSelected, [this](const BackOfficeUser& user) {
            // An open sender was made with the old address, so it is closed first. The new user
            // gets nothing until StartConnection is called again.
            CloseConnection();
            SetSettings(user.IPAddress, user.Port);
        });
    }
    auto* logger = GetService<LoggerService>();
    const auto send = [this](const LoggerService::LogInfo& entry) {
        if (_udpClient) _udpClient->Send(FormatLogData(entry));
    };
    Listen(logger->OnLogReceivedEvent, send);
    Listen(logger->OnLogErrorReceivedEvent, [send](const auto& entry, const auto&) { send(entry); });
    Listen(logger->OnLogExceptionReceivedEvent, [send](const auto& entry, const auto&) { send(entry); });
}

void UDPLoggerService::StartConnection() {
    if (IsActive() || !IsInitialized()) {
        return Debugger::LogError(std::string("Can't start UDP connection - service enabled: ") +
                                  (IsInitialized() ? "True" : "False") +
                                  " is connection active: " + (IsActive() ? "True" : "False"));
    }
    auto client = std::make_unique<UdpSender>(_ipAddress, _port);
    if (!client->IsOpen())
        return Debugger::LogError("Can't start UDP connection - there is no such address",
                                  _ipAddress + ":" + std::to_string(_port));
    // The member is set only once the sender is open, so a failed start leaves the service
    // inactive and raises no event.
    _udpClient = std::move(client);
    OnConnectionStatusUpdated.Raise();
}

void UDPLoggerService::CloseConnection() {
    // The member is already empty when the event is raised, so listeners see IsActive as false.
    // Closing twice raises it only once.
    if (std::exchange(_udpClient, nullptr)) OnConnectionStatusUpdated.Raise();
}

void UDPLoggerService::SetSettings(std::string ipAddress, int port) {
    _ipAddress = std::move(ipAddress);
    _port = port;
    OnSettingsUpdated.Raise();
}

std::string UDPLoggerService::FormatLogData(const LoggerService::LogInfo& entry) {
    std::string text = LoggerService::GetLogTypeName(entry.type) + "\n~\n" + entry.message + "\n";
    for (const std::string* part : {&entry.metaData, &entry.stackTrace}) {
        if (!part->empty()) text += *part + "\n";
    }
    // Each character outside of ASCII becomes one question mark, however many bytes it has.
    std::erase_if(text, [](char c) { return (c & 0xc0) == 0x80; });
    // What is left above ASCII is the first byte of each character. "é" has two bytes in UTF-8:
    // the second was erased above and the first turns into "?". In the reverse order it would give
    // two marks.
    std::replace_if(
        text.begin(), text.end(), [](char c) { return (c & 0x80) != 0; }, '?');
    return text;
}

void UDPLoggerService::Dispose() {
    _udpClient = nullptr;
    ConfiguredService::Dispose();
}

}  // namespace vantrel
