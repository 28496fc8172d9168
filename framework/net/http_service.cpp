#include "framework/net/http_service.h"

#include <algorithm>
#include <cctype>

#include "framework/core/debugger.h"
#include "framework/flow/time_utils.h"
#include "framework/flow/timer_service.h"
#include "framework/net/network_utils.h"

namespace vantrel {

struct HTTPService::Request {
    int id;
    RequestPriority priority;
    HTTPRequestConfig config;
    HttpRequest http;
    Receiver receiver;
    std::function<void(float)> onProgress;
    uint64_t attempt = 0;  ///< that runs in the client
    Stopwatch sinceAttempt;
    bool isDisposed = false;
};

namespace {

/// What makes no sense is replaced by the usual value.
HTTPRequestConfig Checked(HTTPRequestConfig config) {
    const HTTPRequestConfig usual;
    const auto keep = [&](int HTTPRequestConfig::*value, int least, const std::string& message) {
        if (config.*value >= least) return;
        Debugger::Assert(message, false);
        config.*value = usual.*value;
    };
    keep(&HTTPRequestConfig::MaxConnectionPerServer, 1,
         "HTTPConfig Max Connection Per Server should be more or equal to 1");
    keep(&HTTPRequestConfig::RetryCount, 0, "HTTPConfig Retry Count should be more or equal to 0");
    keep(&HTTPRequestConfig::Backoff, 1, "Backoff must be equal or bigger than 1");
    keep(&HTTPRequestConfig::RetryDelay, 20, "Retry Delay equal or bigger than 20 ms");
    keep(&HTTPRequestConfig::TimeoutMS, 200, "HTTPConfig Timeout must be equal or bigger than 200 ms");
    return config;
}

}  // namespace

std::string Escape(const std::string& text) {
    std::string escaped;
    for (const unsigned char c : text) {
        if (std::isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~') {
            escaped += static_cast<char>(c);
        } else {
            escaped.append("%") += "0123456789ABCDEF"[c >> 4];
            escaped += "0123456789ABCDEF"[c & 15];
        }
    }
    return escaped;
}

std::string WithQuery(std::string uri, const std::map<std::string, std::string>& query) {
    for (const auto& [key, value] : query)
        uri += (uri.find('?') == std::string::npos ? "?" : "&") + Escape(key) + "=" + Escape(value);
    return uri;
}

std::string WithoutSecrets(const std::string& uri) {
    constexpr size_t shortestKey = 32;
    const auto isOfKey = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == '=' || c == '-'; };
    const std::string address = uri.substr(0, uri.find('?'));
    std::string told;
    for (size_t begin = 0; begin < address.size();) {
        const size_t end = std::min(address.find('/', begin + 1), address.size());
        const auto part = std::string_view(address).substr(begin, end - begin);  // with the slash before it
        const bool isKey = part.size() > shortestKey && part.front() == '/' &&
                           std::all_of(part.begin() + 1, part.end(), isOfKey);
        told += isKey ? "/..." : part;
        begin = end;
    }
    return told;
}

void HTTPService::Initialize() {
    _timerService = GetService<TimerService>();
    _maxConnectionsPerServer = static_cast<size_t>(Checked(Config().RequestConfig).MaxConnectionPerServer);
    Debugger::Log("Initialized HTTP Service with max connections per server: " +
                  std::to_string(_maxConnectionsPerServer));
}

HTTPRequestConfig HTTPService::GetBasicConfig() const {
    HTTPRequestConfig config = GetConfig() ? GetConfig()->RequestConfig : HTTPRequestConfig();
    // These two are for the service itself, or for one caller.
    const HTTPRequestConfig usual;
    config.MaxConnectionPerServer = usual.MaxConnectionPerServer;
    config.PrintError = usual.PrintError;
    return config;
}

std::string HTTPService::Encode(HTTPDataFormats format, const TypeInfo& type, const void* message) {
    return format == HTTPDataFormats::JSON ? ToJson(type, message, Purpose::Send)
                                           : ToMessagePack(type, message);
}

bool HTTPService::Decode(HTTPDataFormats format, const std::string& body, const TypeInfo& type, void* reply,
                         std::string* error) {
    return format == HTTPDataFormats::JSON ? FromJson(body, type, reply, error)
                                           : FromMessagePack(body, type, reply, error);
}

