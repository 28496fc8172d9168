#pragma once

#include <atomic>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "engine/records/value.h"
#include "engine/storage/kept_file.h"
#include "standin/small_http_server.h"

namespace vantrel {

/// The game's own server, for players without another one: it runs inside the game, has the same protocols as
/// the real ones, and keeps its players in the data folder. Other programs on the machine can find its port,
/// but it answers only those who know the key in its address, a new one for each start.
class GameServer {
public:
    /// For fault injection: what is wrong with every answer.
    enum class Trouble { None, Late, Cut, Broken, Failing, Empty };
    BOOST_DESCRIBE_NESTED_ENUM(Trouble, None, Late, Cut, Broken, Failing, Empty)

    /// What the packer has made: players with an older game get what is newer of it.
    struct Content {
        std::string manifest;
        std::filesystem::path bundles;    ///< their folder
        std::filesystem::path published;  ///< what was published, if players are to get that instead
        std::filesystem::path videos;     ///< their folder
    };

    /// `features` and `letters` are served to everybody, and written as in content/server.
    GameServer(const std::string& features, std::filesystem::path data, const std::string& letters = "{}",
               Content content = {});
    ~GameServer();

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(_server.Port()) + _key; }
    int TimePort() const { return _server.TimePort(); }
    /// Hands out these from now on: what it serves may become newer while the game runs.
    void Serve(const std::string& features, const std::string& letters);
    /// Lets every answer suffer from this trouble.
    void SetTrouble(Trouble trouble) { _trouble = trouble; }
    /// Lets late answers come by chance, some sooner and some later, and equally for equal seeds.
    void SetSeed(uint64_t seed);

private:
    using Request = SmallHttpServer::Request;
    using Reply = SmallHttpServer::Reply;

    Value ReadPlayers();
    /// What can't be written now, which the log then says, is written with the next request. False then.
    bool SavePlayers();
    /// The request without the key in its path; none if the key is wrong.
    std::optional<Request> Admit(const Request& request) const;
    Reply Answer(const Request& request);
    int Lateness(const std::string& question);
    /// A page for people, whose browser has no key.
    Reply Page(const std::string& path) const;
    Reply Handle(const Request& request);
    Reply Storage(const std::string& path) const;
    Value::List Letters(const Value& player) const;
    Reply Mailbox(const Request& request);
    Reply Activate(const Request& request);
    /// Sends a message to the player during the game, to try how that looks.
    Reply Push(const Request& request);
    /// Lets a player hear the news, once.
    Reply GiveRealtimeToken(const Request& request);
    Reply Support(const Request& request);
    std::unique_ptr<SmallHttpServer::Peer> Welcome(const Request& request);
    Value::List News(const std::string& userId, const std::string& channel) const;
    Reply Contest(const Request& request);
    int64_t RunEnd() const;
    Reply SignIn(const Request& request);
    Reply ChangeProfile(Value& player, const Value& asked);
    Reply Users(const Request& request);
    /// The profile of a player, none without one.
    Value ProfileOf(std::string_view userId) const;
    /// The player who has sent this, none without the token of a sign-in.
    Value* PlayerOf(const Request& request);

    std::mutex _lock;  ///< held while somebody is answered
    Value _features, _letters;
    const Content _content;
    KeptFile _file;
    Value _players;                                      ///< by key
    bool _isSaved = true;                                ///< all that is known of them
    std::map<std::string, Value::List> _pushed;          ///< what was said to players in this run, by user id
    std::map<std::string, std::string> _realtimeTokens;  ///< user ids by the tokens' signatures
    std::atomic<Trouble> _trouble = Trouble::None;
    std::optional<uint64_t> _seed;
    std::map<std::string, int> _timesAsked;  ///< each question
    const std::string _key;                  ///< "/K3Y…": the beginning of every path
    SmallHttpServer _server;
};

}  // namespace vantrel
