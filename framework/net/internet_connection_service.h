#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

class HttpClient;

struct InternetConnectionConfig : BaseCommonServiceConfig {
    std::string DNS;                        ///< the address that is asked
    bool DebugBlockConnectionCheck = true;  ///< nothing is asked, and the connection counts as stable
    int TimeoutInterval = 5000;
    int PingMaxIterations = 0;         ///< how many answers count for the average
    int DisconnectionTreshold = 0;     ///< failures in a row that are still forgiven
    int ConnectionSpeedThreshold = 0;  ///< average below which the connection is stable
    int ConnectionCheckInterval = 0;   ///< while all is well; all in milliseconds
};
BOOST_DESCRIBE_STRUCT(InternetConnectionConfig, (BaseCommonServiceConfig),
                      (DNS, DebugBlockConnectionCheck, TimeoutInterval, PingMaxIterations,
                       DisconnectionTreshold, ConnectionSpeedThreshold, ConnectionCheckInterval))

enum class ConnectionSpeed { NotInitialized = 0, None = 1, Slow = 2, Stable = 3 };
BOOST_DESCRIBE_ENUM(ConnectionSpeed, NotInitialized, None, Slow, Stable)

/// Knows whether there is a network, by polling an address. The answers to other requests tell it, too, so
/// that it hardly asks while the game talks to its server.
class InternetConnectionService : public ConfiguredService<InternetConnectionConfig> {
public:
    /// `address` replaces the configured one for this run. Without either nothing is asked.
    explicit InternetConnectionService(HttpClient& client, std::string address = {})
        : _client(client), _address(std::move(address)) {}

    ConnectionSpeed Speed() const { return _connectionSpeed; }
    bool IsConnected() const {
        return _connectionSpeed == ConnectionSpeed::Slow || _connectionSpeed == ConnectionSpeed::Stable;
    }
    Event<ConnectionSpeed> OnConnectionSpeedChange;

    void InitializeConnectionCheck();
    /// Tells whether there is a network. Before the first verdict the answer waits for it.
    void CheckConnection(Done callback);

    void Dispose() override;

private:
    void CheckInternetConnection();
    void CheckLater(int64_t milliseconds);
    void Answered(bool isReachable, int64_t milliseconds);
    void Reached();
    void UpdateConnectionStatus(ConnectionSpeed speed);

    HttpClient& _client;
    std::string _address;
    uint64_t _probe = 0;  ///< that is under way
    ConnectionSpeed _connectionSpeed = ConnectionSpeed::NotInitialized;
    std::vector<int64_t> _pingTimes;
    size_t _pingIndex = 0;
    int _disconnectionCount = 0;
    std::vector<Done> _onNextConnectionResult;
    std::shared_ptr<Timer> _checkInterval;
    std::shared_ptr<bool> _isAlive = std::make_shared<bool>(true);
};

}  // namespace vantrel
