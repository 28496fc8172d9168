#pragma once

#include <memory>
#include <string>
#include <vector>

namespace vantrel {

/// A line to a server on which both sides talk whenever they like. Nothing here ever waits for the network:
/// ask it once a frame.
class WebSocket {
public:
    struct Message {
        std::string data;
        bool isBinary = false;
    };
    static constexpr size_t MaxMessageBytes = 4u << 20;

    /// `url` begins with ws:// or wss://, or as the http:// or https:// address of the same server.
    explicit WebSocket(const std::string& url);
    ~WebSocket();
    WebSocket(const WebSocket&) = delete;

    /// What has arrived since the last call.
    std::vector<Message> Receive();
    /// What is said too early waits until the line is open.
    void Send(std::string data, bool isBinary = false);

    bool IsOpen() const;
    /// It has ended, or never came about.
    bool IsOver() const;
    /// Why it is over.
    const std::string& Fault() const;

private:
    struct State;
    std::shared_ptr<State> _state;
};

}  // namespace vantrel
