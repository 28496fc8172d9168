#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/web_socket_codec.h"

namespace vantrel {

/// Serves HTTP requests and WebSockets on a free port of this machine, and the time of day (SNTP) on another,
/// on a thread of its own. Only programs on this machine reach it.
class SmallHttpServer {
public:
    struct Request {
        std::string method, path;
        std::map<std::string, std::string> headers;  ///< names in lower case
        std::string body;

        /// The token that shows who has sent it; empty without one.
        std::string_view Token() const;
    };
    struct Reply {
        int status = 200;
        std::string body;
        int delayMs = 0;           ///< by the servers' time; others are answered meanwhile
        bool isTruncated = false;  ///< the connection ends in the middle of the body
    };
    using Answer = std::function<Reply(const Request&)>;

    using Message = WebSocketCodec::Message;
    /// Whoever is connected by a WebSocket. It lives as long as the connection.
    class Peer {
    public:
        virtual ~Peer() = default;
        /// Takes a message. False closes the connection.
        virtual bool Receive(const Message& message) = 0;
        /// The messages for the peer. Asked after each of theirs, and once a second.
        virtual std::vector<Message> TakeMessages() = 0;
    };
    /// Makes the peer of a new WebSocket; none refuses it.
    using Welcome = std::function<std::unique_ptr<Peer>(const Request&)>;

    /// Begins to serve. Both functions run on the server's thread, and so do the peers. The body of a
    /// request is only read if its path begins with the key. Throws when there is no free port.
    explicit SmallHttpServer(Answer answer, Welcome welcome = {}, std::string key = {});
    ~SmallHttpServer();
    SmallHttpServer(const SmallHttpServer&) = delete;

    int Port() const;
    int TimePort() const;

private:
    struct Impl;
    std::unique_ptr<Impl> _impl;
};

}  // namespace vantrel
