#include "game/player/realtime/ably_service.h"

#include <utility>

#include "engine/base/clock.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"
#include "game/player/login/login_service.h"

namespace vantrel {

namespace {

struct TokenRequest {
    std::string keyName, clientId;
    Value capability, timestamp;
    std::string nonce, mac;
};
BOOST_DESCRIBE_STRUCT(TokenRequest, (), (keyName, clientId, capability, timestamp, nonce, mac))

struct Empty {};
BOOST_DESCRIBE_STRUCT(Empty, (), ())

void LogStatus(const char* status) { Debugger::Log(std::string("Ably Connection Status: ") + status + " "); }

}  // namespace

void AblyService::Dispose() {
    TimerService::StopTimer(_retry);
    _frames.End();
    _ably.reset();
    _listeners.clear();
    BaseService::Dispose();
}

void AblyService::Connect(Done onComplete) {
    if (IsInitialized()) {
        _frames = GetService<MonoService>()->OnUpdate.Add([this](float) { Update(); });
        RequestToken();
    }
    Report(onComplete);
}

void AblyService::RequestToken() {
    const auto* login = GetService<LoginService>();
    HTTPOptions options = login->SignedOptions();
    options.priority = RequestPriority::High;
    options.requestConfig->PrintError = false;  // the game goes on without
    GetService<HTTPService>()->Post<Empty, TokenRequest>(
        login->Address(Config()._authCallbackPath), {},
        [this](const APIResponse<TokenRequest>& response) {
            TokenRequest token = response.Data;
            const double* timestamp = token.timestamp.As<double>();
            if (response.Success() && !token.capability.IsNone() && timestamp) {
                token.timestamp = static_cast<int64_t>(*timestamp);  // it is signed without a fraction
                Open(ToJson(token));
            } else if (_retry) {
                RetryLater();  // a server that gives none at the start has no news at all
            }
        },
        std::move(options));
}

void AblyService::Open(std::string token) {
    LogStatus("Connecting");
    _ably = std::make_unique<WebSocket>(GetService<LoginService>()->Address(Config()._realtimeUrl));
    _ably->Send(std::move(token));
    for (const auto& [key, listeners] : _listeners) Send("attach", key.first);
}

void AblyService::RetryLater(float leastShare) {
    _retry = GetService<TimerService>()->RetryLater(
        _backoff, [this] { RequestToken(); }, leastShare);
}

void AblyService::Update() {
    if (!_ably) return;
    const std::vector<WebSocket::Message> messages = _ably->Receive();
    const double now = GetService<MonoService>()->GetClock().RealTime();
    if (_ably->IsOpen() && !std::exchange(_isConnected, true)) {
        LogStatus("Connected");
        _connectedAt = now;
        if (_retry) OnReconnected.Raise();
    }
    for (const WebSocket::Message& text : messages) {
        Message message;
        if (FromJson(text.data, message)) Deliver(message);
    }
    if (!_ably->IsOver()) return;
    LogStatus("Disconnected");
    Debugger::Log("The realtime connection: " + _ably->Fault());
    _ably.reset();
    constexpr double shortest = 10;  // a connection that ends before was refused
    const bool isLost = std::exchange(_isConnected, false) && now - _connectedAt > shortest;
    if (isLost) _backoff = FirstWait;
    // Those who have lost it come back soon, but not all at once: after 1 to 20 seconds.
    RetryLater(isLost ? 1 / FirstWait : 0.5f);
}

void AblyService::Send(const char* what, const std::string& channel) {
    if (_ably) _ably->Send(ToJson(Value(Value::Map{{what, channel}})));
}

Subscription AblyService::SubscribeToChannel(const std::string& channelName, const std::string& eventName,
                                             std::function<void(const Message&)> onMessage) {
    if (!IsInitialized()) return {};
    Send("attach", channelName);
    return _listeners[{channelName, eventName}].Add(std::move(onMessage));
}

void AblyService::Deliver(const Message& message) {
    const auto listeners = _listeners.find({message.channel, message.name});
    if (listeners != _listeners.end() && !listeners->second.IsEmpty())
        return listeners->second.Raise(message);
    // Everybody who wanted to hear it has gone.
    if (listeners != _listeners.end()) _listeners.erase(listeners);
    const auto sameChannel = _listeners.lower_bound({message.channel, ""});
    if (sameChannel == _listeners.end() || sameChannel->first.first != message.channel)
        Send("detach", message.channel);
}

}  // namespace vantrel
