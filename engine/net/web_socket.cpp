#include "engine/net/web_socket.h"

#include <curl/curl.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <chrono>

#include "engine/base/lower_case.h"
#include "engine/net/curl_options.h"

namespace vantrel {

namespace {

using Steady = std::chrono::steady_clock;

constexpr long ConnectSeconds = 15;
constexpr std::chrono::seconds PingTimeout{60};
constexpr size_t MaxHandshakeBytes = 16u << 10;

std::string RandomKey() {
    unsigned char bytes[16], key[32];
    RAND_bytes(bytes, sizeof bytes);
    const int length = EVP_EncodeBlock(key, bytes, sizeof bytes);
    return {reinterpret_cast<const char*>(key), static_cast<size_t>(length)};
}

std::string PartOf(CURLU* url, CURLUPart part) {
    char* text = nullptr;
    if (curl_url_get(url, part, &text, CURLU_DEFAULT_PORT) != CURLUE_OK) return {};
    std::string found = text;
    curl_free(text);
    return found;
}

/// The answer's header of that name, which is given in lower case.
std::string HeaderOf(const std::string& answer, const std::string& name) {
    const size_t at = LowerCase(answer).find("\r\n" + name + ":");
    if (at == std::string::npos) return {};
    const size_t begin = std::min(answer.find_first_not_of(" \t", at + name.size() + 3), answer.size());
    return answer.substr(begin, answer.find_first_of(" \t\r", begin) - begin);
}

}  // namespace

/// libcurl makes the connection, with its proxies and certificates. The handshake and the frames are our own.
struct WebSocket::State {
    enum class Stage { Connecting, Handshake, Open, Over };

    explicit State(const std::string& url) {
        curl_url_set(address, CURLUPART_URL, (url.starts_with("ws") ? "http" + url.substr(2) : url).c_str(),
                     0);
        const std::string query = PartOf(address, CURLUPART_QUERY);
        toSend = "GET " + PartOf(address, CURLUPART_PATH) + (query.empty() ? "" : "?" + query) +
                 " HTTP/1.1\r\nHost: " + PartOf(address, CURLUPART_HOST) + ":" +
                 PartOf(address, CURLUPART_PORT) +
                 "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\n"
                 "Sec-WebSocket-Key: " +
                 key + "\r\n\r\n";
        curl_easy_setopt(curl, CURLOPT_CURLU, address);
        curl_easy_setopt(curl, CURLOPT_CONNECT_ONLY, 1L);
        curl_easy_setopt(curl, CURLOPT_HTTPPROXYTUNNEL, 1L);  // a proxy would read the handshake as its own
        // Most servers choose a newer version if it is offered, and this handshake does not exist there.
        curl_easy_setopt(curl, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
        curl_easy_setopt(curl, CURLOPT_CONNECTTIMEOUT, ConnectSeconds);
        SetCurlOptions(curl, url);
        curl_multi_add_handle(multi, curl);
    }
    ~State() {
        if (stage == Stage::Open) {
            codec.Close(1000);
            Write();
        }
        curl_multi_remove_handle(multi, curl);
        curl_easy_cleanup(curl);
        curl_multi_cleanup(multi);
        curl_url_cleanup(address);
    }

    void End(std::string why) {
        stage = Stage::Over;
        fault = std::move(why);
    }

    void Poll() {
        if (stage == Stage::Over) return;
        if (stage == Stage::Connecting) Connect();
        if (stage == Stage::Connecting || stage == Stage::Over) return;
        Read();
        Write();
        // Its reason counts, even if the peer has closed the connection right after it.
        if (codec.IsOver()) return End(codec.Fault());
        if (stage == Stage::Over) return;
        const auto silence = Steady::now() - lastReceived;
        if (silence > PingTimeout) return End(stage == Stage::Open ? "ping timeout" : "handshake timeout");
        if (silence > PingTimeout / 2 && stage == Stage::Open && !std::exchange(hasPinged, true))
            codec.Ping();
    }

    void Connect() {
        int running = 0, left = 0;
        curl_multi_perform(multi, &running);
        const CURLMsg* news = curl_multi_info_read(multi, &left);
        if (!news) return;
        if (news->data.result != CURLE_OK) return End(curl_easy_strerror(news->data.result));
        stage = Stage::Handshake;
        lastReceived = Steady::now();
    }

    void Read() {
        char bytes[16384];
        constexpr int mostAtOnce = 64;  // a peer that sends without end does not stop the game
        size_t count = 0;
        for (int i = 0; i < mostAtOnce && stage != Stage::Over && !codec.IsOver(); ++i) {
            const CURLcode result = curl_easy_recv(curl, bytes, sizeof bytes, &count);
            if (result == CURLE_AGAIN) return;
            if (result != CURLE_OK) return End(curl_easy_strerror(result));
            if (count == 0) return End("connection closed by peer");
            lastReceived = Steady::now();
            hasPinged = false;
            if (stage == Stage::Open)
                codec.Receive({bytes, count});
            else
                ReadHandshake({bytes, count});
        }
    }

    /// Reads the server's half of the handshake. Whatever follows it belongs to frames already.
    void ReadHandshake(std::string_view bytes) {
        handshake += bytes;
        const size_t end = handshake.find("\r\n\r\n");
        if (end == std::string::npos) {
            if (handshake.size() > MaxHandshakeBytes) End("handshake failed: response too long");
            return;
        }
        const std::string answer = handshake.substr(0, end);
        if (!answer.starts_with("HTTP/1.1 101"))
            return End("handshake failed: " + answer.substr(0, answer.find("\r\n")));
        if (HeaderOf(answer, "sec-websocket-accept") != WebSocketCodec::AcceptKey(key))
            return End("handshake failed: wrong Sec-WebSocket-Accept");
        stage = Stage::Open;
        codec.Receive(std::string_view(handshake).substr(end + 4));
    }

    void Write() {
        if (stage == Stage::Open) toSend += codec.TakeBytesToSend();
        for (size_t sent = 0; !toSend.empty(); toSend.erase(0, sent)) {
            const CURLcode result = curl_easy_send(curl, toSend.data(), toSend.size(), &sent);
            if (result == CURLE_AGAIN) return;
            if (result != CURLE_OK) return End(curl_easy_strerror(result));
        }
    }

    CURLU* const address = curl_url();
    CURLM* const multi = curl_multi_init();
    CURL* const curl = curl_easy_init();
    const std::string key = RandomKey();
    Stage stage = Stage::Connecting;
    std::string toSend, handshake, fault;
    WebSocketCodec codec{WebSocketCodec::Side::Client};
    Steady::time_point lastReceived;
    bool hasPinged = false;
};

WebSocket::WebSocket(const std::string& url) : _state(std::make_unique<State>(url)) {}

WebSocket::~WebSocket() = default;

std::vector<WebSocket::Message> WebSocket::Receive() {
    _state->Poll();
    return _state->codec.TakeMessages();
}

void WebSocket::Send(std::string data, bool isBinary) { _state->codec.Send({std::move(data), isBinary}); }

bool WebSocket::IsOpen() const { return _state->stage == State::Stage::Open; }

bool WebSocket::IsOver() const { return _state->stage == State::Stage::Over; }

const std::string& WebSocket::Fault() const { return _state->fault; }

}  // namespace vantrel