int HTTPService::GetBytes(const std::string& uri,
                          std::function<void(const APIResponse<std::string>&)> callback,
                          HTTPOptions options) {
    const auto data = std::make_shared<std::string>();
    if (!options.requestConfig) options.requestConfig = GetBasicConfig();
    // Raw data is a short answer; bytes are a large file, which may take as long as it needs while it moves.
    if (options.requestConfig->HttpDataFormat != HTTPDataFormats::RawData)
        options.requestConfig->HttpDataFormat = HTTPDataFormats::Bytes;
    return Send("GET", uri, {}, std::move(options),
                {[data](HTTPDataFormats, const std::string& body, std::string*) {
                     *data = body;
                     return true;
                 },
                 [data, callback = std::move(callback)](const Result& result) {
                     if (callback) callback(APIResponse<std::string>(result, std::move(*data)));
                 }});
}

int HTTPService::Send(const std::string& method, const std::string& uri, std::string body,
                      HTTPOptions options, Receiver receiver) {
    const auto request = std::make_shared<Request>();
    request->id = _nextRequestID++;
    request->priority = options.priority;
    request->config = Checked(options.requestConfig ? std::move(*options.requestConfig) : GetBasicConfig());
    if (options.isSentOnce) request->config.RetryCount = 0;
    request->receiver = std::move(receiver);
    request->onProgress = std::move(options.progressCallback);
    if (!_timerService) {
        // Switched off: an empty request brings the failure in the next frame, like any answer. Once the
        // service is disposed, nobody waits for one.
        if (!IsDisposed()) {
            _client.Send({}, [request](const HttpReply&) {
                request->receiver.tell(Result::Failure("The HTTP service is switched off"));
            });
        }
        return request->id;
    }

    request->http.method = method;
    request->http.url = WithQuery(uri, options.queryData);
    request->http.body = std::move(body);
    request->http.timeoutMs = request->config.TimeoutMS;
    request->http.isSentOnce = options.isSentOnce;
    request->http.isDownload = request->config.HttpDataFormat == HTTPDataFormats::Bytes;
    if (method == "POST" && !request->config.Headers.contains("Content-Type")) {
        const char* type =
            request->config.HttpDataFormat == HTTPDataFormats::JSON      ? "application/json; charset=UTF-8"
            : request->config.HttpDataFormat == HTTPDataFormats::MsgPack ? "application/msgpack"
                                                                         : "application/octet-stream";
        request->http.headers.emplace_back("Content-Type", type);
    }
    for (const auto& header : request->config.Headers) request->http.headers.push_back(header);

    const auto behind = std::ranges::find_if(
        _pendingRequests, [&](const auto& waiting) { return waiting->priority < request->priority; });
    _pendingRequests.insert(behind, request);
    StartNextPendingRequest();
    return request->id;
}

void HTTPService::StartNextPendingRequest() {
    while (!_pendingRequests.empty() && _activeRequests.size() < _maxConnectionsPerServer) {
        const auto request = _pendingRequests.front();
        _pendingRequests.pop_front();
        _activeRequests.push_back(request);
        Start(request);
    }
}

void HTTPService::Start(const std::shared_ptr<Request>& request) {
    if (request->isDisposed) return;
    if (NetworkUtils::SimulatesFailure(DebugRequestFailRate)) {
        _timerService->StartTimerMs(1, [this, request] {
            if (!request->isDisposed) OnRequestComplete(request, Result::Failure("Simulated Failure!"));
        });
        return;
    }
    HttpClient::Progress progress;
    if (request->onProgress) {
        progress = [request](int64_t received, int64_t expected) {
            if (!request->isDisposed && expected > 0) {
                request->onProgress(static_cast<float>(received) / static_cast<float>(expected));
            }
        };
    }
    const auto ended = [this, request](const HttpReply& reply) {
        if (!request->isDisposed) Ended(request, reply);  // else this service may be gone
    };
    request->sinceAttempt = {};
    request->attempt = _client.Send(request->http, ended, progress);
}

