#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/net/web_socket.h"

namespace vantrel {

/// Socket.IO as servers of version 3 speak it: named events, each with one binary attachment, over a
/// WebSocket.
class SocketIo {
public:
    struct Event {
        std::string name, attachment;
    };

    SocketIo(const std::string& url, std::map<std::string, std::string> query);

    /// The events since the last call. Once a frame.
    std::vector<Event> Receive();
    void Emit(const std::string& name, std::string attachment);

    /// The server's id for this connection; empty until the handshake is over.
    const std::string& Id() const { return _id; }
    bool IsOver() const { return _hasLeft || _socket.IsOver(); }
    /// Why the server has refused the connection.
    const std::string& Refusal() const { return _refusal; }
    /// Why the WebSocket itself has ended.
    const std::string& Fault() const { return _socket.Fault(); }
    bool IsOpen() const { return _socket.IsOpen(); }

private:
    void Read(const std::string& packet);

    WebSocket _socket;
    std::string _id, _refusal;
    std::string _announced;  ///< whose attachment comes next
    bool _hasLeft = false;
};

}  // namespace vantrel
