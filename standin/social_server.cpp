#include "standin/social_server.h"

#include <cstdlib>
#include <stdexcept>

#include "engine/records/json.h"
#include "engine/render/picture.h"
#include "standin/schedule.h"
#include "standin/secret.h"

namespace vantrel {

namespace {

constexpr int BadToken = 190, OutOfOrder = 2;
constexpr int64_t TokenLifeMs = 60 * 86'400'000LL;

SmallHttpServer::Reply Say(const Value& answer, int status = 200) {
    return {.status = status, .body = ToJson(answer)};
}

SmallHttpServer::Reply Refuse(int status, int code, const char* message) {
    return Say(Value::Map{{"error", Value::Map{{"message", message}, {"code", code}}}}, status);
}

/// A coloured disc, another colour for everybody.
std::string FaceOf(const std::string& id, int side) {
    Picture face{{side, side}, {}};
    const size_t hash = std::hash<std::string>()(id);
    const float radius = static_cast<float>(side) / 2;
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const Vec2 fromCenter{static_cast<float>(x) + 0.5f - radius,
                                  static_cast<float>(y) + 0.5f - radius};
            const bool isInside =
                fromCenter.x * fromCenter.x + fromCenter.y * fromCenter.y <= radius * radius;
            for (const int shift : {0, 8, 16})
                face.pixels.push_back(isInside ? static_cast<uint8_t>(96 + (hash >> shift) % 128) : 0);
            face.pixels.push_back(isInside ? 255 : 0);
        }
    }
    return EncodePng(face);
}

}  // namespace

SocialServer::SocialServer(const std::string& people, const std::filesystem::path& data, Answer answer)
    : _people([&people] {
          Value read;
          const bool isSound = FromJson(people, read) && read.Find("app") && read.Find("people") &&
                               read.Find("people")->As<Value::List>() &&
                               !read.Find("people")->As<Value::List>()->empty();
          if (!isSound) throw std::runtime_error("The friends network has no people.");
          return read;
      }()),
      _answer(answer),
      _file(data.empty() ? data : data / "social.json"),
      _tokens(ReadTokens()),
      _key("/" + NewSecret()),
      _server([this](const Request& request) { return Handle(request); }, {}, _key) {}

Value SocialServer::ReadTokens() {
    Value tokens = Value::Map();
    _file.Read([&tokens](const std::string& text) {
        Value read;
        if (!FromJson(text, read) || !read.As<Value::Map>()) return false;
        tokens = std::move(read);
        return true;
    });
    return tokens;
}

SocialServer::Reply SocialServer::Handle(const Request& request) {
    if (!request.path.starts_with(_key + "/")) return {.status = 403};
    const std::string path = request.path.substr(_key.size(), request.path.find('?') - _key.size());
    const bool isPost = request.method == "POST";
    Value asked;
    if (isPost && !FromJson(request.body, asked)) return Refuse(400, 100, "Invalid request.");
    if (path == "/" + std::string(_people.Find("app")->Find("id")->Text())) return Say(*_people.Find("app"));
    if (isPost && path == "/device/login") return Open(true);
    if (isPost && path == "/device/login_status")
        return TellStatus(asked.Find("code") ? std::string(asked.Find("code")->Text()) : "");
    if (isPost && path.starts_with("/device/")) {
        const auto page = _pages.find(path.substr(8));
        return page == _pages.end() ? Reply{.status = 404} : Decide(page->second, asked);
    }
    if (path.ends_with("/picture")) {
        for (const Value& person : People()) {
            const std::string id(person.Find("id")->Text());
            const size_t width = request.path.find("width=");
            const int side = width == std::string::npos ? 0 : std::atoi(request.path.c_str() + width + 6);
            if (path == "/" + id + "/picture" && side > 0 && side <= 512) return {.body = FaceOf(id, side)};
        }
        return {.status = 404};
    }
    if (!IsKnown(request)) return Refuse(401, BadToken, "The token is not valid.");
    if (isPost && path == "/oauth/access_token") return GiveToken();
    if (isPost && path.starts_with("/dialog/")) return Open(false);
    if (path == "/me") return Say(People().front());
    if (path == "/me/friends")
        return Say(Value::Map{{"data", Value::List(People().begin() + 1, People().end())}});
    return {.status = 404};
}

/// A log-in is about the player, everything else about their friends.
SocialServer::Reply SocialServer::Open(bool isLogin) {
    if (_pages.size() >= 100) _pages.clear();  // the game can ask for a page again
    std::string who;
    for (size_t i = isLogin ? 0 : 1; i < (isLogin ? 1 : People().size()); ++i)
        who += (who.empty() ? "" : ", ") + std::string(People()[i].Find("name")->Text());
    const std::string code = NewSecret();
    _pages[code] = {.isLogin = isLogin, .answer = _answer};
    return Say(Value::Map{{"code", code}, {"verification_uri", Address() + "/device/" + code}, {"who", who}});
}

SocialServer::Reply SocialServer::Decide(Page& page, const Value& answer) {
    const Value* accept = answer.Find("accept");
    page.answer = accept && accept->IsTrue() ? Answer::accept : Answer::cancel;
    return Say(Value::Map());
}

SocialServer::Reply SocialServer::TellStatus(const std::string& code) {
    const auto found = _pages.find(code);
    if (found == _pages.end()) return Refuse(400, 100, "The code is not valid.");
    const Page page = found->second;
    if (page.answer == Answer::Asked) return Say(Value::Map{{"status", "pending"}});
    _pages.erase(found);  // a code serves once
    if (page.answer == Answer::cancel) return Say(Value::Map{{"status", "cancelled"}});
    if (page.answer == Answer::fail) return Refuse(500, OutOfOrder, "The network is out of order.");
    return page.isLogin ? GiveToken() : Say(Value::Map{{"status", "done"}});
}

SocialServer::Reply SocialServer::GiveToken() {
    const std::string token = NewSecret();
    Value tokens = _tokens;
    std::erase_if(*tokens.As<Value::Map>(),
                  [](const auto& entry) { return entry.second.Number() < static_cast<double>(NowMs()); });
    tokens[token] = NowMs() + TokenLifeMs;
    // One that isn't written down would be unknown after the next start, and the old one forgotten for it.
    if (!_file.Write(ToJson(tokens)))
        return Refuse(500, OutOfOrder, "The network can't write anything down.");
    _tokens = std::move(tokens);
    return Say(Value::Map{{"access_token", token}, {"expires_in", TokenLifeMs / 1000}});
}

bool SocialServer::IsKnown(const Request& request) const {
    const Value* end = _tokens.Find(request.Token());
    return end && end->Number() > static_cast<double>(NowMs());
}

}  // namespace vantrel
