#include "standin/small_http_server.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <stdexcept>
#include <utility>

namespace vantrel {

namespace {

using Clock = std::chrono::steady_clock;
constexpr size_t LargestRequest = 16u << 20;

std::string Lower(std::string text) {
    std::transform(text.begin(), text.end(), text.begin(),
                   [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    return text;
}

const char* StatusText(int status) {
    switch (status) {
        case 200:
            return "OK";
        case 400:
            return "Bad Request";
        case 401:
            return "Unauthorized";
        case 404:
            return "Not Found";
        default:
            return "Internal Server Error";
    }
}

/// On a port that is free.
int Open(int kind) {
    const int opened = socket(AF_INET, kind | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    if (opened < 0 || bind(opened, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
        if (opened >= 0) close(opened);
        throw std::runtime_error("There is no free port for the game's own server.");
    }
    return opened;
}

int PortOf(int opened) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(opened, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

}  // namespace

struct SmallHttpServer::Connection {
    explicit Connection(int s) : socket(s) {}
    ~Connection() { close(socket); }

    int socket;
    std::string received;
    std::string answer;  ///< waits here until its time has come
    Clock::time_point due;
    bool endsWithAnswer = false;
};

SmallHttpServer::SmallHttpServer(Answer answer)
    : _answer(std::move(answer)), _listener(Open(SOCK_STREAM)), _timeSocket(Open(SOCK_DGRAM)) {
    listen(_listener, 16);
    _thread = std::thread([this] { Serve(); });
}

int SmallHttpServer::Port() const { return PortOf(_listener); }

int SmallHttpServer::TimePort() const { return PortOf(_timeSocket); }

SmallHttpServer::~SmallHttpServer() {
    _isEnding = true;
    _thread.join();
    close(_listener);
    close(_timeSocket);
}

void SmallHttpServer::Serve() {
    while (!_isEnding) {
        std::vector<pollfd> waiting{{_listener, POLLIN, 0}, {_timeSocket, POLLIN, 0}};
        for (const auto& connection : _connections) {
            // Who still waits for an answer is only watched for going away.
            waiting.push_back(
                {connection->socket, static_cast<short>(connection->answer.empty() ? POLLIN : 0), 0});
        }
        if (poll(waiting.data(), waiting.size(), 50) < 0) continue;
        for (size_t i = waiting.size() - 1; i >= 2; --i) {
            Connection& connection = *_connections[i - 2];
            const bool isOpen = (!waiting[i].revents || Read(connection)) && SendWhatIsDue(connection);
            if (!isOpen) _connections.erase(_connections.begin() + static_cast<std::ptrdiff_t>(i - 2));
        }
        if (waiting[1].revents) AnswerTime();
        if (waiting[0].revents) {
            const int socket = accept4(_listener, nullptr, nullptr, SOCK_CLOEXEC);
            if (socket >= 0) _connections.push_back(std::make_unique<Connection>(socket));
        }
    }
}

/// False once the connection is over.
bool SmallHttpServer::Read(Connection& connection) {
    char bytes[1 << 16];
    const ssize_t count = recv(connection.socket, bytes, sizeof bytes, 0);
    if (count <= 0) return false;
    std::string& received = connection.received;
    received.append(bytes, static_cast<size_t>(count));
    if (received.size() > LargestRequest) return false;

    const size_t end = received.find("\r\n\r\n");
    if (end == std::string::npos) return true;
    Request request;
    size_t at = received.find("\r\n");
    const std::string first = received.substr(0, at);
    const size_t space = first.find(' ');
    request.method = first.substr(0, space);
    request.path = first.substr(space + 1, first.find(' ', space + 1) - space - 1);
    while (at < end) {
        const size_t next = received.find("\r\n", at + 2);
        const std::string line = received.substr(at + 2, next - at - 2);
        if (const size_t colon = line.find(':'); colon != std::string::npos) {
            const size_t value = line.find_first_not_of(' ', colon + 1);
            request.headers[Lower(line.substr(0, colon))] =
                value == std::string::npos ? "" : line.substr(value);
        }
        at = next;
    }
    const size_t length =
        static_cast<size_t>(std::strtoul(request.headers["content-length"].c_str(), nullptr, 10));
    if (length > LargestRequest) return false;
    if (received.size() < end + 4 + length) return true;
    request.body = received.substr(end + 4, length);
    received.erase(0, end + 4 + length);

    const Reply reply = _answer(request);
    connection.answer = "HTTP/1.1 " + std::to_string(reply.status) + " " + StatusText(reply.status) +
                        "\r\nContent-Length: " + std::to_string(reply.body.size()) + "\r\n\r\n";
    connection.answer += reply.isCut ? reply.body.substr(0, reply.body.size() / 2) : reply.body;
    connection.due = Clock::now() + std::chrono::milliseconds(reply.delayMs);
    connection.endsWithAnswer = reply.isCut;
    return true;
}

/// False once the connection is over.
bool SmallHttpServer::SendWhatIsDue(Connection& connection) {
    if (connection.answer.empty() || Clock::now() < connection.due) return true;
    const std::string text = std::exchange(connection.answer, {});
    for (size_t sent = 0; sent < text.size();) {
        const ssize_t now = send(connection.socket, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
        if (now <= 0) return false;
        sent += static_cast<size_t>(now);
    }
    return !connection.endsWithAnswer;
}

/// As time servers do: 48 bytes, with the seconds since 1900 near their end.
void SmallHttpServer::AnswerTime() {
    char question[64];
    sockaddr_in from{};
    socklen_t size = sizeof from;
    if (recvfrom(_timeSocket, question, sizeof question, 0, reinterpret_cast<sockaddr*>(&from), &size) < 48)
        return;
    const auto seconds =
        std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch());
    const uint64_t since1900 = static_cast<uint64_t>(seconds.count()) + 2'208'988'800;
    char answer[48] = {0x24};
    for (int i = 0; i < 4; ++i) answer[40 + i] = static_cast<char>(since1900 >> (24 - 8 * i));
    sendto(_timeSocket, answer, sizeof answer, 0, reinterpret_cast<const sockaddr*>(&from), size);
}

}  // namespace vantrel
