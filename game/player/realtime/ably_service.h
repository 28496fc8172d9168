#pragma once

#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/base/event.h"
#include "engine/net/web_socket.h"
#include "engine/records/json.h"
#include "engine/records/value.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class Timer;

struct AblyServiceConfig : BaseServiceConfig {
    /// The addresses of the server that signs tokens, and of the one that takes them. "{server}" is the
    /// server that this run talks to.
    std::string _authCallbackPath, _realtimeUrl;
};
BOOST_DESCRIBE_STRUCT(AblyServiceConfig, (BaseServiceConfig), (_authCallbackPath, _realtimeUrl))

/// Receives the server's push messages while the player is there: new letters, others who climb a
/// leaderboard.
///
/// Nothing may depend on it. Without a connection nothing comes, and nobody is told.
class AblyService : public ConfiguredService<AblyServiceConfig> {
public:
    struct Message {
        std::string channel, name;
        Value data;
    };

    /// Raised when the connection is back after a time without one. What was sent meanwhile is not sent
    /// again.
    Event<> OnReconnected;

    /// Connects, once the player has signed in. Nobody waits for the connection, or hears that there is none.
    void Connect(Done onComplete);

    /// Listens to one kind of message in a channel, also before there is a connection.
    Subscription SubscribeToChannel(const std::string& channelName, const std::string& eventName,
                                    std::function<void(const Message&)> onMessage);

    /// Reads a message. False, with nothing changed, for one that is no such record.
    template <class T>
    bool TryParseMessage(const Message& message, T& data) const {
        return TryParse(&message.data, data);
    }
    /// Reads what a message has under "data".
    template <class T>
    bool TryParseMessageData(const Message& message, T& data) const {
        return TryParse(message.data.Find("data"), data);
    }

    void Dispose() override;

private:
    static constexpr float FirstWait = 20;  ///< in seconds

    template <class T>
    bool TryParse(const Value* value, T& data) const {
        return IsEnabled() && value && value->As<Value::Map>() && FromJson(ToJson(*value), data);
    }

    /// Connects with a new token: it is good for one connection, and not for long.
    void RequestToken();
    void Open(std::string token);
    void RetryLater(float leastShare = 0.5f);
    void Update();
    void Send(const char* what, const std::string& channel);
    void Deliver(const Message& message);

    std::unique_ptr<WebSocket> _ably;
    bool _isConnected = false;
    double _connectedAt = 0;
    float _backoff = FirstWait;
    std::shared_ptr<Timer> _retry;  ///< none before the first connection has ended
    /// By channel and event.
    std::map<std::pair<std::string, std::string>, Event<const Message&>> _listeners;
    Subscription _frames;
};
BOOST_DESCRIBE_STRUCT(AblyService::Message, (), (channel, name, data))

}  // namespace vantrel
