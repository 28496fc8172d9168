#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/type_name.h"
#include "framework/analytics/analytics_events.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"
#include "framework/flow/time_utils.h"
#include "framework/messages/proto_serializer.h"
#include "framework/net/http_service.h"
#include "framework/socket/socket_io.h"
#include "messages/commands.pb.h"

namespace vantrel {

class Timer;

struct SocketConfig : BaseCommonServiceConfig {
    std::string Uri;  ///< for who connects without an address
    std::string Api;  ///< goes with every command
    int ConnectionRetryCount = 5, ConnectionTimeout = 10'000;
    int ConnectionRetryDelay = 500, ConnectionBackoff = 2;
    int EmitRetryCount = 3, EmitTimeout = 5'000;
    int EmitRetryDelay = 500, EmitBackoff = 2;  ///< each retry waits so many times longer
    int ReplayHistoryDelay = 100;               ///< before a push that we have missed is delivered
    int ReplayHistoryTimeout = 5'000;  ///< how long a missing push is waited for; all in milliseconds

    /// Replaces what is too small by the least that makes sense, and says so.
    void Check();
};
BOOST_DESCRIBE_STRUCT(SocketConfig, (BaseCommonServiceConfig),
                      (Uri, Api, ConnectionRetryCount, ConnectionTimeout, ConnectionRetryDelay,
                       ConnectionBackoff, EmitRetryCount, EmitTimeout, EmitRetryDelay, EmitBackoff,
                       ReplayHistoryDelay, ReplayHistoryTimeout))

enum class SocketConnectionStatus { NotInitialized = 0, Connected = 1, Reconnect = 2, Disconnected = 3 };
enum class SocketDisconnectType { NoInternet = 0, AFK = 1, Reload = 2, ForceReload = 3, Other = 4 };

/// One connection to the server for commands, which are answered, and for pushes, which come unasked.
///
/// A lost connection is opened again by itself, and the server then sends what was missed. Messages are
/// Protocol Buffers; each type is tied to one name, and callers deal in types only.
class SocketService : public ConfiguredService<SocketConfig> {
public:
    using StatusResult = ResultOf<SocketConnectionStatus>;
    using Query = std::map<std::string, std::string>;
    using OnConnected = std::function<void(const StatusResult&)>;

    Event<const StatusResult&> OnConnectionStatusChange;
    SocketConnectionStatus ConnectionStatus() const { return _status; }

    /// Raised with true when the server begins to send what was missed, and with false at the end.
    Event<bool> OnReplayMode;

    void Connect(std::string uri, Query query, OnConnected onConnected);
    /// Tells whether one may send commands. While the socket connects the answer can wait for that.
    void CheckConnection(OnConnected onConnected, bool waitForReconnect);
    /// Ends the connection for good: only a new start of the game connects again.
    void ForceDisconnect(const std::string& reason, SocketDisconnectType type);
    bool ForcedDisconnect() const { return _forcedDisconnect; }

    /// Ties a type to a name: T is what commands of that name are answered with, and what pushes of that name
    /// bring.
    template <class T>
    void MapEvent(std::string eventName) {
        auto& channel = _channels[typeid(T)];
        if (channel) return ReportFault("Event type " + TypeNameOf<T>() + " is already mapped");
        channel = std::make_unique<Channel<T>>(std::move(eventName));
    }
    /// Sends a command. The number names it for `DisposeRequest`; -1 for an answer that has no name.
    template <class T>
    int Emit(const google::protobuf::MessageLite& message,
             std::function<void(const APIResponse<T>&)> callback) {
        Channel<T>* channel = Find<T>("emit");
        if (!channel) return -1;
        return Send(
            channel->name, message.SerializeAsString(),
            [channel, callback = std::move(callback)](const Result& result, const std::string& bytes) {
                APIResponse<T> response = result;
                if (result.Success()) response = Channel<T>::Decode(bytes);
                if (callback) Guard("socket callback", [&] { callback(response); });
                if (result.Success()) channel->listeners.Raise(response);
            });
    }
    void DisposeRequest(int requestId);
    /// Listens to pushes, and to the answers to all commands of that name.
    template <class T>
    Subscription Register(std::function<void(const APIResponse<T>&)> callback) {
        Channel<T>* channel = Find<T>("Register");
        return channel ? channel->listeners.Add(std::move(callback)) : Subscription();
    }

