#include "engine/net/http_client.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>

#include "engine/base/log.h"
#include "engine/net/curl_options.h"

namespace vantrel {

using Steady = std::chrono::steady_clock;

struct HttpClient::Call {
    uint64_t id;
    HttpRequest request;
    Done done;
    Progress progress;

    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    std::string body;
    char error[CURL_ERROR_SIZE] = "";
    const Steady::time_point start = Steady::now();
    Steady::time_point lastSign = start;            ///< when a byte last moved
    int64_t moved = 0, received = 0, expected = 0;  ///< on their way, where they may be packed
    bool isAborted = false;
    bool isTooLong = false;

    ~Call() {
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }

    static size_t Receive(char* bytes, size_t, size_t count, void* self) {
        Call& call = *static_cast<Call*>(self);
        if (call.body.size() + count > (call.request.isDownload ? MaxDownloadBytes : MaxReplyBytes)) {
            call.isTooLong = true;
            return 0;
        }
        call.body.append(bytes, count);
        return count;
    }

    bool IsLate(Steady::time_point now) const {
        return now - (request.isDownload ? lastSign : start) > std::chrono::milliseconds(request.timeoutMs);
    }

    static int Move(void* self, curl_off_t toReceive, curl_off_t received, curl_off_t, curl_off_t sent) {
        Call& call = *static_cast<Call*>(self);
        if (call.moved != received + sent) call.lastSign = Steady::now();
        call.moved = received + sent;
        call.received = received;
        call.expected = toReceive;
        return 0;
    }
};

HttpClient::HttpClient() {
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (ready != CURLE_OK)
        LogError(std::string("libcurl can't be initialised: ") + curl_easy_strerror(ready));
    _multi = curl_multi_init();
}

HttpClient::~HttpClient() {
    for (const auto& call : _calls) {
        if (call->handle) curl_multi_remove_handle(_multi, call->handle);
    }
    _calls.clear();
    curl_multi_cleanup(_multi);
}

uint64_t HttpClient::Send(HttpRequest request, Done done, Progress progress) {
    auto call = std::make_unique<Call>();
    call->id = ++_lastId;
    call->request = std::move(request);
    call->done = std::move(done);
    call->progress = std::move(progress);

    CURL* handle = call->handle = curl_easy_init();
    const HttpRequest& r = call->request;
    curl_easy_setopt(handle, CURLOPT_URL, r.url.c_str());
    SetCurlOptions(handle, r.url);
    if (r.isSentOnce) curl_easy_setopt(handle, CURLOPT_FRESH_CONNECT, 1L);
    if (r.method == "GET") {
        // Servers often redirect to where a file lies, but never from HTTPS to plain HTTP.
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 5L);
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR,
                         r.url.starts_with("http:") ? "http,https" : "https");
    }
    curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, call->error);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Call::Receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, call.get());
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, &Call::Move);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, call.get());
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
    if (r.method == "HEAD") {
        curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
    } else if (r.method == "POST") {
        curl_easy_setopt(handle, CURLOPT_POST, 1L);
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(r.body.size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, r.body.data());
    }
    for (const auto& [name, value] : r.headers) {
        // A line break would start a header of its own.
        if ((name + value).find_first_of("\r\n") != std::string::npos) continue;
        call->headers = curl_slist_append(call->headers, (name + ": " + value).c_str());
    }
    // No second round trip to ask whether a longer body is welcome.
    call->headers = curl_slist_append(call->headers, "Expect:");
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, call->headers);
    curl_multi_add_handle(_multi, handle);

    const uint64_t id = call->id;
    _calls.push_back(std::move(call));
    return id;
}

void HttpClient::Abort(uint64_t request) {
    for (const auto& call : _calls) {
        if (call->id == request) call->isAborted = true;
    }
}

void HttpClient::Wait(int milliseconds) { curl_multi_poll(_multi, nullptr, 0, milliseconds, nullptr); }

void HttpClient::Finish(Call& call, HttpReply reply) {
    const auto found = std::ranges::find_if(_calls, [&](const auto& c) { return c.get() == &call; });
    const std::unique_ptr<Call> ended = std::move(*found);
    _calls.erase(found);
    curl_multi_remove_handle(_multi, ended->handle);
    if (ended->done) Guard("end of a request", [&] { ended->done(reply); });
}

void HttpClient::Poll() {
    if (_calls.empty()) return;
    const uint64_t lastId = _lastId;  // what the callbacks send waits for the next frame
    int running = 0;
    curl_multi_perform(_multi, &running);

    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(_multi, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        const auto call =
            std::ranges::find_if(_calls, [&](const auto& c) { return c->handle == message->easy_handle; });
        if (call == _calls.end() || (*call)->isAborted) continue;
        HttpReply reply;
        if (message->data.result == CURLE_OK) {
            long status = 0;
            curl_easy_getinfo(message->easy_handle, CURLINFO_RESPONSE_CODE, &status);
            reply.status = static_cast<int>(status);
            reply.body = std::move((*call)->body);
        } else {
            reply.end = HttpEnd::Error;
            reply.error = (*call)->isTooLong  ? "the reply is too long"
                          : (*call)->error[0] ? (*call)->error
                                              : curl_easy_strerror(message->data.result);
        }
        Finish(**call, std::move(reply));
    }

    const Steady::time_point now = Steady::now();
    for (size_t i = 0; i < _calls.size();) {
        Call& call = *_calls[i];
        if (call.id <= lastId && call.isAborted) {
            Finish(call, {HttpEnd::Aborted, 0, {}, "aborted"});
        } else if (call.id <= lastId && call.IsLate(now)) {
            Finish(call, {HttpEnd::TimedOut, 0, {}, "timed out"});
        } else {
            if (call.progress && call.moved > 0) call.progress(call.received, call.expected);
            ++i;
            continue;
        }
        i = 0;  // the callback may have changed the list
    }
}

}  // namespace vantrel
