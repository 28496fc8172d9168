#include "standin/small_http_server.h"

#include <boost/asio.hpp>
#include <boost/asio/experimental/awaitable_operators.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <chrono>
#include <thread>
#include <utility>

#include "engine/base/lower_case.h"
#include "standin/late_answer.h"
#include "standin/schedule.h"

namespace vantrel {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::use_awaitable;
using asio::ip::tcp;
using asio::ip::udp;
using namespace asio::experimental::awaitable_operators;

namespace {

constexpr size_t MaxRequestBytes = 16u << 20;

/// How many connections are served at once; others wait. Each takes a file descriptor, and without any left
/// the game could not even save.
constexpr int MaxConnections = 64;
/// How long a connection may take to bring the next request, or to take an answer.
constexpr std::chrono::seconds Timeout{10};

SmallHttpServer::Request RequestFrom(http::request<http::string_body> message) {
    SmallHttpServer::Request request{
        .method = message.method_string(), .path = message.target(), .headers = {}, .body = {}};
    for (const auto& field : message) request.headers[LowerCase(field.name_string())] = field.value();
    request.body = std::move(message.body());
    return request;
}

/// An SNTP packet: 48 bytes, with the seconds since 1900 near their end.
std::string SntpReply() {
    const uint64_t since1900 = static_cast<uint64_t>(NowMs() / 1000) + 2'208'988'800;
    std::string answer(48, '\0');
    answer[0] = 0x24;
    for (size_t i = 0; i < 4; ++i) answer[40 + i] = static_cast<char>(since1900 >> (24 - 8 * i));
    return answer;
}

}  // namespace

struct SmallHttpServer::Impl {
    Answer answer;
    Welcome welcome;
    const std::string key;
    asio::io_context network{1};
    tcp::acceptor acceptor{network, {asio::ip::address_v4::loopback(), 0}};
    udp::socket timeSocket{network, {asio::ip::address_v4::loopback(), 0}};
    std::thread thread;

    asio::awaitable<void> Accept() {
        for (asio::steady_timer pause(network);;) {
            auto [error, socket] = co_await acceptor.async_accept(asio::as_tuple(use_awaitable));
            if (error) {
                pause.expires_after(std::chrono::seconds(1));
                co_await pause.async_wait(use_awaitable);
                continue;
            }
            try {
                co_await Serve(beast::tcp_stream(std::move(socket)));
            } catch (const std::exception&) {  // the connection has ended
            }
        }
    }

    asio::awaitable<void> Serve(beast::tcp_stream stream) {
        for (beast::flat_buffer bytes;;) {
            http::request_parser<http::string_body> parser;
            parser.body_limit(MaxRequestBytes);
            stream.expires_after(Timeout);
            co_await http::async_read_header(stream, bytes, parser, use_awaitable);
            if (beast::iequals(parser.get()[http::field::upgrade], "websocket"))
                co_return co_await ServeWebSocket(std::move(stream), parser.release());
            const bool isStranger = !parser.get().target().starts_with(key);
            if (!isStranger) co_await http::async_read(stream, bytes, parser, use_awaitable);

            const Reply reply = answer(RequestFrom(parser.release()));
            if (reply.delayMs > 0)  // or until the peer closes the connection
                co_await (Delay(reply.delayMs) ||
                          stream.socket().async_wait(tcp::socket::wait_read, use_awaitable));
            http::response<http::string_body> message(static_cast<http::status>(reply.status), 11);
            message.content_length(reply.body.size());
            message.body() = reply.isTruncated ? reply.body.substr(0, reply.body.size() / 2) : reply.body;
            message.keep_alive(!isStranger);
            stream.expires_after(Timeout);
            co_await http::async_write(stream, message, use_awaitable);
            if (reply.isTruncated || isStranger) co_return;
        }
    }

    asio::awaitable<void> Delay(int milliseconds) {
        const LateAnswer answer(milliseconds);
        for (asio::steady_timer pause(network); !answer.IsDue();) {
            pause.expires_after(std::chrono::milliseconds(1));
            co_await pause.async_wait(use_awaitable);
        }
    }

