#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "engine/net/http_client.h"
#include "engine/records/message_pack.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class TimerService;

enum class HTTPDataFormats { JSON = 0, Bytes = 1, RawData = 2, MsgPack = 3 };
enum class RequestPriority { Low = 0, High = 1 };
/// The codes of requests that never got an answer from the server; an answer's own status is its code.
enum class APIErrorCodes { Parse = 1000, Error = 2000, Aborted = 3000, TimedOut = 4000, Unknown = 5000 };

/// How one request is sent. Each request works on a copy of its own.
struct HTTPRequestConfig {
    HTTPDataFormats HttpDataFormat = HTTPDataFormats::JSON;
    std::map<std::string, std::string> Headers;
    int MaxConnectionPerServer = 6;  ///< only of the service's default: how many requests run at once
    int RetryCount = 0;
    int Backoff = 1;      ///< each retry waits so many times longer than the one before
    int RetryDelay = 20;  ///< in milliseconds
    int TimeoutMS = 200;
    bool PrintError = true;  ///< false where the caller says itself what has failed
};
BOOST_DESCRIBE_STRUCT(HTTPRequestConfig, (),
                      (HttpDataFormat, Headers, MaxConnectionPerServer, RetryCount, Backoff, RetryDelay,
                       TimeoutMS, PrintError))

struct HTTPServiceConfig : BaseServiceConfig {
    HTTPRequestConfig RequestConfig;
};
BOOST_DESCRIBE_STRUCT(HTTPServiceConfig, (BaseServiceConfig), (RequestConfig))

template <class T>
using APIResponse = ResultOf<T>;

/// What a caller may add to a request.
struct HTTPOptions {
    std::optional<HTTPRequestConfig> requestConfig;  ///< the service's usual one without it
    std::map<std::string, std::string> queryData;
    RequestPriority priority = RequestPriority::Low;
    std::function<void(float share)> progressCallback;
    bool isSentOnce = false;  ///< for what is not idempotent: no retries, whatever fails
};

/// Talks to the game's servers: a few requests at a time, the important ones first, each with its retries.
/// The answer comes once, in a later frame; a request that is disposed never answers.
class HTTPService : public ConfiguredService<HTTPServiceConfig> {
public:
    explicit HTTPService(HttpClient& client) : _client(client) {}

    /// The usual way to send a request, for callers to change and pass in.
    HTTPRequestConfig GetBasicConfig() const;

    template <class Reply>
    int Get(const std::string& uri, std::function<void(const APIResponse<Reply>&)> callback,
            HTTPOptions options = {}) {
        return Send("GET", uri, {}, std::move(options), ReceiverFor<Reply>(std::move(callback)));
    }
    template <class Message, class Reply>
    int Post(const std::string& uri, const Message& message,
             std::function<void(const APIResponse<Reply>&)> callback, HTTPOptions options = {}) {
        if (!options.requestConfig) options.requestConfig = GetBasicConfig();
        std::string body = Encode(options.requestConfig->HttpDataFormat, TypeOf<Message>(), &message);
        return Send("POST", uri, std::move(body), std::move(options),
                    ReceiverFor<Reply>(std::move(callback)));
    }
    /// The same with nothing to send but the address.
    template <class Reply>
    int Post(const std::string& uri, std::function<void(const APIResponse<Reply>&)> callback,
             HTTPOptions options = {}) {
        return Send("POST", uri, {}, std::move(options), ReceiverFor<Reply>(std::move(callback)));
    }
    /// Asks for a body as it comes.
    int GetBytes(const std::string& uri, std::function<void(const APIResponse<std::string>&)> callback,
                 HTTPOptions options = {});
    void DisposeRequest(int requestId);
    /// Raised at the end of each try, with whether a server has answered, whatever it says.
    Event<bool> OnTried;

    /// Make trouble for developers: the share of requests that fail, and what each answer waits.
    float DebugRequestFailRate = 0, DebugSimulatedLatency = 0;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    /// The caller who waits for an answer.
    struct Receiver {
        /// Takes the body. False for one that makes no sense.
        std::function<bool(HTTPDataFormats, const std::string& body, std::string* error)> read;
        /// Hands over what was read, once.
        std::function<void(const Result&)> tell;
    };
    struct Request;

    template <class Reply>
    static Receiver ReceiverFor(std::function<void(const APIResponse<Reply>&)> callback) {
        const auto data = std::make_shared<Reply>();
        return {[data](HTTPDataFormats format, const std::string& body, std::string* error) {
                    Reply whole;  // a broken one would leave half of itself
                    if (!Decode(format, body, TypeOf<Reply>(), &whole, error)) return false;
                    *data = std::move(whole);
                    return true;
                },
                [data, callback = std::move(callback)](const Result& result) {
                    if (callback) callback(APIResponse<Reply>(result, std::move(*data)));
                }};
    }

    static std::string Encode(HTTPDataFormats format, const TypeInfo& type, const void* message);
    static bool Decode(HTTPDataFormats format, const std::string& body, const TypeInfo& type, void* reply,
                       std::string* error);

    int Send(const std::string& method, const std::string& uri, std::string body, HTTPOptions options,
             Receiver receiver);
    void StartNextPendingRequest();
    void Start(const std::shared_ptr<Request>& request);
    void Ended(const std::shared_ptr<Request>& request, const HttpReply& reply);
    bool Retry(const std::shared_ptr<Request>& request);
    void OnRequestComplete(const std::shared_ptr<Request>& request, const Result& result);

    HttpClient& _client;
    TimerService* _timerService = nullptr;
    int _nextRequestID = 0;
    size_t _maxConnectionsPerServer = 0;
    std::deque<std::shared_ptr<Request>> _pendingRequests, _activeRequests;
};

/// Any text as one part of an address.
std::string Escape(const std::string& text);
std::string WithQuery(std::string uri, const std::map<std::string, std::string>& query);
/// For records and logs. What follows the "?" never shows, nor do long words in the path: they may be keys.
std::string WithoutSecrets(const std::string& uri);

}  // namespace vantrel