    /// Make trouble for developers: the share of commands that fail, and what each answer waits, in
    /// milliseconds.
    float DebugRequestFailRate = 0, DebugSimulatedLatency = 0;

    /// Delivers pushes in the server's order from now on.
    void StartSequence() { _trackSequence = true; }
    void StopSequence();

    void Dispose() override;

protected:
    void Initialize() override;

private:
    using Deliver = std::function<void(const Result&, const std::string& payload)>;

    struct IChannel {
        explicit IChannel(std::string n) : name(std::move(n)) {}
        virtual ~IChannel() = default;
        virtual void Raise(const std::string& payload) = 0;
        const std::string name;
    };
    template <class T>
    struct Channel : IChannel {
        using IChannel::IChannel;
        static APIResponse<T> Decode(const std::string& payload) {
            APIResponse<T> response;
            if (ProtoSerializer::DecodeBytes(payload, response.Data)) return response;
            return APIResponse<T>::Failure(TypeNameOf<T>() + " is damaged",
                                           static_cast<int>(APIErrorCodes::Parse));
        }
        void Raise(const std::string& payload) override {
            if (!listeners.IsEmpty()) listeners.Raise(Decode(payload));
        }
        Event<const APIResponse<T>&> listeners;
    };
    struct SocketRequest {
        std::string msgId, name, bytes;
        Stopwatch since = {};
        Deliver deliver;
        int retryCount = 0, retryDelay = 0;
        bool isWaiting = false;  ///< for a connection
        std::shared_ptr<Timer> timer;
    };

    template <class T>
    static std::string TypeNameOf() {
        return std::string(TypeName<T>());
    }
    template <class T>
    Channel<T>* Find(const char* purpose) {
        const auto found = _channels.find(typeid(T));
        if (found != _channels.end()) return static_cast<Channel<T>*>(found->second.get());
        ReportFault(std::string("Cannot ") + purpose + " event " + TypeNameOf<T>() +
                    " because it not mapped to any event name!");
        return nullptr;
    }
    static void ReportFault(const std::string& fault);

    void Open();
    void Update();
    void LogFault();
    void Connected();
    void ConnectionTimedOut();
    void Disconnect(const std::string& reason, SocketDisconnectType type);
    void Disconnected();
    void TellStatus(const StatusResult& result);
    void TrackConnection(EventName name, EventCategory category, Value::Map properties = {});

    int Send(std::string name, const std::string& parameters, Deliver deliver);
    void Try(int requestId);
    void SendWaiting();
    void Retry(int requestId);
    void Answered(const messages::CmdResponse& response);
    void Finish(int requestId, const Result& result, const std::string& payload = {});

    void Process(const messages::CmdPush& push);
    /// Sets the timeout for a missing push. On a new connection the server sends it again.
    void AwaitMissingPush();
    void Accept(const messages::CmdPush& push);
    void ReleaseDelayed();
    void Release(const messages::CmdPush& push);
    void SetReplayMode(bool isReplay);

    SocketConfig _config;
    bool _isReplayMode = false;
    SocketConnectionStatus _status = SocketConnectionStatus::NotInitialized;
    bool _forcedDisconnect = false, _startedDisconnecting = false;
    std::string _uri;
    Query _query;
    std::vector<OnConnected> _onConnected;
    int _retryCount = 0, _retryDelay = 0;
    std::unique_ptr<SocketIo> _connection;
    bool _hasLoggedFault = false;  ///< of this connection
    std::shared_ptr<Timer> _connectionTimer;

    std::map<std::type_index, std::unique_ptr<IChannel>> _channels;
    std::map<int, SocketRequest> _requests;
    int _nextRequestId = 0;

    bool _trackSequence = false;
    int _currentSequence = 0;
    std::set<int> _playedSequence, _pushSequences;
    std::map<int, messages::CmdPush> _waitingPushes;  ///< for those before them
    std::deque<messages::CmdPush> _delayedPushes;     ///< accepted, and about to be delivered
    std::shared_ptr<Timer> _replayHistoryTimer;
};

}  // namespace vantrel
