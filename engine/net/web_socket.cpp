#include "engine/net/web_socket.h"

#include <algorithm>
#include <boost/asio.hpp>
#include <boost/asio/experimental/awaitable_operators.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/beast.hpp>
#include <boost/beast/ssl.hpp>
#include <deque>
#include <string_view>
#include <utility>

namespace vantrel {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using asio::use_awaitable;
using namespace asio::experimental::awaitable_operators;

namespace {

using Plain = websocket::stream<beast::tcp_stream>;
using Secure = websocket::stream<beast::ssl_stream<beast::tcp_stream>>;

constexpr std::chrono::seconds ConnectTime{15}, SilenceTime{60};

/// Never destroyed: a name may still be looked up while the program ends, and nobody waits for that.
asio::io_context& Network() {
    static auto* const network = new asio::io_context;
    return *network;
}

void Poll() {
    Network().restart();  // it stops whenever it has nothing to do
    Network().poll();
}

/// Believes the servers that the system believes.
asio::ssl::context& Trust() {
    static auto* const trust = [] {
        auto* context = new asio::ssl::context(asio::ssl::context::tls_client);
        context->set_default_verify_paths();
        context->set_verify_mode(asio::ssl::verify_peer);
        return context;
    }();
    return *trust;
}

struct Address {
    bool isSecure = false;
    std::string host, port, target;
};

/// Of "wss://host:port/target", where port and target may be missing. No host for anything else.
Address Parse(std::string_view url) {
    const std::string_view mark = "://", scheme = url.substr(0, url.find(mark));
    const bool isSecure = scheme == "wss" || scheme == "https";
    if (!isSecure && scheme != "ws" && scheme != "http") return {};
    url.remove_prefix(std::min(scheme.size() + mark.size(), url.size()));
    const std::string_view host = url.substr(0, url.find_first_of(":/?"));
    url.remove_prefix(host.size());
    std::string port = isSecure ? "443" : "80";
    if (url.starts_with(':')) {
        const size_t end = std::min(url.find_first_not_of("0123456789", 1), url.size());
        port = url.substr(1, end - 1);
        url.remove_prefix(end);
    }
    const std::string target(url);
    return {.isSecure = isSecure,
            .host = std::string(host),
            .port = port,
            .target = target.starts_with('/') ? target : '/' + target};
}

}  // namespace

struct WebSocket::State {
    std::vector<Message> received;
    std::deque<Message> toSend;
    bool isOpen = false, isOver = false;
    std::string fault;
    asio::steady_timer rest{Network(), asio::steady_timer::time_point::max()};  ///< `Send` cuts it short
    asio::cancellation_signal leave;

    template <class Stream>
    static asio::awaitable<void> Run(std::shared_ptr<State> self, Stream stream, Address address) {
        try {
            co_await Connect(stream, address);
            self->isOpen = true;
            co_await (self->Listen(stream) && self->Speak(stream));  // until one of them fails
        } catch (const asio::multiple_exceptions&) {
            self->fault = "the line has ended";
        } catch (const boost::system::system_error& end) {
            self->fault = end.code().message();
        }
        self->isOpen = false;
        self->isOver = true;
    }

    template <class Stream>
    static asio::awaitable<void> Connect(Stream& stream, const Address& address) {
        asio::ip::tcp::resolver resolver(Network());
        const auto places = co_await resolver.async_resolve(address.host, address.port, use_awaitable);
        auto& line = beast::get_lowest_layer(stream);
        line.expires_after(ConnectTime);
        co_await line.async_connect(places, use_awaitable);
        if constexpr (std::is_same_v<Stream, Secure>) {
            auto& tls = stream.next_layer();
            SSL_set_tlsext_host_name(tls.native_handle(), address.host.c_str());
            tls.set_verify_callback(asio::ssl::host_name_verification(address.host));
            co_await tls.async_handshake(asio::ssl::stream_base::client, use_awaitable);
        }
        line.expires_never();
        stream.set_option(websocket::stream_base::timeout{ConnectTime, SilenceTime, true});
        stream.read_message_max(MaxMessageBytes);
        co_await stream.async_handshake(address.host + ":" + address.port, address.target, use_awaitable);
    }

    template <class Stream>
    asio::awaitable<void> Listen(Stream& stream) {
        for (beast::flat_buffer bytes;; bytes.clear()) {
            co_await stream.async_read(bytes, use_awaitable);
            received.push_back({beast::buffers_to_string(bytes.data()), stream.got_binary()});
        }
    }

    template <class Stream>
    asio::awaitable<void> Speak(Stream& stream) {
        for (;;) {
            while (!toSend.empty()) {
                const Message message = std::move(toSend.front());
                toSend.pop_front();
                stream.binary(message.isBinary);
                co_await stream.async_write(asio::buffer(message.data), use_awaitable);
            }
            co_await rest.async_wait(asio::as_tuple(use_awaitable));
        }
    }
};

WebSocket::WebSocket(const std::string& url) : _state(std::make_shared<State>()) {
    const Address address = Parse(url);
    const auto start = [&](auto stream) {
        asio::co_spawn(Network(), State::Run(_state, std::move(stream), address),
                       asio::bind_cancellation_slot(_state->leave.slot(), asio::detached));
    };
    address.isSecure ? start(Secure(Network(), Trust())) : start(Plain(Network()));
}

WebSocket::~WebSocket() {
    _state->leave.emit(asio::cancellation_type::terminal);
    Poll();
}

std::vector<WebSocket::Message> WebSocket::Receive() {
    Poll();
    return std::exchange(_state->received, {});
}

void WebSocket::Send(std::string data, bool isBinary) {
    _state->toSend.push_back({std::move(data), isBinary});
    _state->rest.cancel();
}

bool WebSocket::IsOpen() const { return _state->isOpen; }

bool WebSocket::IsOver() const { return _state->isOver; }

const std::string& WebSocket::Fault() const { return _state->fault; }

}  // namespace vantrel
