/*
 * Stands between a test's client and a real GameServer: ChangedServer passes a request on, decodes
 * a successful MessagePack answer, lets the test's callback edit it and packs it again. Two flags
 * kept between requests make the weekly board show a finished contest until its prize is claimed,
 * after which the inner server's own board comes through. The free functions build the JSON values
 * this needs and read the saved coins back from a data folder.
 */
#pragma once

#include <gtest/gtest.h>

#include <charconv>
#include <filesystem>
#include <functional>
#include <map>
#include <string>

#include "apps/game/play_script.h"
#include "apps/game/session.h"
#include "engine/net/http_client.h"
#include "engine/records/json.h"
#include "engine/records/message_pack.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "game/player/user/user_state_data.h"

namespace vantrel {

inline Value FromText(const std::string& json) {
    Value value;
    std::string error;
    // EXPECT rather than ASSERT, since ASSERT returns from the function without a value; after bad
    // JSON the test is marked failed but goes on with whatever value holds.
    EXPECT_TRUE(FromJson(json, value, &error)) << error;
    return value;
}

inline Value FeaturesForTests() {
    return FromText(ReadFile(SourceFolder() / "apps/game/served.json").value_or(""))["server/features"];
}

inline constexpr char WeeklyBoard[] = "/levels-completed-times/weekly";

inline const Value Letters = FromText(R"({"messages": [
    {"id": "gift", "type": "freebie", "title": "A gift", "args": {"items": [{"type": "coin", "amount": 1}]}},
    {"id": "card", "type": "freebie", "title": "A card", "args": {"items": [{"type": "coin", "amount": 20}]}}]})");
inline const Value EndedBoard = FromText(R"({"status": "ended", "channel": "last week", "endsInMs": 0,
    "leaderboard": [{"userId": "1", "score": 9}, {"userId": "rival1", "score": 7}],
    "rankRewards": [{"minRank": 1, "reward": [{"type": "coin", "amount": 300}]}]})");

/// The place in an answer that "data.items.0.amount" names, made when it is missing.
inline Value& At(Value& answer, std::string_view place) {
    const std::string_view name = place.substr(0, place.find('.'));
    size_t index = 0;
    std::from_chars(name.data(), name.data() + name.size(), index);
    auto* list = answer.As<Value::List>();
    if (list) list->resize(std::max(list->size(), index + 1));
    Value& found = list ? (*list)[index] : answer[name];
    return name.size() == place.size() ? found : At(found, place.substr(name.size() + 1));
}

/// Changes an answer to a request, the second one in the same case and so on.
using Change = std::function<void(const std::string& path, int time, Value& answer)>;

/// A server on the way to the game's own one, which changes what that says.
class ChangedServer {
public:
    ChangedServer(const std::filesystem::path& data, Change change)
        : _own(ServedFeatures(), data, ToJson(Letters)), _change(std::move(change)) {}

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(_server.Port()); }

private:
    // Static because the constructor calls it to build _own, before the other members exist.
    static std::string ServedFeatures() {
        Value features = FeaturesForTests();
        features["shopProducts"] = FromText(R"([
            {"id": "coins_1000", "priceType": "store", "googlePlaySku": "coins_1000", "title": "Handful",
             "items": [{"type": "coin", "amount": 4000}]},
            {"id": "coins_3000", "priceType": "store", "googlePlaySku": "coins_3000", "title": "Purse",
             "items": [{"type": "coin", "amount": 3000}]},
            {"id": "coins_7000", "priceType": "store", "googlePlaySku": "coins_7000", "title": "Chest",
             "items": [{"type": "coin", "amount": 50000}]}])");
        return ToJson(features);
    }

    SmallHttpServer::Reply Answer(const SmallHttpServer::Request& request) {
        HttpClient client;
        HttpReply reply;
        HttpRequest passed{.method = request.method,
                           .url = _own.Address() + request.path,
                           .headers = {},
                           .body = request.body};
        // Only these three headers reach the inner server; the others are dropped.
        for (const char* header : {"authorization", "accept-language", "content-type"}) {
            if (const auto found = request.headers.find(header); found != request.headers.end())
                passed.headers.push_back(*found);
        }
        // The callback writes to the local reply, so the loop below must run until the client is
        // idle before reply is read.
        client.Send(std::move(passed), [&](const HttpReply& got) { reply = got; });
        while (client.IsBusy()) {
            client.Wait(10);
            client.Poll();
        }
        // A claim counts only once a board with players has been sent, and whatever status the
        // inner server gave it.
        if (request.path.ends_with("/weekly/claim-reward") && _isCounted) _isPrizeTaken = true;
        Value answer;
        if (reply.status == 200 && FromMessagePack(reply.body, answer)) {
            // Swapped before _change runs, so the test can edit the ended board too.
            if (request.path.ends_with(WeeklyBoard) && !_isPrizeTaken) answer = EndedBoard;
            // Only answers that were decoded are counted, separately for each path, and the first
            // is 1.
            _change(request.path, ++_times[request.path], answer);
            if (request.path.ends_with(WeeklyBoard)) {
                // Looks at the board after the change, so a test that empties the leaderboard
                // keeps a later claim from counting.
                const auto* players = At(answer, "leaderboard").As<Value::List>();
                _isCounted = players && !players->empty();
            }
            reply.body = ToMessagePack(answer);
        }
        return {.status = reply.status, .body = reply.body};
    }

    GameServer _own;
    const Change _change;
    std::map<std::string, int> _times;
    bool _isCounted = false, _isPrizeTaken = false;  ///< of last week's contest
    // Declared last so that it is built after, and destroyed before, the members its handler uses
    // through this.
    SmallHttpServer _server{[this](const SmallHttpServer::Request& request) { return Answer(request); }};
};

inline int64_t CoinsIn(const std::filesystem::path& data) {
    UserStateData user;
    EXPECT_TRUE(FromSaved(Preferences(data / "preferences.json").GetText("Vantrel_UserSate"), user)) << data;
    return user.currencyData.coins;
}

}  // namespace vantrel