void HTTPService::Ended(const std::shared_ptr<Request>& request, const HttpReply& reply) {
    request->attempt = 0;
    if (reply.end != HttpEnd::Aborted) OnTried.Raise(reply.end == HttpEnd::Finished);
    const std::string address = WithoutSecrets(request->http.url);
    Debugger::Log("Stopwatch: Request completed - uri: " + address +
                  ": Time MS: " + std::to_string(request->sinceAttempt.ElapsedMilliseconds()));
    int code = reply.status;
    std::string reason = "APIRequest Server Return Error";
    if (reply.end == HttpEnd::Finished && reply.status >= 200 && reply.status < 300) {
        // An empty body is an answer without data.
        std::string error;
        if (reply.body.empty() || request->receiver.read(request->config.HttpDataFormat, reply.body, &error))
            return OnRequestComplete(request, {});
        code = static_cast<int>(APIErrorCodes::Parse);
        reason = "APIRequest Parse Failed! Error: " + error;
    } else if (reply.end == HttpEnd::Error) {
        code = static_cast<int>(APIErrorCodes::Error);
        reason = "APIRequest Finished with Error!";
    } else if (reply.end == HttpEnd::Aborted) {
        code = static_cast<int>(APIErrorCodes::Aborted);
        reason = "APIRequest Aborted!";
    } else if (reply.end == HttpEnd::TimedOut) {
        code = static_cast<int>(APIErrorCodes::TimedOut);
        reason = "APIRequest Connection Timed Out!";
    }
    const bool hasStoodStill = request->http.isDownload && reply.end == HttpEnd::TimedOut;
    const std::string details =
        "errorCode " + std::to_string(code) + "\nreason " + reason + "\n" + reply.error + "\nurl:" + address;
    if (!hasStoodStill && Retry(request)) {
        Debugger::Log("[Service][Socket][HttpRequest] send request failed, retry", details);
        return Debugger::Log(
            "[Service][Socket][Request] Retry; Left: " + std::to_string(request->config.RetryCount) +
            ", Delay: " + std::to_string(request->config.RetryDelay) + ", Uri: " + address);
    }
    const Result failure = Result::Failure(reason + " Error Code:" + std::to_string(code), code);
    if (!request->config.PrintError) return OnRequestComplete(request, failure);
    // A server that makes mistakes is an error, a player without a network is none.
    reply.end == HttpEnd::Finished
        ? Debugger::LogError("[Service][Socket][HttpRequest] send request failed", details)
        : Debugger::Log("[Service][Socket][HttpRequest] send request failed", details);
    OnRequestComplete(request, failure);
}

bool HTTPService::Retry(const std::shared_ptr<Request>& request) {
    HTTPRequestConfig& config = request->config;
    if (config.RetryCount <= 0) return false;
    --config.RetryCount;
    config.RetryDelay *= std::max(config.Backoff, 1);
    _timerService->StartTimerMs(config.RetryDelay, [this, request] { Start(request); });
    return true;  // it keeps its place among the active ones
}

void HTTPService::OnRequestComplete(const std::shared_ptr<Request>& request, const Result& result) {
    const auto finish = [this, request, result] {
        if (request->isDisposed) return;
        request->isDisposed = true;
        std::erase(_activeRequests, request);
        Guard("answer of a request", [&] { request->receiver.tell(result); });
        StartNextPendingRequest();
    };
    if (DebugSimulatedLatency > 0) {
        _timerService->StartTimerMs(static_cast<int64_t>(DebugSimulatedLatency), finish,
                                    {.timeMode = TimerService::TimeMode::RealTime});
    } else {
        finish();
    }
}

void HTTPService::DisposeRequest(int requestId) {
    for (auto* requests : {&_pendingRequests, &_activeRequests}) {
        for (const auto& request : *requests) {
            if (request->id != requestId) continue;
            request->isDisposed = true;
            if (request->attempt) _client.Abort(request->attempt);
        }
        std::erase_if(*requests, [](const auto& request) { return request->isDisposed; });
    }
    StartNextPendingRequest();
}

void HTTPService::Dispose() {
    for (auto* requests : {&_pendingRequests, &_activeRequests}) {
        for (const auto& request : *requests) {
            request->isDisposed = true;
            // Nobody waits for answers any more, but what tells the server something should still arrive.
            if (request->http.method == "GET") _client.Abort(request->attempt);
        }
        requests->clear();
    }
    _timerService = nullptr;
    BaseService::Dispose();
}

}  // namespace vantrel
