#include "engine/net/udp.h"

#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <thread>

namespace vantrel {

namespace {

/// A socket that talks to this address only; -1 when there is no such address.
int Connect(const std::string& host, int port, int flags) {
    if (port < 1 || port > 65535) return -1;  // the lookup would cut it down to another one
    addrinfo hints{};
    hints.ai_socktype = SOCK_DGRAM;
    hints.ai_flags = flags;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0) return -1;
    int result = -1;
    for (const addrinfo* address = found; address && result < 0; address = address->ai_next) {
        const int candidate = socket(address->ai_family, address->ai_socktype | SOCK_CLOEXEC, 0);
        if (candidate < 0) continue;
        if (connect(candidate, address->ai_addr, address->ai_addrlen) == 0) {
            result = candidate;
        } else {
            close(candidate);
        }
    }
    freeaddrinfo(found);
    return result;
}

std::atomic<int> openQuestions = 0;

}  // namespace

struct UdpQuery::State {
    std::string answer;
    bool hasAnswer = false;
    std::atomic<bool> isDone = false;  ///< set last: from then on the thread touches nothing
};

UdpQuery::UdpQuery(std::string host, int port, std::string question, int timeoutMs)
    : _state(std::make_shared<State>()) {
    std::thread([state = _state, host = std::move(host), port, question = std::move(question), timeoutMs] {
        const int socket = Connect(host, port, 0);
        pollfd waiting{socket, POLLIN, 0};
        if (socket >= 0 && send(socket, question.data(), question.size(), 0) >= 0 &&
            poll(&waiting, 1, timeoutMs) > 0) {
            char bytes[1500];
            const ssize_t count = recv(socket, bytes, sizeof bytes, 0);
            if (count >= 0) {
                state->answer.assign(bytes, static_cast<size_t>(count));
                state->hasAnswer = true;
            }
        }
        if (socket >= 0) close(socket);
        state->isDone = true;
        --openQuestions;
    }).detach();
    ++openQuestions;  // not before: the system may refuse the thread
}

bool UdpQuery::IsDone() const { return _state->isDone; }

bool UdpQuery::IsAnyOpen() { return openQuestions > 0; }

std::optional<std::string> UdpQuery::Answer() const {
    if (!IsDone() || !_state->hasAnswer) return std::nullopt;
    return _state->answer;
}

UdpSender::UdpSender(const std::string& address, int port)
    : _socket(Connect(address, port, AI_NUMERICHOST)) {}

UdpSender::~UdpSender() {
    if (_socket >= 0) close(_socket);
}

void UdpSender::Send(std::string_view datagram) {
    if (_socket >= 0) (void)!send(_socket, datagram.data(), datagram.size(), MSG_DONTWAIT);
}

}  // namespace vantrel
