#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/web_socket_codec.h"

namespace vantrel {

/// Answers HTTP requests and talks over WebSockets on a free port of this machine, and tells the time of day
/// on another over UDP, on a thread of its own. Only programs on this machine reach it.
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
        int delayMs = 0;     ///< by the servers' time; others are answered meanwhile
        bool isCut = false;  ///< the connection ends in the middle of the body
    };
    using Answer = std::function<Reply(const Request&)>;

    using Message = WebSocketCodec::Message;
    /// The other side of a WebSocket. It lives as long as the connection.
    class Visitor {
    public:
        virtual ~Visitor() = default;
        /// Takes a message. False sends the visitor away.
        virtual bool Hear(const Message& message) = 0;
        /// The messages for the visitor. Asked after each of theirs, and once a second.
        virtual std::vector<Message> Tell() = 0;
    };
    /// Makes a visitor for a new WebSocket; none refuses it.
    using Welcome = std::function<std::unique_ptr<Visitor>(const Request&)>;

    /// Begins to serve. Both functions run on the server's thread, and so do the visitors. The body of a
    /// request is only read if its path begins with the key. Throws when there is no free port.
    explicit SmallHttpServer(Answer answer, Welcome welcome = {}, std::string key = {});
    ~SmallHttpServer();
    SmallHttpServer(const SmallHttpServer&) = delete;

    int Port() const;
    int TimePort() const;

private:
    struct Lines;
    std::unique_ptr<Lines> _lines;
};

}  // namespace vantrel
