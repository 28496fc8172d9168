#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <string>

#include "engine/records/value.h"
#include "standin/small_http_server.h"

namespace vantrel {

/// The game's own server, for who plays without one: it runs inside the game, speaks what the real ones
/// speak, and keeps its players in the data folder.
class GameServer {
public:
    enum class Trouble { None, Late, Cut, Broken, Failing, Empty };
    BOOST_DESCRIBE_NESTED_ENUM(Trouble, None, Late, Cut, Broken, Failing, Empty)

    /// `features` is what it serves to everybody, as written in content/server.
    /// So are the letters that everybody finds in the mailbox.
    GameServer(const std::string& features, std::filesystem::path data, const std::string& letters = "{}");

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(_server.Port()); }
    int TimePort() const { return _server.TimePort(); }
    /// From now on every answer suffers from it.
    void SetTrouble(Trouble trouble) { _trouble = trouble; }

private:
    using Request = SmallHttpServer::Request;
    using Reply = SmallHttpServer::Reply;

    Reply Answer(const Request& request);
    Reply Handle(const Request& request);
    Reply Mailbox(const Request& request);
    Reply Contest(const Request& request);
    Reply SignIn(const Request& request);
    Reply Users(const Request& request);
    Reply Purchase(const Request& request);
    /// None without the token of a sign-in.
    Value* PlayerOf(const Request& request);

    const Value _features, _letters;
    const std::filesystem::path _file;
    Value _players;  ///< by key
    std::atomic<Trouble> _trouble = Trouble::None;
    SmallHttpServer _server;
};

}  // namespace vantrel
