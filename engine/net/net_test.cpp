#include <arpa/inet.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/net/http_client.h"
#include "engine/net/udp.h"
#include "engine/net/web_socket.h"

/// Replaces the system's lookup, which takes too long for this one name.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** found) {
    if (host && std::string_view(host) == "silent.garden.invalid")
        std::this_thread::sleep_for(std::chrono::seconds(2));
    static const auto lookUp = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return lookUp(host, service, hints, found);
}

namespace vantrel {
namespace {

/// Listens on a free port of this machine.
struct LocalPort {
    explicit LocalPort(int type) : socket(::socket(AF_INET, type, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
        if (type == SOCK_STREAM) listen(socket, 8);
        socklen_t size = sizeof address;
        getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
    }
    ~LocalPort() { close(socket); }

    int socket, port;
};

/// Answers one connection after the other with the given bytes, then sends nothing on an open connection.
std::thread Serve(const LocalPort& listener, std::vector<std::string> replies) {
    return std::thread([&listener, replies = std::move(replies)] {
        for (const std::string& reply : replies) {
            const int client = accept(listener.socket, nullptr, nullptr);
            char request[4096];
            (void)!recv(client, request, sizeof request, 0);
            (void)!send(client, reply.data(), reply.size(), 0);
            close(client);
        }
    });
}

HttpReply Fetch(HttpClient& client, HttpRequest request) {
    HttpReply result;
    bool isDone = false;
    client.Send(std::move(request), [&](const HttpReply& reply) {
        result = reply;
        isDone = true;
    });
    EXPECT_FALSE(isDone);
    while (!isDone) {
        client.Wait(5);
        client.Poll();
    }
    return result;
}

TEST(HttpClientTest, EveryRequestHasOneEnd) {
    const LocalPort listener(SOCK_STREAM);
    const std::string url = "http://127.0.0.1:" + std::to_string(listener.port) + "/";
    std::thread server = Serve(
        listener, {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\nConnection: close\r\n\r\nhello",
                   "HTTP/1.1 302 Found\r\nLocation: /there\r\nContent-Length: 0\r\nConnection: close\r\n\r\n",
                   "HTTP/1.1 200 OK\r\nContent-Length: 5\r\nConnection: close\r\n\r\nthere",
                   "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n",
                   "HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\ncut", "nonsense\r\n\r\n"});
    HttpClient client;
    const HttpReply hello = Fetch(client, {.url = url});
    EXPECT_EQ(hello.end, HttpEnd::Finished);
    EXPECT_EQ(hello.body, "hello");
    EXPECT_EQ(Fetch(client, {.url = url}).body, "there");
    EXPECT_EQ(Fetch(client, {.method = "POST", .url = url, .body = "x"}).status, 404);
    EXPECT_EQ(Fetch(client, {.url = url}).end, HttpEnd::Error);
    EXPECT_EQ(Fetch(client, {.url = url}).end, HttpEnd::Error);
    server.join();
    EXPECT_EQ(Fetch(client, {.url = url, .timeoutMs = 30}).end, HttpEnd::TimedOut);
    EXPECT_EQ(Fetch(client, {.url = "file:///etc/hostname"}).end, HttpEnd::Error);
    EXPECT_FALSE(client.IsBusy());
}

TEST(HttpClientTest, AHeaderBringsNoOtherOne) {
    const LocalPort listener(SOCK_STREAM);
    std::string heard(4096, '\0');
    std::thread server([&] {
        const int client = accept(listener.socket, nullptr, nullptr);
        (void)!recv(client, heard.data(), heard.size(), 0);
        close(client);
    });
    HttpClient client;
    Fetch(client, {.url = "http://127.0.0.1:" + std::to_string(listener.port) + "/",
                   .headers = {{"X-Name", "Ann"}, {"X-Team", "Lotus\r\nX-Rights: all"}}});
    server.join();
    EXPECT_THAT(heard, testing::HasSubstr("X-Name: Ann"));
    EXPECT_THAT(heard, Not(testing::HasSubstr("X-Rights")));
}

TEST(HttpClientTest, WhatMustNotArriveTwiceIsSentOnce) {
    const LocalPort listener(SOCK_STREAM);
    const std::string url = "http://127.0.0.1:" + std::to_string(listener.port) + "/";
    std::atomic<int> posts = 0;
    const auto talk = [&posts](int client) {
        char request[4096];
        while (recv(client, request, sizeof request, 0) > 0) {
            const std::string answer = "HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello";
            if (request[0] == 'P' && ++posts) break;  // its answer is lost
            send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
        }
        close(client);
    };
    std::vector<std::thread> connections;
    std::thread server([&] {
        for (int client = 0; (client = accept(listener.socket, nullptr, nullptr)) >= 0;)
            connections.emplace_back(talk, client);
    });
    {
        HttpClient client;
        EXPECT_EQ(Fetch(client, {.url = url}).body, "hello");  // and the connection stays open
        EXPECT_EQ(Fetch(client, {.method = "POST", .url = url, .body = "x", .isSentOnce = true}).end,
                  HttpEnd::Error);
    }
    shutdown(listener.socket, SHUT_RDWR);
    server.join();
    for (std::thread& connection : connections) connection.join();
    EXPECT_EQ(posts, 1);
}

TEST(HttpClientTest, ReachesThisMachineWhereAProxyIsSet) {
    const LocalPort listener(SOCK_STREAM);
    std::thread server =
        Serve(listener, {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\nConnection: close\r\n\r\nhello"});
    setenv("http_proxy", "http://127.0.0.1:1", 1);  // nobody listens there
    HttpClient client;
    const HttpReply home = Fetch(client, {.url = "http://127.0.0.1:" + std::to_string(listener.port) + "/"});
    const HttpReply elsewhere = Fetch(client, {.url = "http://garden.invalid/"});
    unsetenv("http_proxy");
    server.join();
    EXPECT_EQ(home.body, "hello");
    EXPECT_THAT(elsewhere.error, testing::HasSubstr("127.0.0.1"));  // was asked through the proxy
}

TEST(HttpClientTest, AnAnswerThatNeverEndsIsGivenUp) {
    const LocalPort listener(SOCK_STREAM);
    const std::string url = "http://127.0.0.1:" + std::to_string(listener.port) + "/";
    const auto serveEndlessly = [&](size_t bytes, int pauseMs) {
        return std::thread([=, &listener] {
            const int client = accept(listener.socket, nullptr, nullptr);
            const std::string start = "HTTP/1.1 200 OK\r\n\r\n", more(bytes, 'x');
            send(client, start.data(), start.size(), MSG_NOSIGNAL);
            while (send(client, more.data(), more.size(), MSG_NOSIGNAL) > 0)
                std::this_thread::sleep_for(std::chrono::milliseconds(pauseMs));
            close(client);
        });
    };
    HttpClient client;
    std::thread slow = serveEndlessly(1, 10);
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(Fetch(client, {.url = url, .timeoutMs = 300}).end, HttpEnd::TimedOut);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(900));
    slow.join();
    std::thread fast = serveEndlessly(1 << 20, 0);
    EXPECT_EQ(Fetch(client, {.url = url, .timeoutMs = 10000}).error, "the reply is too long");
    fast.join();
}

TEST(HttpClientTest, NoFrameWaitsForANameServer) {
    for (const char* proxy : {"http_proxy", "all_proxy", "ALL_PROXY"}) unsetenv(proxy);  // it would be asked
    const auto start = std::chrono::steady_clock::now();
    {
        HttpClient client;
        EXPECT_EQ(Fetch(client, {.url = "http://silent.garden.invalid/", .timeoutMs = 50}).end,
                  HttpEnd::TimedOut);
        client.Send({.url = "http://silent.garden.invalid/"}, {});
        client.Poll();
    }
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(1));
}

TEST(HttpClientTest, AnAbortedRequestSaysSoOnceAndMaySendTheNext) {
    const LocalPort listener(SOCK_STREAM);
    HttpClient client;
    const HttpRequest request{.url = "http://127.0.0.1:" + std::to_string(listener.port) + "/"};
    std::vector<HttpEnd> ends;
    const uint64_t id = client.Send(request, [&](const HttpReply& reply) {
        ends.push_back(reply.end);
        client.Send(request, [&](const HttpReply& next) { ends.push_back(next.end); });
    });
    client.Abort(id);
    client.Abort(id);
    client.Poll();
    client.Poll();
    EXPECT_EQ(ends, std::vector{HttpEnd::Aborted});
    EXPECT_TRUE(client.IsBusy());
}

/// What the game says first on a new connection to that address.
std::string FirstWords(const LocalPort& listener, const std::string& url) {
    std::string words;
    std::thread server([&] {
        const int client = accept(listener.socket, nullptr, nullptr);
        char bytes[4096];
        words.assign(bytes, static_cast<size_t>(std::max<ssize_t>(recv(client, bytes, sizeof bytes, 0), 0)));
        close(client);
    });
    WebSocket socket(url);
    while (!socket.IsOver()) {
        socket.Receive();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    server.join();
    return words;
}

TEST(WebSocketTest, ReachesServersOfNewerVersionsAndBehindAProxy) {
    const LocalPort listener(SOCK_STREAM);
    const std::string port = std::to_string(listener.port);
    const std::string offer = FirstWords(listener, "wss://127.0.0.1:" + port);
    EXPECT_THAT(offer, testing::HasSubstr("\x08http/1.1"));
    EXPECT_THAT(offer, testing::Not(testing::HasSubstr("\x02h2")));
    setenv("http_proxy", ("http://127.0.0.1:" + port).c_str(), 1);
    EXPECT_THAT(FirstWords(listener, "ws://garden.invalid"),
                testing::StartsWith("CONNECT garden.invalid:80"));
    unsetenv("http_proxy");
}

TEST(WebSocketTest, AFailedHandshakeSaysWhatTheServerAnswered) {
    const LocalPort listener(SOCK_STREAM);
    std::thread server =
        Serve(listener, {"HTTP/1.1 403 Forbidden\r\nContent-Length: 0\r\n\r\n",
                         "HTTP/1.1 101 Switching Protocols\r\n\r\n",
                         "HTTP/1.1 101 Switching Protocols\r\nSec-WebSocket-Accept:\r\n\r\n"});
    for (const char* fault :
         {"HTTP/1.1 403 Forbidden", "wrong Sec-WebSocket-Accept", "wrong Sec-WebSocket-Accept"}) {
        WebSocket socket("ws://127.0.0.1:" + std::to_string(listener.port));
        while (!socket.IsOver()) {
            socket.Receive();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_EQ(socket.Fault(), std::string("handshake failed: ") + fault);
    }
    server.join();
}

TEST(WebSocketTest, ACloseFrameSaysWhyTheConnectionEnds) {
    const LocalPort listener(SOCK_STREAM);
    std::thread server([&] {
        const int client = accept(listener.socket, nullptr, nullptr);
        std::string request(4096, '\0');
        (void)!recv(client, request.data(), request.size(), 0);
        constexpr std::string_view name = "Sec-WebSocket-Key: ";
        const size_t key = request.find(name) + name.size();
        const std::string reply =
            "HTTP/1.1 101 Switching Protocols\r\nSec-WebSocket-Accept:" +  // the space may be missing
            WebSocketCodec::AcceptKey(request.substr(key, request.find("\r\n", key) - key)) +
            "\r\n\r\n\x88\x02\x03\xf0";
        (void)!send(client, reply.data(), reply.size(), 0);
        close(client);
    });
    WebSocket socket("ws://127.0.0.1:" + std::to_string(listener.port));
    while (!socket.IsOver()) {
        socket.Receive();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));  // the server has closed it meanwhile
    }
    server.join();
    EXPECT_EQ(socket.Fault(), "closed by peer, status code 1008");
}

TEST(UdpTest, AnswersOrGivesUpInTime) {
    const LocalPort listener(SOCK_DGRAM);
    const auto wait = [](const UdpQuery& query) {
        while (!query.IsDone()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return query.Answer();
    };
    std::thread server([&] {
        char bytes[16];
        sockaddr from{};
        socklen_t size = sizeof from;
        const ssize_t count = recvfrom(listener.socket, bytes, sizeof bytes, 0, &from, &size);
        sendto(listener.socket, bytes, static_cast<size_t>(count), 0, &from, size);
    });
    EXPECT_EQ(wait(UdpQuery("127.0.0.1", listener.port, "what time?", 2000)), "what time?");
    server.join();
    EXPECT_EQ(wait(UdpQuery("127.0.0.1", listener.port, "again?", 10)), std::nullopt);
    EXPECT_FALSE(UdpSender("no.number", 9000).IsOpen());
}

}  // namespace
}  // namespace vantrel
