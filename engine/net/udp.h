#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace vantrel {

/// One question to a server and its answer, without ever holding up the game: a DNS lookup can take
/// seconds.
class UdpQuery {
public:
    UdpQuery(std::string host, int port, std::string question, int timeoutMs);

    bool IsDone() const;
    /// Whether any question in the whole program still waits for its answer.
    static bool IsAnyOpen();
    /// The server's answer. None when nothing has come in time, and before it is done.
    std::optional<std::string> Answer() const;

private:
    struct State;
    std::shared_ptr<State> _state;
};

/// Sends datagrams to a numeric address, without waiting for any answer.
class UdpSender {
public:
    UdpSender(const std::string& address, int port);
    ~UdpSender();
    UdpSender(const UdpSender&) = delete;

    bool IsOpen() const { return _socket >= 0; }
    void Send(std::string_view datagram);

private:
    int _socket = -1;
};

}  // namespace vantrel
