#pragma once

#include <memory>
#include <string>

#include "engine/net/udp.h"
#include "framework/log/logger_service.h"

namespace vantrel {

struct UDPServiceConfig : BaseServiceConfig {
    std::string DefaultIPAddress = "127.0.0.1";
    int DefaultPort = 9000;
};
BOOST_DESCRIBE_STRUCT(UDPServiceConfig, (BaseServiceConfig), (DefaultIPAddress, DefaultPort))

/// Sends each line of the log to a developer's machine, a datagram a line. It begins when it is told to;
/// whoever is chosen among the back-office users becomes the next one to whom it sends.
class UDPLoggerService : public ConfiguredService<UDPServiceConfig> {
public:
    Event<> OnConnectionStatusUpdated, OnSettingsUpdated;

    void StartConnection();
    void CloseConnection();
    /// Chooses the machine that gets the log from the next start on.
    void SetSettings(std::string ipAddress, int port);

    const std::string& IPAddress() const { return _ipAddress; }
    int Port() const { return _port; }
    bool IsActive() const { return _udpClient != nullptr; }

    static std::string FormatLogData(const LoggerService::LogInfo& entry);
    void Dispose() override;

protected:
    void Initialize() override;

private:
    std::string _ipAddress;
    int _port = 0;
    std::unique_ptr<UdpSender> _udpClient;
};

}  // namespace vantrel
