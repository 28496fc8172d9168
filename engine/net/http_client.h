#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace vantrel {

struct HttpRequest {
    std::string method = "GET";  ///< GET, POST or HEAD
    std::string url;
    std::vector<std::pair<std::string, std::string>> headers;
    std::string body;
    int timeoutMs = 10000;  ///< until the answer is whole
    /// Whether it may take as long as it needs, as long as a byte moves within `timeoutMs`.
    bool isDownload = false;
    /// Whether it must never arrive twice. Otherwise the network library may send it again by itself, when a
    /// connection that was used before breaks.
    bool isSentOnce = false;
};

enum class HttpEnd { Finished, Error, Aborted, TimedOut };

struct HttpReply {
    HttpEnd end = HttpEnd::Finished;
    int status = 0;  ///< of a finished request: 200, 404, …
    std::string body;
    std::string error;  ///< of one that did not finish
};

/// Sends requests over kept connections and tells each one's end exactly once, in a later frame than the one
/// that sent it. There are no threads: everything happens in `Poll`.
class HttpClient {
public:
    using Done = std::function<void(const HttpReply&)>;
    /// Bytes received, and how many are expected (0 when the server does not tell).
    using Progress = std::function<void(int64_t received, int64_t expected)>;
    static constexpr size_t MaxReplyBytes = 16u << 20, MaxDownloadBytes = 64u << 20;

    HttpClient();
    ~HttpClient();
    HttpClient(const HttpClient&) = delete;

    /// Sends a request. The number names it for `Abort`; it is never 0.
    uint64_t Send(HttpRequest request, Done done, Progress progress = {});
    /// Ends a request as aborted, in the next `Poll`. Nothing happens when it has ended already.
    void Abort(uint64_t request);
    /// Moves all requests on, and tells of those that have ended. Once a frame.
    void Poll();
    bool IsBusy() const { return !_calls.empty(); }
    size_t CountOpen() const { return _calls.size(); }
    /// Sleeps until something arrives, at most so long: for a stepped clock that waits for the network.
    void Wait(int milliseconds);

private:
    struct Call;

    void Finish(Call& call, HttpReply reply);

    void* _multi;
    std::vector<std::unique_ptr<Call>> _calls;
    uint64_t _lastId = 0;
};

}  // namespace vantrel
