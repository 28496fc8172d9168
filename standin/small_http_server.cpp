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

constexpr size_t LargestRequest = 16u << 20;

/// How many connections are served at once; others wait. Each takes one of the files that the game may have
/// open, and without any left the game could not even save.
constexpr int MostLines = 64;
/// How long a connection may take to bring the next request, or to take an answer.
constexpr std::chrono::seconds Patience{10};

SmallHttpServer::Request RequestFrom(http::request<http::string_body> message) {
    SmallHttpServer::Request request{
        .method = message.method_string(), .path = message.target(), .headers = {}, .body = {}};
    for (const auto& field : message) request.headers[LowerCase(field.name_string())] = field.value();
    request.body = std::move(message.body());
    return request;
}

/// As time servers do: 48 bytes, with the seconds since 1900 near their end.
std::string TimeOfDay() {
    const uint64_t since1900 = static_cast<uint64_t>(NowMs() / 1000) + 2'208'988'800;
    std::string answer(48, '\0');
    answer[0] = 0x24;
    for (size_t i = 0; i < 4; ++i) answer[40 + i] = static_cast<char>(since1900 >> (24 - 8 * i));
    return answer;
}

}  // namespace

struct SmallHttpServer::Lines {
    Answer answer;
    Welcome welcome;
    const std::string key;
    asio::io_context network{1};
    tcp::acceptor door{network, {asio::ip::address_v4::loopback(), 0}};
    udp::socket clock{network, {asio::ip::address_v4::loopback(), 0}};
    std::thread thread;

    asio::awaitable<void> LetIn() {
        for (asio::steady_timer pause(network);;) {
            auto [error, socket] = co_await door.async_accept(asio::as_tuple(use_awaitable));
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

    asio::awaitable<void> Serve(beast::tcp_stream line) {
        for (beast::flat_buffer bytes;;) {
            http::request_parser<http::string_body> parser;
            parser.body_limit(LargestRequest);
            line.expires_after(Patience);
            co_await http::async_read_header(line, bytes, parser, use_awaitable);
            if (beast::iequals(parser.get()[http::field::upgrade], "websocket"))
                co_return co_await Host(std::move(line), parser.release());
            const bool isStranger = !parser.get().target().starts_with(key);
            if (!isStranger) co_await http::async_read(line, bytes, parser, use_awaitable);

            const Reply reply = answer(RequestFrom(parser.release()));
            if (reply.delayMs > 0)  // or until the other side hangs up
                co_await (Hold(reply.delayMs) ||
                          line.socket().async_wait(tcp::socket::wait_read, use_awaitable));
            http::response<http::string_body> message(static_cast<http::status>(reply.status), 11);
            message.content_length(reply.body.size());
            message.body() = reply.isCut ? reply.body.substr(0, reply.body.size() / 2) : reply.body;
            message.keep_alive(!isStranger);
            line.expires_after(Patience);
            co_await http::async_write(line, message, use_awaitable);
            if (reply.isCut || isStranger) co_return;
        }
    }

    asio::awaitable<void> Hold(int milliseconds) {
        const LateAnswer answer(milliseconds);
        for (asio::steady_timer pause(network); !answer.IsDue();) {
            pause.expires_after(std::chrono::milliseconds(1));
            co_await pause.async_wait(use_awaitable);
        }
    }

    asio::awaitable<void> Host(beast::tcp_stream line, http::request<http::string_body> opening) {
        const std::unique_ptr<Visitor> visitor = welcome ? welcome(RequestFrom(opening)) : nullptr;
        if (!visitor) {
            http::response<http::empty_body> refusal(http::status::unauthorized, 11);
            refusal.prepare_payload();
            co_await http::async_write(line, refusal, use_awaitable);
            co_return;
        }
        http::response<http::empty_body> greeting(http::status::switching_protocols, 11);
        greeting.set(http::field::upgrade, "websocket");
        greeting.set(http::field::connection, "Upgrade");
        greeting.set(http::field::sec_websocket_accept,
                     WebSocketCodec::AcceptKey(std::string(opening[http::field::sec_websocket_key])));
        co_await http::async_write(line, greeting, use_awaitable);
        line.expires_never();
        Talk talk{.visitor = *visitor, .line = std::move(line), .pause = asio::steady_timer(network)};
        co_await (talk.Listen() && talk.Speak());
    }

    struct Talk {
        Visitor& visitor;
        beast::tcp_stream line;
        asio::steady_timer pause;  ///< cut short when there is something to say
        WebSocketCodec words{WebSocketCodec::Side::Server};

        asio::awaitable<void> Listen() {
            for (char bytes[16384]; !words.IsOver(); pause.cancel()) {
                const size_t count = co_await line.async_read_some(asio::buffer(bytes), use_awaitable);
                words.Receive({bytes, count});
                for (const Message& message : words.TakeMessages()) {
                    if (!words.IsOver() && !visitor.Hear(message)) words.Close(1008);
                }
            }
        }

        asio::awaitable<void> Speak() {
            for (;;) {
                const bool isOver = words.IsOver();
                if (!isOver) {
                    for (const Message& message : visitor.Tell()) words.Send(message);
                }
                const std::string bytes = words.TakeBytesToSend();
                co_await asio::async_write(line.socket(), asio::buffer(bytes), use_awaitable);
                if (isOver) break;
                pause.expires_after(std::chrono::seconds(1));
                co_await pause.async_wait(asio::as_tuple(use_awaitable));
            }
        }
    };

    asio::awaitable<void> TellTheTime() {
        for (char question[64];;) {
            udp::endpoint from;
            const auto [error, size] = co_await clock.async_receive_from(asio::buffer(question), from,
                                                                         asio::as_tuple(use_awaitable));
            if (error || size < 48) continue;
            co_await clock.async_send_to(asio::buffer(TimeOfDay()), from, asio::as_tuple(use_awaitable));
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
    : _lines(new Lines{.answer = std::move(answer), .welcome = std::move(welcome), .key = std::move(key)}) {
    for (int line = 0; line < MostLines; ++line)
        asio::co_spawn(_lines->network, _lines->LetIn(), asio::detached);
    asio::co_spawn(_lines->network, _lines->TellTheTime(), asio::detached);
    _lines->thread = std::thread([lines = _lines.get()] { lines->network.run(); });
}

SmallHttpServer::~SmallHttpServer() {
    _lines->network.stop();
    _lines->thread.join();
}

int SmallHttpServer::Port() const { return _lines->door.local_endpoint().port(); }

int SmallHttpServer::TimePort() const { return _lines->clock.local_endpoint().port(); }

}  // namespace vantrel
