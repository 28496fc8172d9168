#pragma once

#include <memory>

#include "engine/net/web_socket_codec.h"

namespace vantrel {

/// A connection to a server on which both sides send whenever they like. Nothing here ever waits for the
/// network: ask it once a frame.
class WebSocket {
public:
    using Message = WebSocketCodec::Message;

    /// `url` begins with ws:// or wss://, or as the http:// or https:// address of the same server.
    explicit WebSocket(const std::string& url);
    ~WebSocket();
    WebSocket(const WebSocket&) = delete;

    /// What has arrived since the last call.
    std::vector<Message> Receive();
    /// Sends a message. One that comes too early waits until the connection is open.
    void Send(std::string data, bool isBinary = false);

    bool IsOpen() const;
    /// Whether the connection has ended, or never came about.
    bool IsOver() const;
    /// Why it has ended.
    const std::string& Fault() const;

private:
    struct State;
    std::unique_ptr<State> _state;
};

}  // namespace vantrel
