#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "engine/records/value.h"
#include "engine/storage/kept_file.h"
#include "standin/small_http_server.h"

namespace vantrel {

/// A network of friends, for players without another one: it runs inside the game, and knows the player and a
/// few made-up friends. Whatever it asks, it gives the game the address of a page, and waits for the answer
/// that comes there. Only the game knows its address: neither other programs nor a page in a browser reach
/// it.
class SocialServer {
public:
    /// The answer that the player gives. For scripts, which need no page then.
    enum class Answer { Asked, accept, cancel, fail };
    BOOST_DESCRIBE_NESTED_ENUM(Answer, Asked, accept, cancel, fail)

    /// `people` as written in content/server: the first one is the player. Their tokens are kept in `data`.
    SocialServer(const std::string& people, const std::filesystem::path& data, Answer answer = Answer::Asked);

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(_server.Port()) + _key; }

private:
    using Request = SmallHttpServer::Request;
    using Reply = SmallHttpServer::Reply;
    struct Page {
        bool isLogin = false;
        Answer answer = Answer::Asked;
    };

    Value ReadTokens();
    Reply Handle(const Request& request);
    Reply Open(bool isLogin);
    Reply Decide(Page& page, const Value& answer);
    Reply TellStatus(const std::string& code);
    Reply GiveToken();
    bool IsKnown(const Request& request) const;
    const Value::List& People() const { return *_people.Find("people")->As<Value::List>(); }

    const Value _people;
    const Answer _answer;
    KeptFile _file;
    Value _tokens;                       ///< when each of them ends
    std::map<std::string, Page> _pages;  ///< by their codes
    const std::string _key;              ///< "/K3Y…": the beginning of every path
    SmallHttpServer _server;
};

}  // namespace vantrel
