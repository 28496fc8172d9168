/*
 * Plays the game's server: it answers requests from content and letters read as JSON, and from
 * players kept in a file. Answer takes the lock, strips the key from the path, acts out the chosen
 * trouble and hands over to Handle, which picks a handler by path. A game signs in first; the
 * token it gets is how PlayerOf finds its player in later requests. Handlers that change a player
 * call SavePlayers, while realtime tokens and pushed messages live in memory only. Realtime
 * connections come through Welcome instead, and their subscriber asks News what a channel has.
 */
#include "standin/game_server.h"

#include <algorithm>
#include <cstdlib>

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/device/link_value.h"
#include "engine/records/json.h"
#include "engine/records/message_pack.h"
#include "engine/storage/files.h"
#include "framework/content/bundle_manifest.h"
#include "standin/channel_subscriber.h"
#include "standin/contest.h"
#include "standin/schedule.h"
#include "standin/secret.h"

namespace vantrel {

namespace {

std::string_view TextIn(const Value& map, std::string_view key) {
    const Value* text = map.Find(key);
    return text ? text->Text() : std::string_view();
}

/// The entries below a key, none when there is no map.
const Value::Map& MapIn(const Value& map, std::string_view key) {
    // The result is a reference, so the empty map has to outlive the call.
    static const Value::Map none;
    const Value* found = map.Find(key);
    return found && found->As<Value::Map>() ? *found->As<Value::Map>() : none;
}

/// What a letter says in another language stands under that one's name.
Value Translated(Value letter, std::string_view language) {
    // A copy, because the loop writes into the letter that holds these words. With `de` as the
    // language, a `title` found under `de` replaces the letter's own `title`.
    const Value::Map words = MapIn(letter, language);
    for (const auto& [key, text] : words) letter[key] = text;
    return letter;
}

/// Reads what the content has for the server. Gives an empty map for what can't be read.
Value Read(const std::string& text, const std::string& what) {
    Value value;
    // Stands for text that is good JSON but no map, where the parser has no error to report.
    std::string error = "it is no map";
    if (FromJson(text, value, &error) && value.As<Value::Map>()) return value;
    LogError("the server cannot read its " + what + ": " + error);
    return Value::Map();
}

SmallHttpServer::Reply Packed(const Value& answer) { return {.body = ToMessagePack(answer)}; }
SmallHttpServer::Reply PackedDone() { return Packed(Value::Map{{"success", true}}); }

/// Adds something that a player has sent: of all that, only the last ones are kept.
void Keep(Value::List& list, Value sent) {
    constexpr size_t most = 20;
    if (list.size() >= most) list.erase(list.begin());
    list.push_back(std::move(sent));
}
constexpr size_t LongestLetter = 10'000;  ///< in bytes

}  // namespace

// ReadPlayers uses `_file`, and the server's callbacks use nearly everything else. Members are set
// up in the order of their declaration, so the class must declare `_file` before `_players`, and
// `_server` after what its callbacks touch.
GameServer::GameServer(const std::string& features, std::filesystem::path data, const std::string& letters,
                       Content content)
    : _features(Read(features, "content")),
      _letters(Read(letters, "letters")),
      _content(std::move(content)),
      _file(data.empty() ? data : data / "server.json"),
      _players(ReadPlayers()),
      _key("/" + NewSecret()),
      _server([this](const Request& request) { return Answer(request); },
              [this](const Request& request) { return Welcome(request); }, _key) {}

/// The disk may have room again for what could not be written before.
GameServer::~GameServer() {
    const std::lock_guard guard(_lock);
    if (!_isSaved) SavePlayers();
}

void GameServer::Serve(const std::string& features, const std::string& letters) {
    const std::lock_guard guard(_lock);
    _features = Read(features, "content");
    _letters = Read(letters, "letters");
}

void GameServer::SetSeed(uint64_t seed) {
    const std::lock_guard guard(_lock);
    _seed = seed;
}

/// Reads the saved players, without what is invalid.
Value GameServer::ReadPlayers() {
    Value::Map players;
    _file.Read([&players](const std::string& text) {
        Value read;
        if (!FromJson(text, read) || !read.As<Value::Map>()) return false;
        players = std::move(*read.As<Value::Map>());
        return true;
    });
    std::erase_if(players, [](auto& entry) {
        if (TextIn(entry.second, "userId").empty()) {
            LogError("the server leaves out a player without an id");
            return true;
        }
        // Other functions write into these parts as maps. A part of another type is emptied, which
        // costs the player that part but keeps the rest. The lists `counted` and `tickets` are
        // missing here because IsNew and Support replace a wrong type themselves.
        for (const char* part : {"letters", "purchases", "freebies", "weeks", "run", "profile"}) {
            if (!entry.second.Find(part) || entry.second[part].IsNone()) continue;
            if (entry.second[part].template As<Value::Map>()) continue;
            LogError(std::string("the server leaves out a player's ") + part + ", which is no map");
            entry.second[part] = Value();
        }
        return false;
    });
    return players;
}

// The result is also remembered: after a failed write, Answer tries again with the next admitted
// request and the destructor at the end. Call it with the lock held.
bool GameServer::SavePlayers() { return _isSaved = _file.Write(ToJson(_players)); }

// `_key` begins with a slash and has none at its end, so what remains is again a full path: the
// key followed by `/signin` becomes `/signin`. Handlers compare with these short paths.
std::optional<GameServer::Request> GameServer::Admit(const Request& request) const {
    if (!request.path.starts_with(_key + "/")) return std::nullopt;
    Request admitted = request;
    admitted.path.erase(0, _key.size());
    return admitted;
}

GameServer::Reply GameServer::Answer(const Request& stranger) {
    // Held until the reply is made, so Handle and all it calls work on the players without locking
    // again.
    const std::lock_guard guard(_lock);
    const auto admitted = Admit(stranger);
    if (!admitted) return Page(stranger.path);
    if (!_isSaved) SavePlayers();
    const Request& request = *admitted;
    switch (_trouble) {
        case Trouble::None:
            break;
        case Trouble::Failing:
            return {.status = 500};
        case Trouble::Empty:
            return {};
        case Trouble::Broken:
            // MessagePack never uses the byte c1, so the body can't be decoded by a game that
            // expects a packed answer.
            return {.body = "\xc1 this is no answer"};
        case Trouble::Late: {
            Reply reply = Handle(request);
            reply.delayMs = Lateness(request.path);
            return reply;
        }
        // The request takes full effect here, as with Late, and only the answer suffers. A game
        // that asks again therefore meets a server that has already counted the first request.
        case Trouble::Cut: {
            Reply reply = Handle(request);
            reply.isTruncated = true;
            return reply;
        }
    }
    return Handle(request);
}

/// In milliseconds. Questions arrive in no fixed order, so each one's chance depends on itself alone.
int GameServer::Lateness(const std::string& question) {
    // Without a seed each answer is equally late. With one, the number of times a question was
    // asked goes into its name, so `/features 1` and `/features 2` get delays of their own between
    // 300 and 5000, whatever was asked in between. Another standard library may hash differently
    // and give other delays.
    if (!_seed) return 3000;
    const std::string name = question + " " + std::to_string(++_timesAsked[question]);
    return Random(*_seed ^ std::hash<std::string>()(name)).Range(300, 5000);
}

GameServer::Reply GameServer::Page(const std::string& path) const {
    for (const auto& [name, lines] : MapIn(_letters, "pages")) {
        // Lines are joined without anything between them, so a page brings its own line breaks.
        // This is all that a request without the key can get.
        if (path != "/pages/" + name || !lines.As<Value::List>()) continue;
        Reply page;
        for (const Value& line : *lines.As<Value::List>()) page.body += line.Text();
        return page;
    }
    return {.status = 403};
}

// The order matters. Signing in, stored content and launches come before the player is looked up,
// since they need no token. Everything below relies on a player being found: the handlers follow
// the pointer from PlayerOf without testing it, so a new route that uses it belongs after the
// check. `/mailbox/push` has to stand before the general `/mailbox/`, which would take it for a
// letter.
GameServer::Reply GameServer::Handle(const Request& request) {
    if (request.method == "POST" && request.path == "/signin") return SignIn(request);
    if (request.path.starts_with("/content/")) return Storage(request.path);
    // Real servers count these.
    if (request.method == "POST" && request.path == "/launches") return {.body = "{}"};
    Value* player = PlayerOf(request);
    if (!player) return {.status = 401};
    if (const auto language = request.headers.find("accept-language"); language != request.headers.end())
        (*player)["language"] = language->second;
    if (request.path == "/features") {
        Value now = Value::Map();
        // Read gives a map even for bad content, so there is always one to go through.
        for (const auto& [key, feature] : *_features.As<Value::Map>()) now[key] = Scheduled(feature, NowMs());
        return Packed(now);
    }
    if (request.path.starts_with("/features/")) {
        const Value* feature = _features.Find(PercentDecoded(request.path.substr(10)));
        return feature ? Packed(Scheduled(*feature, NowMs())) : Reply{.status = 404};
    }
    if (request.method == "POST" && request.path == "/mailbox/push") return Push(request);
    if (request.path.starts_with("/mailbox/")) return Mailbox(request);
    if (request.method == "POST" && request.path.starts_with("/engagement-keys/")) return Activate(request);
    if (request.method == "POST" && request.path == "/realtime/token") return GiveRealtimeToken(request);
    if (request.path.starts_with("/leaderboard/")) return Contest(request);
    if (request.path.starts_with("/users")) return Users(request);
    if (request.path == "/config/catalogs/shop-products") {
        const Value* products = _features.Find("shopProducts");
        return Packed(products ? *products : Value(Value::List()));
    }
    if (request.method == "POST" && request.path == "/support") return Support(request);
    if (request.path == "/config/schema") return {.body = "one map of features"};
    if (request.method == "POST" && request.path == "/analytics") return Packed(Value::Map());
    return {.status = 404};
}

/// The packed content, the same for every version of the game. It has no secrets, so nobody has to sign in.
GameServer::Reply GameServer::Storage(const std::string& path) const {
    if (!_content.published.empty()) {
        // Joining an absolute path would replace the folder instead of extending it: `/content//a`
        // leaves `/a`. Such paths and those with two dots in a row find no file.
        const std::filesystem::path place = path.substr(std::string_view("/content/").size());
        const bool isWithin = place.is_relative() && path.find("..") == std::string::npos;
        const auto file = isWithin ? ReadFile(_content.published / place) : std::nullopt;
        return file ? Reply{.body = *file} : Reply{.status = 404};
    }
    const std::string name = path.substr(path.rfind('/') + 1);
    // Comparing the whole path admits only files that lie directly in the videos folder, not in
    // one below it.
    if (path == "/content/videos/" + name && !_content.videos.empty()) {
        const auto video = ReadFile(_content.videos / name);
        return video ? Reply{.body = *video} : Reply{.status = 404};
    }
    const ResultOf<BundleManifest> manifest = BundleManifest::DeSerializeBundleManifest(_content.manifest);
    if (manifest.Failed()) return {.status = 404};
    // The version and the manifest are answered before the bundle map is asked, because they are
    // not bundles and would not be found in it. Any other name must be listed there before the
    // disk is read.
    if (name.starts_with("ManifestVersion-")) {
        const Value version(
            Value::Map{{"ManifestHash", manifest.Data.Model().hash()}, {"BuildId", 0}, {"Ref", ""}});
        return {.body = ToJson(version)};
    }
    if (name.starts_with("BundleManifest_")) return {.body = _content.manifest};
    if (!manifest.Data.Model().bundlesmap().contains(name)) return {.status = 404};
    const auto bundle = ReadFile(_content.bundles / name);
    return bundle ? Reply{.body = *bundle} : Reply{.status = 404};
}

GameServer::Reply GameServer::SignIn(const Request& request) {
    Value asked;
    if (!FromMessagePack(request.body, asked) || !asked.Find("identifier")) return {.status = 400};
    const std::string identifier(asked.Find("identifier")->Text());
    const bool hasKey = asked.Find("type") && asked.Find("type")->Text() == "key";
    // A key that is known leads back to its player. An unknown one is not taken over: the game
    // gets a new player under a new key, which it must keep from the answer.
    std::string key = hasKey && _players.Find(identifier) ? identifier : NewSecret();
    Value& player = _players[key];
    if (player.IsNone()) {
        // One more than the highest id so far, so 1 and 5 are followed by 6. The new player is
        // already in the map at this point, but has no id yet and counts as 0.
        int64_t last = 0;
        for (const auto& [other, known] : *_players.As<Value::Map>())
            last = std::max<int64_t>(last, std::atoll(std::string(TextIn(known, "userId")).c_str()));
        player["userId"] = std::to_string(last + 1);
        player["signupTimestamp"] = static_cast<double>(NowMs());
    }
    // Each sign-in replaces the token, so requests with the earlier one no longer find the player
    // and get 401.
    player["token"] = NewSecret();
    SavePlayers();
    Value answer = player;
    answer["success"] = true;
    answer["key"] = key;
    answer["expiresAt"] = 0.0;
    return Packed(answer);
}

/// Every player finds the same letters, less those that are done. Weekly ones come anew with each week after
/// the first, and some wait until a level is won. Servers before this one have sent what was bought, too, and
/// some of that may still lie here.
Value::List GameServer::Letters(const Value& player) const {
    Value::List left;
    const std::string_view language = TextIn(player, "language");
    const Value *letters = _letters.Find("messages"), *done = player.Find("letters");
    for (const char* own : {"freebies", "purchases"}) {
        for (const auto& [id, letter] : MapIn(player, own)) {
            if (letter.As<Value::Map>() && (!done || !done->Find(id)))
                left.push_back(Translated(letter, language));
        }
    }
    if (!letters || !letters->As<Value::List>()) return left;
    constexpr int64_t week = 7 * 86'400'000;
    const Value* signup = player.Find("signupTimestamp");
    // Full weeks since signing up. After 15 days this is 2, and a weekly letter `news` gets the id
    // `news-2`. A week later it is `news-3`, so the mark on the last one does not hide it.
    const int64_t weeks = (NowMs() - (signup ? static_cast<int64_t>(signup->Number()) : 0)) / week;
    for (Value letter : *letters->As<Value::List>()) {
        if (letter.Find("weekly")) {
            if (weeks < 1) continue;
            letter["id"] = std::string(letter["id"].Text()) + "-" + std::to_string(weeks);
        }
        const Value *after = letter.Find("afterLevel"), *won = player.Find("level");
        if (after && (!won || won->Number() < after->Number())) continue;
        // Has to come after the id was changed above, since a weekly letter is marked as done
        // under its numbered id.
        if (!done || !done->Find(letter["id"].Text()))
            left.push_back(Translated(std::move(letter), language));
    }
    return left;
}

/// A link with a present has opened the game. It is a letter, which each player gets once.
GameServer::Reply GameServer::Activate(const Request& request) {
    const std::string path = request.path.substr(std::string_view("/engagement-keys/").size());
    // Without a slash the whole rest is the key and the part after it is empty, which fails the
    // comparison below. Otherwise `spring/activate` splits into `spring` and `/activate`.
    const size_t slash = std::min(path.find('/'), path.size());
    const std::string key = PercentDecoded(path.substr(0, slash));
    const Value* keys = _letters.Find("engagementKeys");
    const Value* freebie = keys ? keys->Find(key) : nullptr;
    if (!freebie || path.substr(slash) != "/activate") return {.status = 404};
    Value letter = *freebie;
    // The id follows from the key, so opening the link again writes the same entry, and once that
    // letter is done Letters keeps leaving it out.
    letter["id"] = "freebie-" + key;
    letter["type"] = "freebie";
    (*PlayerOf(request))["freebies"]["freebie-" + key] = std::move(letter);
    SavePlayers();
    return PackedDone();
}

GameServer::Reply GameServer::Mailbox(const Request& request) {
    Value& player = *PlayerOf(request);
    const std::string path = request.path.substr(std::string_view("/mailbox/").size());
    Value::List waiting = Letters(player);
    if (path == "inbox") return Packed(Value::Map{{"messages", std::move(waiting)}});
    const size_t slash = path.find('/');
    if (request.method != "POST" || slash == std::string::npos) return {.status = 404};
    const std::string id = PercentDecoded(path.substr(0, slash));
    Value& done = player["letters"];
    const auto hasId = [&id](const Value& letter) { return TextIn(letter, "id") == id; };
    // A letter that is already done counts as found, so a game that missed the answer can repeat
    // its request and hear of success.
    if (!done.Find(id) && std::ranges::none_of(waiting, hasId)) return {.status = 404};
    // Reading leaves a letter in the inbox; any other action on it removes it for good.
    if (path.substr(slash) != "/read") done[id] = true;
    SavePlayers();
    return PackedDone();
}

GameServer::Reply GameServer::ChangeProfile(Value& player, const Value& asked) {
    constexpr size_t longest = 64;  // in bytes, for a name as for a picture
    // The profile is built aside and stored only when all three fields fit, so one that is too
    // long leaves the old profile whole. A missing field becomes an empty text.
    Value profile;
    for (const char* field : {"displayName", "profilePicture", "profileFrame"}) {
        const std::string_view text = TextIn(asked, field);
        if (text.size() > longest) return Packed(Value::Map{{"success", false}, {"errorCode", 1}});
        profile[field] = std::string(text);
    }
    player["profile"] = profile;
    SavePlayers();
    return PackedDone();
}

/// What players show of themselves, and what they see of others.
GameServer::Reply GameServer::Users(const Request& request) {
    Value asked;
    if (request.method == "POST" && !FromMessagePack(request.body, asked)) return {.status = 400};
    if (request.method == "POST" && request.path == "/users") return ChangeProfile(*PlayerOf(request), asked);
    if (request.method == "GET") {
        const Value profile = ProfileOf(PercentDecoded(request.path.substr(request.path.rfind('/') + 1)));
        return profile.IsNone() ? Reply{.status = 404} : Packed(profile);
    }
    const Value* userIds = asked.Find("userIds");
    if (request.path != "/users/fetch-many" || !userIds || !userIds->As<Value::List>())
        return {.status = 404};
    Value::List profiles;
    // Ids without a profile are left out, so the answer can be shorter than the question. Each
    // profile carries its `userId` to tell them apart.
    for (const Value& userId : *userIds->As<Value::List>()) {
        if (Value profile = ProfileOf(userId.Text()); !profile.IsNone())
            profiles.push_back(std::move(profile));
    }
    return Packed(Value::Map{{"profiles", std::move(profiles)}});
}

Value GameServer::ProfileOf(std::string_view userId) const {
    // Ids given at sign-in are plain numbers and those of rivals start with a word, so the two
    // can't meet. A player who has not set a profile yet has none to show.
    Value profile = RivalProfile(userId);
    for (const auto& [key, player] : *_players.As<Value::Map>()) {
        if (player.Find("profile") && TextIn(player, "userId") == userId) profile = *player.Find("profile");
    }
    if (profile.IsNone()) return profile;
    return Value::Map{{"userId", std::string(userId)}, {"data", std::move(profile)}};
}

/// Letters to the support lie with the player who wrote them.
GameServer::Reply GameServer::Support(const Request& request) {
    Value ticket;
    if (request.body.size() > LongestLetter || !FromMessagePack(request.body, ticket) || !ticket.Find("body"))
        return {.status = 400};
    Value& tickets = (*PlayerOf(request))["tickets"];
    // A player's first letter finds no list here yet, and Keep needs one to add to.
    if (!tickets.As<Value::List>()) tickets = Value::List();
    Keep(*tickets.As<Value::List>(), std::move(ticket));
    SavePlayers();
    return PackedDone();
}

GameServer::Reply GameServer::Push(const Request& request) {
    // What is pushed waits in `_pushed` under the player's id and is not written to the file, so
    // it is gone when the server ends.
    Value message;
    if (request.body.size() > LongestLetter || !FromMessagePack(request.body, message) ||
        !message.Find("title"))
        return {.status = 400};
    // With an id of its own, a message counts as new even if it repeats another one.
    Keep(_pushed[std::string(TextIn(*PlayerOf(request), "userId"))],
         Value::Map{{"data", std::move(message)}, {"id", NewSecret()}});
    return PackedDone();
}

GameServer::Reply GameServer::GiveRealtimeToken(const Request& request) {
    // There is no connection then. A game that tried it again and again would do so at other times in each
    // run.
    if (_trouble != Trouble::None) return {.status = 503};
    const Value userId = *PlayerOf(request)->Find("userId");
    // The signature alone ties the token to the player: Welcome looks up `mac` and ignores the
    // other fields.
    const std::string signature = NewSecret();
    if (_realtimeTokens.size() >= 1000) _realtimeTokens.clear();  // games ask again
    _realtimeTokens[signature] = userId.Text();
    return Packed(Value::Map{{"keyName", "garden"},
                             {"clientId", userId},
                             {"capability", Value::Map{{"*", Value::List{"subscribe"}}}},
                             {"timestamp", static_cast<double>(NowMs())},
                             {"nonce", NewSecret()},
                             {"mac", signature}});
}

std::unique_ptr<SmallHttpServer::Peer> GameServer::Welcome(const Request& stranger) {
    const auto request = Admit(stranger);
    if (!request || request->path != "/realtime" || _trouble != Trouble::None) return nullptr;
    return std::make_unique<ChannelSubscriber>([this](const Value& token) -> ChannelSubscriber::Look {
        // An unknown or used token gives an empty look, for which the subscriber's Receive returns
        // false.
        const Value* signature = token.Find("mac");
        const auto known = _realtimeTokens.find(signature ? std::string(signature->Text()) : "");
        if (known == _realtimeTokens.end()) return {};
        // Copied before the entry is erased, as the iterator is of no use afterwards. Erasing
        // makes each token good for one connection.
        const std::string userId = known->second;
        _realtimeTokens.erase(known);
        return [this, userId](const std::string& channel) {
            // A look runs outside Answer, so it has to take the lock itself before News reads the
            // players.
            const std::lock_guard guard(_lock);
            return News(userId, channel);
        };
    });
}

/// Their letters, and the contests as they see them.
Value::List GameServer::News(const std::string& userId, const std::string& channel) const {
    Value::List news;
    for (const auto& [key, player] : *_players.As<Value::Map>()) {
        if (TextIn(player, "userId") != userId) continue;
        if (channel == "user:" + userId + ":messages") {
            for (Value& letter : Letters(player)) {
                // It would come between a won level and what that brings: it waits for the next start.
                if (letter.Find("afterLevel")) continue;
                news.push_back(
                    Value::Map{{"name", "new"}, {"data", Value::Map{{"data", std::move(letter)}}}});
            }
            if (const auto pushed = _pushed.find(userId); pushed != _pushed.end()) {
                for (const Value& message : pushed->second)
                    news.push_back(Value::Map{{"name", "push"}, {"data", message}});
            }
        }
        // Only the rows go into the item, not the time left. The subscriber compares whole items,
        // and a countdown would make the board look new each time. An empty board is not told; the
        // weekly one is empty until the player has won a level.
        for (const Value& board : {WeeklyBoard(player, NowMs()), RunBoard(player, RunEnd(), NowMs())}) {
            const Value& rows = *board.Find("leaderboard");
            if (board.Find("channel")->Text() != channel || rows.As<Value::List>()->empty()) continue;
            news.push_back(Value::Map{{"name", "update"},
                                      {"data", Value::Map{{"userId", userId}, {"leaderboard", rows}}}});
        }
    }
    return news;
}

/// When the timed run's cycle ends, 0 without one.
int64_t GameServer::RunEnd() const {
    const Value* run = _features.Find("samuraiBlitz");
    // The end is taken after scheduling for the current time, the same way as the features are
    // sent, so the game and the board go by the same cycle.
    const Value now = run ? Scheduled(*run, NowMs()) : Value();
    const Value* end = now.Find("nextUpdateAt");
    return end ? static_cast<int64_t>(end->Number()) : 0;
}

GameServer::Reply GameServer::Contest(const Request& request) {
    Value& player = *PlayerOf(request);
    const int64_t now = NowMs(), cycleEnd = RunEnd();
    if (request.path == "/leaderboard/levels-completed-times/weekly") return Packed(WeeklyBoard(player, now));
    for (const bool isCountry : {false, true}) {
        if (request.path ==
            std::string("/leaderboard/levels-completed-times/all-time/") + (isCountry ? "country" : "global"))
            return Packed(AllTimeBoard(player, isCountry));
    }
    if (request.path.starts_with("/leaderboard/samurai-blitz/") && cycleEnd == 0) return {};  // there is none
    if (request.path == "/leaderboard/samurai-blitz/leaderboard/v2")
        return Packed(RunBoard(player, cycleEnd, now));
    Value asked, reply = Value::Map();
    if (request.method != "POST" || !FromMessagePack(request.body, asked)) return {.status = 400};
    if (request.path == "/leaderboard/levels-completed-times") {
        // The wins stay noted in memory even when the write fails and 500 is sent. When the game
        // repeats them, IsNew drops them as known and saving is tried again, so they count once
        // and are confirmed as soon as the file can be written.
        if (const Value* entries = asked.Find("data")) CountWonLevels(player, *entries, now);
        // The game tells of them again until it hears that they count, and each counts only once.
        return SavePlayers() ? Packed(reply) : Reply{.status = 500};
    } else if (request.path == "/leaderboard/levels-completed-times/weekly/claim-reward") {
        EndContest(player, now);
    } else if (request.path == "/leaderboard/samurai-blitz/leaderboard") {
        if (const Value* time = asked.Find("time"))
            NoteRun(player, static_cast<int64_t>(time->Number()), cycleEnd, now);
        // Made after the time was noted, so the answer already shows the player's new row.
        reply = RunBoard(player, cycleEnd, now);
    } else if (request.path == "/leaderboard/samurai-blitz/claim-reward") {
        EndRun(player, now);
    } else {
        return {.status = 404};
    }
    SavePlayers();
    return Packed(reply);
}

Value* GameServer::PlayerOf(const Request& request) {
    // A player without a token reads as an empty text, so an empty token has to be refused or it
    // would match that player. The pointer leads into `_players` and should not be kept beyond the
    // request.
    const std::string_view token = request.Token();
    for (auto& [key, player] : *_players.As<Value::Map>()) {
        if (!token.empty() && TextIn(player, "token") == token) return &player;
    }
    return nullptr;
}

}  // namespace vantrel
