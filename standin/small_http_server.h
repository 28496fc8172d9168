#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <thread>
#include <vector>

namespace vantrel {

/// Answers HTTP requests on a free port of this machine, and the time of day on another over UDP, on a thread
/// of its own. Only programs on this machine reach it.
class SmallHttpServer {
public:
    struct Request {
        std::string method, path;
        std::map<std::string, std::string> headers;  ///< names in lower case
        std::string body;
    };
    struct Reply {
        int status = 200;
        std::string body;
        int delayMs = 0;     ///< others are answered meanwhile
        bool isCut = false;  ///< the connection ends in the middle of the body
    };
    using Answer = std::function<Reply(const Request&)>;

    /// `answer` runs on the server's thread. Throws when there is no port to be had.
    explicit SmallHttpServer(Answer answer);
    ~SmallHttpServer();
    SmallHttpServer(const SmallHttpServer&) = delete;

    int Port() const;
    int TimePort() const;

private:
    struct Connection;

    void Serve();
    bool Read(Connection& connection);
    bool SendWhatIsDue(Connection& connection);
    void AnswerTime();

    const Answer _answer;
    const int _listener, _timeSocket;
    std::vector<std::unique_ptr<Connection>> _connections;
    std::atomic<bool> _isEnding = false;
    std::thread _thread;
};

}  // namespace vantrel