    asio::awaitable<void> ServeWebSocket(beast::tcp_stream stream, http::request<http::string_body> request) {
        const std::unique_ptr<Peer> peer = welcome ? welcome(RequestFrom(request)) : nullptr;
        if (!peer) {
            http::response<http::empty_body> refusal(http::status::unauthorized, 11);
            refusal.prepare_payload();
            co_await http::async_write(stream, refusal, use_awaitable);
            co_return;
        }
        http::response<http::empty_body> response(http::status::switching_protocols, 11);
        response.set(http::field::upgrade, "websocket");
        response.set(http::field::connection, "Upgrade");
        response.set(http::field::sec_websocket_accept,
                     WebSocketCodec::AcceptKey(std::string(request[http::field::sec_websocket_key])));
        co_await http::async_write(stream, response, use_awaitable);
        stream.expires_never();
        Session session{.peer = *peer, .stream = std::move(stream), .pause = asio::steady_timer(network)};
        co_await (session.ReadLoop() && session.WriteLoop());
    }

    struct Session {
        Peer& peer;
        beast::tcp_stream stream;
        asio::steady_timer pause;  ///< cancelled when there is something to send
        WebSocketCodec codec{WebSocketCodec::Side::Server};

        asio::awaitable<void> ReadLoop() {
            for (char bytes[16384]; !codec.IsOver(); pause.cancel()) {
                const size_t count = co_await stream.async_read_some(asio::buffer(bytes), use_awaitable);
                codec.Receive({bytes, count});
                for (const Message& message : codec.TakeMessages()) {
                    if (!codec.IsOver() && !peer.Receive(message)) codec.Close(1008);
                }
            }
        }

        asio::awaitable<void> WriteLoop() {
            for (;;) {
                const bool isOver = codec.IsOver();
                if (!isOver) {
                    for (const Message& message : peer.TakeMessages()) codec.Send(message);
                }
                const std::string bytes = codec.TakeBytesToSend();
                co_await asio::async_write(stream.socket(), asio::buffer(bytes), use_awaitable);
                if (isOver) break;
                pause.expires_after(std::chrono::seconds(1));
                co_await pause.async_wait(asio::as_tuple(use_awaitable));
            }
        }
    };

    asio::awaitable<void> ServeSntp() {
        for (char question[64];;) {
            udp::endpoint from;
            const auto [error, size] = co_await timeSocket.async_receive_from(asio::buffer(question), from,
                                                                              asio::as_tuple(use_awaitable));
            if (error || size < 48) continue;
            co_await timeSocket.async_send_to(asio::buffer(SntpReply()), from, asio::as_tuple(use_awaitable));
        }
    }
};

std::string_view SmallHttpServer::Request::Token() const {
    constexpr std::string_view scheme = "Bearer ";
    const auto header = headers.find("authorization");
    if (header == headers.end() || !header->second.starts_with(scheme)) return {};
    return std::string_view(header->second).substr(scheme.size());
}

SmallHttpServer::SmallHttpServer(Answer answer, Welcome welcome, std::string key)
    : _impl(new Impl{.answer = std::move(answer), .welcome = std::move(welcome), .key = std::move(key)}) {
    for (int i = 0; i < MaxConnections; ++i) asio::co_spawn(_impl->network, _impl->Accept(), asio::detached);
    asio::co_spawn(_impl->network, _impl->ServeSntp(), asio::detached);
    _impl->thread = std::thread([impl = _impl.get()] { impl->network.run(); });
}

SmallHttpServer::~SmallHttpServer() {
    _impl->network.stop();
    _impl->thread.join();
}

int SmallHttpServer::Port() const { return _impl->acceptor.local_endpoint().port(); }

int SmallHttpServer::TimePort() const { return _impl->timeSocket.local_endpoint().port(); }

}  // namespace vantrel
