#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <string>
#include <string_view>
#include <thread>

namespace vantrel {

/// An HTTP server on a free port of this machine that answers one request after the other.
class SmallServer {
public:
    /// Gets the whole request, gives status line and body: "200 OK\r\n\r\nhello".
    using Answer = std::function<std::string(const std::string& request)>;

    explicit SmallServer(Answer answer) : _socket(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(_socket, reinterpret_cast<sockaddr*>(&address), sizeof address);
        listen(_socket, 16);
        socklen_t size = sizeof address;
        getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        _thread = std::thread([this, answer = std::move(answer)] {
            for (int client = accept(_socket, nullptr, nullptr); client >= 0;
                 client = accept(_socket, nullptr, nullptr)) {
                std::string request(1 << 16, '\0');
                request.resize(static_cast<size_t>(
                    std::max<ssize_t>(recv(client, request.data(), request.size(), 0), 0)));
                const std::string reply = "HTTP/1.1 " + answer(request);
                (void)!send(client, reply.data(), reply.size(), MSG_NOSIGNAL);
                close(client);
            }
        });
    }
    ~SmallServer() {
        shutdown(_socket, SHUT_RDWR);
        close(_socket);
        _thread.join();
    }
    SmallServer(const SmallServer&) = delete;

    std::string url;

private:
    int _socket;
    std::thread _thread;
};

/// Answers with a file as storages do: all of it, or from the place on that was asked for.
inline std::string FileAnswer(const std::string& request, const std::string& file) {
    constexpr std::string_view range = "Range: bytes=";
    const size_t asked = request.find(range);
    const size_t from = asked == std::string::npos ? 0 : std::stoul(request.substr(asked + range.size()));
    const std::string size = std::to_string(file.size());
    if (from >= file.size()) return "416 Range Not Satisfiable\r\nContent-Length: 0\r\n\r\n";
    return "206 Partial Content\r\nContent-Range: bytes " + std::to_string(from) + "-" +
           std::to_string(file.size() - 1) + "/" + size +
           "\r\nContent-Length: " + std::to_string(file.size() - from) + "\r\n\r\n" + file.substr(from);
}

}  // namespace vantrel
