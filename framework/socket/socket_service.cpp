#include "framework/socket/socket_service.h"

#include <algorithm>
#include <utility>

#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/net/internet_connection_service.h"
#include "framework/net/network_utils.h"
#include "framework/platform/device_service.h"

namespace vantrel {

namespace {

using Status = SocketConnectionStatus;

/// The server's error codes that mean a fault, not just a refusal.
enum ResponseErrorCodes { Internal = 666, BadRequest = 777, UnsupportedRoute = 888, Processing = 999 };

}  // namespace

void SocketService::ReportFault(const std::string& fault) { Debugger::LogError(fault); }

void SocketConfig::Check() {
    const auto keep = [](int& value, int least, const std::string& name, const std::string& what,
                         const std::string& unit = {}) {
        if (value >= least) return;
        const std::string bound = std::to_string(least) + unit;
        Debugger::LogError("SocketConfig " + name + " should be more or equal to " + bound + ". " + what +
                           " will set to " + bound);
        value = least;
    };
    keep(ConnectionRetryCount, 0, "Connection Retry Count", "Retry Count");
    keep(ConnectionBackoff, 1, "Connection Backoff", "Backoff");
    keep(ConnectionRetryDelay, 20, "Connection Retry Delay", "Retry Delay", " ms");
    keep(ConnectionTimeout, 20, "Connection Timeout", "Timeout", " ms");
    keep(EmitRetryCount, 0, "Emir Retry Count", "Retry Count");
    keep(EmitBackoff, 1, "Emit Backoff", "Backoff");
    keep(EmitRetryDelay, 20, "Emit Retry Delay", "Retry Delay", " ms");
    keep(EmitTimeout, 20, "Emit Timeout", "Timeout", " ms");
}

void SocketService::Initialize() {
    _config = Config();
    _config.Check();
    Listen(GetService<MonoService>()->OnUpdate, [this](float) { Update(); });
    Listen(GetService<InternetConnectionService>()->OnConnectionSpeedChange, [this](ConnectionSpeed speed) {
        if (speed == ConnectionSpeed::None)
            Disconnect("No internet detected!", SocketDisconnectType::NoInternet);
    });
}

void SocketService::Dispose() {
    for (const auto& [id, request] : _requests) TimerService::StopTimer(request.timer);
    _requests.clear();
    TimerService::StopTimer(_connectionTimer);
    TimerService::StopTimer(_replayHistoryTimer);
    _connection.reset();
    ConfiguredService::Dispose();
}

// The connection

void SocketService::Connect(std::string uri, Query query, OnConnected onConnected) {
    if (!IsInitialized() || IsDisposed()) return;
    _uri = uri.empty() ? _config.Uri : std::move(uri);
    _query = std::move(query);
    _onConnected.push_back(std::move(onConnected));  // others may wait already
    Open();
}

void SocketService::Open() {
    TrackConnection(EventName::socket_connect, EventCategory::intent,
                    {{"renew_state", _query.contains("reconnect")}});
    _startedDisconnecting = false;
    if (_status == Status::Connected) _status = Status::Reconnect;
    _connection = std::make_unique<SocketIo>(_uri, _query);
    _hasLoggedFault = false;
    TimerService::StopTimer(_connectionTimer);
    _connectionTimer =
        GetService<TimerService>()->StartTimerMs(_config.ConnectionTimeout, [this] { ConnectionTimedOut(); });
}

void SocketService::Update() {
    if (!_connection) return;
    if (_status != Status::Connected && _forcedDisconnect) return ConnectionTimedOut();
    const std::vector<SocketIo::Event> events = _connection->Receive();
    if (_status != Status::Connected && !_connection->Id().empty()) Connected();
    for (const SocketIo::Event& event : events) {
        if (IsDisposed()) return;  // by somebody whom we have just told something
        messages::CmdResponse response;
        messages::CmdPush push;
        if (event.name == "response" && ProtoSerializer::DecodeBytes(event.attachment, response)) {
            Answered(response);
        } else if (event.name == "push" && ProtoSerializer::DecodeBytes(event.attachment, push)) {
            Process(push);
        } else {
            Debugger::LogError("unknown or malformed socket message", event.name);
        }
    }
    if (IsDisposed()) return;
    LogFault();
    if (_status == Status::Connected && (_startedDisconnecting || _connection->IsOver())) Disconnected();
}

void SocketService::LogFault() {
    const bool isRefused = !_connection->Refusal().empty();
    const std::string& message = isRefused ? _connection->Refusal() : _connection->Fault();
    if (message.empty() || std::exchange(_hasLoggedFault, true)) return;
    Debugger::LogError((isRefused ? "Server error! Message: " : "Internal error! Message: ") + message,
                       std::string("Event name:  Code:  Is open: ") +
                           (_connection->IsOpen() ? "True" : "False") + " Message: " + message);
}

void SocketService::Connected() {
    Debugger::Log("Socket connected. Socket ID: " + _connection->Id());
    TimerService::StopTimer(_connectionTimer);
    _retryCount = _retryDelay = 0;
    TrackConnection(EventName::socket_connect, EventCategory::completed,
                    {{"renew_state", _query.contains("reconnect")}});
    TellStatus(StatusResult(Status::Connected));
    SendWaiting();
    AwaitMissingPush();
}

void SocketService::ConnectionTimedOut() {
    TimerService::StopTimer(_connectionTimer);
    _connection.reset();
    if (!_forcedDisconnect && ++_retryCount < _config.ConnectionRetryCount) {
        Debugger::Log("Socket Reconnection attempt " + std::to_string(_retryCount) + " / " +
                      std::to_string(_config.ConnectionRetryCount));
        _retryDelay =
            _retryDelay == 0 ? _config.ConnectionRetryDelay : _retryDelay * _config.ConnectionBackoff;
        // Somebody may have called `ForceDisconnect` meanwhile.
        _connectionTimer = GetService<TimerService>()->StartTimerMs(
            _retryDelay, [this] { _forcedDisconnect ? ConnectionTimedOut() : Open(); });
        return;
    }
    Debugger::LogError(_forcedDisconnect ? "Forced Disconnect!" : "Socket Reconnection Timeout!");
    _retryCount = _retryDelay = 0;
    TrackConnection(EventName::socket_connect, EventCategory::failed);
    TellStatus({Result::Failure("Socket timed out after reconnection attempt"), Status::Disconnected});
}

void SocketService::ForceDisconnect(const std::string& reason, SocketDisconnectType type) {
    if (!std::exchange(_forcedDisconnect, true)) Disconnect(reason, type);
}

/// Without a connection only a forced disconnect has an effect: it also ends the next attempt to connect.
void SocketService::Disconnect(const std::string& reason, SocketDisconnectType type) {
    if (_status != Status::Connected && !_forcedDisconnect) return;
    if (std::exchange(_startedDisconnecting, true)) return;
    if (type == SocketDisconnectType::Other) Debugger::LogError("Disconnect socket for reason: " + reason);
}

void SocketService::Disconnected() {
    _startedDisconnecting = true;  // what is sent from now on waits for the next connection
    TimerService::StopTimer(std::exchange(_replayHistoryTimer, nullptr));
    const std::string id = std::exchange(_connection, nullptr)->Id();
    SetReplayMode(false);
    if (IsDisposed()) return;
    if (_forcedDisconnect) {
        Debugger::Log("Socket has been disconnected - close socket & avoid to reconnect. Socket ID: " + id);
        TrackConnection(EventName::disconnected, EventCategory::completed, {{"type", "server initiated"}});
        TellStatus(StatusResult(Status::Disconnected));
        return Dispose();
    }
    Debugger::Log("Socket has been disconnected - close socket & try to reconnect. Socket ID: " + id);
    _query["reconnect"] = "true";
    _query["sequence"] = std::to_string(_currentSequence);
    TrackConnection(EventName::disconnected, EventCategory::completed, {{"type", "unintended"}});
    TellStatus(StatusResult(Status::Reconnect));
    if (!IsDisposed()) Open();
}

/// Those who wait for a connection are told when it stands or has failed for good, not of each attempt.
void SocketService::TellStatus(const StatusResult& result) {
    _status = result.Data;
    if (_status != Status::Reconnect) {
        for (const OnConnected& onConnected : std::exchange(_onConnected, {})) {
            if (onConnected) onConnected(result);
        }
    }
    OnConnectionStatusChange.Raise(result);
}

void SocketService::CheckConnection(OnConnected onConnected, bool waitForReconnect) {
    if (!onConnected) return;
    if (_status == Status::Connected) return onConnected(StatusResult(_status));
    if (waitForReconnect && _status != Status::Disconnected)
        return _onConnected.push_back(std::move(onConnected));
    const char* reason = _status == Status::Disconnected ? "Socket is disconnected"
                         : _status == Status::Reconnect  ? "Socket is reconnecting"
                                                         : "Socket was not initialized yet";
    onConnected({Result::Failure(reason), _status});
}

void SocketService::TrackConnection(EventName name, EventCategory category, Value::Map properties) {
    if (auto* analytics = Services()->Find<IAnalyticsService>())
        analytics->Emit(name, category, std::move(properties));
}

// Commands

int SocketService::Send(std::string name, const std::string& parameters, Deliver deliver) {
    if (!IsInitialized() || IsDisposed()) return -1;
    messages::CmdRequest request;
    request.set_name(name);
    request.set_msgid(NewGuid());
    request.set_api(_config.Api);
    request.set_params(parameters);
    const int id = _nextRequestId++;
    SocketRequest& sent = _requests[id] = {.msgId = request.msgid(),
                                           .name = std::move(name),
                                           .bytes = request.SerializeAsString(),
                                           .deliver = std::move(deliver),
                                           .timer = nullptr};
    if (NetworkUtils::SimulatesFailure(DebugRequestFailRate)) {
        sent.timer = GetService<TimerService>()->StartTimerMs(
            1, [this, id] { Finish(id, Result::Failure("Simulated Failure!")); });
        return id;
    }
    Try(id);
    return id;
}

void SocketService::Try(int requestId) {
    SocketRequest& request = _requests.at(requestId);
    request.timer = GetService<TimerService>()->StartTimerMs(_config.EmitTimeout,
                                                             [this, requestId] { Retry(requestId); });
    request.isWaiting = _status != Status::Connected || _startedDisconnecting;
    if (!request.isWaiting) _connection->Emit("request", request.bytes);
}

/// Sends the requests that had to wait. Each gets its full time again.
void SocketService::SendWaiting() {
    for (auto& [id, request] : _requests) {
        if (!request.isWaiting) continue;
        TimerService::StopTimer(request.timer);
        Try(id);
    }
}

void SocketService::Retry(int requestId) {
    SocketRequest& request = _requests.at(requestId);
    TimerService::StopTimer(request.timer);
    request.isWaiting = false;
    if (++request.retryCount >= _config.EmitRetryCount) {
        return Finish(requestId,
                      Result::Failure("Socket Emit Timeout!", static_cast<int>(APIErrorCodes::TimedOut)));
    }
    request.retryDelay =
        request.retryDelay == 0 ? _config.EmitRetryDelay : request.retryDelay * _config.EmitBackoff;
    request.timer =
        GetService<TimerService>()->StartTimerMs(request.retryDelay, [this, requestId] { Try(requestId); });
}

void SocketService::Answered(const messages::CmdResponse& response) {
    const auto found = std::ranges::find_if(
        _requests, [&](const auto& entry) { return entry.second.msgId == response.msgid(); });
    if (found == _requests.end()) return;  // a second answer
    const int id = found->first, code = response.errorcode();
    switch (code) {
        case Internal:
        case Processing:
            return Retry(id);
        case BadRequest:
            return Finish(id, Result::Failure("Socket Service Emit Bad Request.", code));
        case UnsupportedRoute:
            return Finish(id, Result::Failure("Socket Service Emit Unsupported Route.", code));
        default:
            Debugger::Log("Socket Request complete: " + found->second.name + " id:" + found->second.msgId +
                          " - Time MS: " + std::to_string(found->second.since.ElapsedMilliseconds()));
            Finish(id, response.success() ? Result() : Result::Failure("Socket Service Command Error", code),
                   response.payload());
    }
}

void SocketService::Finish(int requestId, const Result& result, const std::string& payload) {
    SocketRequest& request = _requests.at(requestId);
    TimerService::StopTimer(request.timer);
    if (result.Failed()) {
        Debugger::LogError("Socket Request Error (should be handled by request initiator)",
                           request.name + ": " + result.ToString());
    }
    const auto deliver = [this, requestId, result, payload] {
        const SocketRequest ended = std::move(_requests.extract(requestId).mapped());
        ended.deliver(result, payload);
    };
    const auto latency = static_cast<int64_t>(DebugSimulatedLatency);
    if (latency <= 0) return deliver();
    // Until then it can still be disposed, but it takes no other answer and is not sent again.
    request.msgId.clear();
    request.isWaiting = false;
    request.timer = GetService<TimerService>()->StartTimerMs(latency, deliver,
                                                             {.timeMode = TimerService::TimeMode::RealTime});
}

void SocketService::DisposeRequest(int requestId) {
    const auto request = _requests.extract(requestId);
    if (request) TimerService::StopTimer(request.mapped().timer);
}

// Pushes

void SocketService::StopSequence() {
    _trackSequence = false;
    _currentSequence = 0;
    _playedSequence.clear();
    _waitingPushes.clear();
    TimerService::StopTimer(std::exchange(_replayHistoryTimer, nullptr));
}

void SocketService::Process(const messages::CmdPush& push) {
    const int sequence = push.sequence();
    if (push.bufferlength() > 0) SetReplayMode(push.bufferindex() < push.bufferlength());
    if (_playedSequence.contains(sequence)) {
        return Debugger::LogError("Socket push command already played in sequence: " + push.name(),
                                  std::to_string(sequence));
    }
    if (sequence == 0) return Accept(push);
    if (!_trackSequence || _playedSequence.empty() || sequence == _currentSequence + 1) {
        // The next push in order has come, so those that are still missing get their full time again.
        TimerService::StopTimer(std::exchange(_replayHistoryTimer, nullptr));
        Accept(push);
        while (!IsDisposed()) {
            const auto next = _waitingPushes.extract(_currentSequence + 1);
            if (!next) break;
            Accept(next.mapped());
        }
    } else {
        _waitingPushes.emplace(sequence, push);
    }
    AwaitMissingPush();
}

void SocketService::AwaitMissingPush() {
    if (IsDisposed() || _waitingPushes.empty() || _replayHistoryTimer) return;
    _replayHistoryTimer = GetService<TimerService>()->StartTimerMs(_config.ReplayHistoryTimeout, [this] {
        Debugger::LogError(
            "Socket force disconnect due to broken sequence, could not replay a history on command",
            std::to_string(_waitingPushes.begin()->first) +
                ", sequence: " + std::to_string(_waitingPushes.size()) +
                ". SequenceBuffer: " + std::to_string(_currentSequence) + " last played sequence, " +
                std::to_string(_playedSequence.size()) + " sequences count, [" +
                std::to_string(_delayedPushes.size()) + "] sequences queued");
        ForceDisconnect("Socket force disconnect due to broken sequence", SocketDisconnectType::Other);
    });
}

/// Delivers the push in its turn. One that was missed and sent again comes a little later, and those behind
/// it wait for it.
void SocketService::Accept(const messages::CmdPush& push) {
    const int sequence = push.sequence();
    if (sequence != 0) {
        _playedSequence.insert(sequence);
        _currentSequence = sequence;
    }
    const bool isBehindOthers = _trackSequence && sequence != 0 && !_delayedPushes.empty();
    if (!push.replay() && !isBehindOthers) return Release(push);
    _delayedPushes.push_back(push);
    if (push.replay())
        GetService<TimerService>()->StartTimerMs(_config.ReplayHistoryDelay, [this] { ReleaseDelayed(); });
}

void SocketService::ReleaseDelayed() {
    do {
        const messages::CmdPush push = std::move(_delayedPushes.front());
        _delayedPushes.pop_front();
        Release(push);
    } while (!_delayedPushes.empty() && !_delayedPushes.front().replay());
}

void SocketService::Release(const messages::CmdPush& push) {
    if (IsDisposed()) return;
    // The server may send the same push again under a new sequence number.
    const bool isNew = push.pushsequence() == 0 || _pushSequences.insert(push.pushsequence()).second;
    for (const auto& [type, channel] : _channels) {
        if (isNew && channel->name == push.name()) channel->Raise(push.payload());
    }
}

void SocketService::SetReplayMode(bool isReplay) {
    if (std::exchange(_isReplayMode, isReplay) != isReplay) OnReplayMode.Raise(isReplay);
}

}  // namespace vantrel
