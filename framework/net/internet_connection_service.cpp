#include "framework/net/internet_connection_service.h"

#include <algorithm>
#include <numeric>

#include "engine/net/http_client.h"
#include "framework/flow/time_utils.h"
#include "framework/net/http_service.h"

namespace vantrel {

void InternetConnectionService::InitializeConnectionCheck() {
    if (!IsInitialized()) return;
    if (_address.empty()) _address = Config().DNS;
    if (Config().DebugBlockConnectionCheck || _address.empty())
        return UpdateConnectionStatus(ConnectionSpeed::Stable);
    _pingTimes.assign(static_cast<size_t>(std::max(Config().PingMaxIterations, 1)), 0);
    if (auto* http = Services()->Find<HTTPService>()) {
        Listen(http->OnTried, [this](bool isAnswered) {
            if (isAnswered) return Reached();
            if (IsConnected() && _disconnectionCount == 0 && _probe == 0) CheckInternetConnection();
        });
    }
    CheckInternetConnection();
}

void InternetConnectionService::CheckLater(int64_t milliseconds) {
    TimerService::StopTimer(_checkInterval);
    _checkInterval = GetService<TimerService>()->StartTimerMs(
        milliseconds, [this] { CheckInternetConnection(); },
        {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
}

void InternetConnectionService::CheckInternetConnection() {
    // Whoever waits for the network hears of it soon after it is back.
    constexpr int longestBreak = 10'000;
    CheckLater(std::clamp(Config().ConnectionCheckInterval, 1000, longestBreak));
    _client.Abort(_probe);
    const auto ended = [this, isAlive = _isAlive, watch = Stopwatch()](const HttpReply& reply) {
        // A check that was aborted because the next one began says nothing.
        if (!*isAlive || reply.end == HttpEnd::Aborted) return;
        _probe = 0;
        // Whatever the server says, it has been reached.
        Answered(reply.end == HttpEnd::Finished, watch.ElapsedMilliseconds());
    };
    _probe = _client.Send({.method = "HEAD", .url = _address, .timeoutMs = Config().TimeoutInterval}, ended);
}

void InternetConnectionService::Answered(bool isReachable, int64_t milliseconds) {
    if (!isReachable) {
        if (++_disconnectionCount > Config().DisconnectionTreshold)
            UpdateConnectionStatus(ConnectionSpeed::None);
        else if (!_onNextConnectionResult.empty())
            CheckInternetConnection();  // they shall not look at nothing until the next round
        return;
    }
    _pingTimes[_pingIndex] = milliseconds;
    _pingIndex = (_pingIndex + 1) % _pingTimes.size();
    Reached();
}

void InternetConnectionService::Reached() {
    _disconnectionCount = 0;
    CheckLater(std::max(Config().ConnectionCheckInterval, 1000));
    const int64_t average = std::accumulate(_pingTimes.begin(), _pingTimes.end(), int64_t{0}) /
                            static_cast<int64_t>(_pingTimes.size());
    UpdateConnectionStatus(average < Config().ConnectionSpeedThreshold ? ConnectionSpeed::Stable
                                                                       : ConnectionSpeed::Slow);
}

void InternetConnectionService::UpdateConnectionStatus(ConnectionSpeed speed) {
    if (speed == _connectionSpeed) return;
    const bool wasLost = std::exchange(_connectionSpeed, speed) == ConnectionSpeed::None;
    if (wasLost) GetService<TimerService>()->NetworkIsBack();
    OnConnectionSpeedChange.Raise(speed);
    const auto waiting = std::exchange(_onNextConnectionResult, {});
    for (const Done& callback : waiting) CheckConnection(callback);
}

void InternetConnectionService::CheckConnection(Done callback) {
    if (_connectionSpeed == ConnectionSpeed::NotInitialized && IsInitialized()) {
        _onNextConnectionResult.push_back(std::move(callback));
        if (_disconnectionCount > 0 && _probe == 0) CheckInternetConnection();
    } else {
        Report(callback, IsConnected() ? Result() : Result::Failure("No connection"));
    }
}

void InternetConnectionService::Dispose() {
    *_isAlive = false;
    TimerService::StopTimer(_checkInterval);
    _onNextConnectionResult.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
