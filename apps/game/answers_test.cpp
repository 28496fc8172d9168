#include <gtest/gtest.h>

#include <charconv>
#include <future>

#include "apps/game/play_script.h"
#include "apps/game/session.h"
#include "engine/net/http_client.h"
#include "engine/records/json.h"
#include "engine/records/message_pack.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "game/player/user/user_state_data.h"

namespace vantrel {
namespace {

namespace fs = std::filesystem;

constexpr char Features[] = "/features", Inbox[] = "/mailbox/inbox",
               Board[] = "/levels-completed-times/weekly", Products[] = "/config/catalogs/shop-products";
/// What waits for the player: two letters, the prize of a contest, an order that the store lists twice, and
/// what they buy. Each has an amount of its own, so that the sum tells which of them came.
constexpr int Gift = 1, Card = 20, Prize = 300, Bought = 4000, Ordered = 50'000,
              All = Gift + Card + Prize + Bought + Ordered;

Value FromText(const std::string& json) {
    Value value;
    std::string error;
    EXPECT_TRUE(FromJson(json, value, &error)) << error;
    return value;
}

Value FeaturesForTests() {
    return FromText(ReadFile(SourceFolder() / "apps/game/served.json").value_or(""))["server/features"];
}

const Value Letters = FromText(R"({"messages": [
    {"id": "gift", "type": "freebie", "title": "A gift", "args": {"items": [{"type": "coin", "amount": 1}]}},
    {"id": "card", "type": "freebie", "title": "A card", "args": {"items": [{"type": "coin", "amount": 20}]}}]})");
const Value EndedBoard = FromText(R"({"status": "ended", "channel": "last week", "endsInMs": 0,
    "leaderboard": [{"userId": "1", "score": 9}, {"userId": "rival1", "score": 7}],
    "rankRewards": [{"minRank": 1, "reward": [{"type": "coin", "amount": 300}]}]})");

/// The place in an answer that "data.items.0.amount" names.
Value& At(Value& answer, std::string_view place) {
    const std::string_view name = place.substr(0, place.find('.'));
    size_t index = 0;
    std::from_chars(name.data(), name.data() + name.size(), index);
    auto* list = answer.As<Value::List>();
    Value& found = list ? list->at(index) : answer[name];
    return name.size() == place.size() ? found : At(found, place.substr(name.size() + 1));
}

/// Changes an answer to a request, the second one in the same case and so on.
using Change = std::function<void(const std::string& path, int time, Value& answer)>;

Change Put(const std::string& path, const std::string& place, Value value) {
    return [=](const std::string& asked, int, Value& answer) {
        if (asked.ends_with(path)) At(answer, place) = value;
    };
}

/// A server on the way to the game's own one, which changes what that says.
class ChangedServer {
public:
    ChangedServer(const fs::path& data, Change change)
        : _own(ServedFeatures(), data, ToJson(Letters)), _change(std::move(change)) {}

    std::string Address() const { return "http://127.0.0.1:" + std::to_string(_server.Port()); }

private:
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
        for (const char* header : {"authorization", "accept-language", "content-type"}) {
            if (const auto found = request.headers.find(header); found != request.headers.end())
                passed.headers.push_back(*found);
        }
        client.Send(std::move(passed), [&](const HttpReply& got) { reply = got; });
        while (client.IsBusy()) {
            client.Wait(10);
            client.Poll();
        }
        if (request.path.ends_with("/weekly/claim-reward") && _isCounted) _isPrizeTaken = true;
        Value answer;
        if (reply.status == 200 && FromMessagePack(reply.body, answer)) {
            if (request.path.ends_with(Board) && !_isPrizeTaken) answer = EndedBoard;
            _change(request.path, ++_times[request.path], answer);
            if (request.path.ends_with(Board))
                _isCounted = !At(answer, "leaderboard").As<Value::List>()->empty();
            reply.body = ToMessagePack(answer);
        }
        return {.status = reply.status, .body = reply.body};
    }

    GameServer _own;
    const Change _change;
    std::map<std::string, int> _times;
    bool _isCounted = false, _isPrizeTaken = false;  ///< of last week's contest
    SmallHttpServer _server{[this](const SmallHttpServer::Request& request) { return Answer(request); }};
};

int64_t CoinsIn(const fs::path& data) {
    UserStateData user;
    EXPECT_TRUE(FromJson(Preferences(data / "preferences.json").GetText("Vantrel_UserSate"), user)) << data;
    return user.currencyData.coins;
}

/// Whatever a server says in another way than it should costs only what it is about. The rest comes, and
/// comes once.
TEST(AnswersTest, WhatMakesNoSenseCostsOnlyItself) {
    const fs::path folder = fs::absolute("answers_test"), start = folder / "start";
    fs::remove_all(folder);
    fs::create_directories(folder);
    {
        const GameServer server(ToJson(FeaturesForTests()), start / "server");
        PlayScript(start,
                   "tap _continueBtn\nwait 2\nwin\ntap _continueButton\nwait 1\nwin\ntap "
                   "_continueButton\nwait 2\nkill 1\n",
                   "--server " + server.Address());
    }
    const int64_t before = CoinsIn(start);
    Preferences kept(start / "preferences.json");
    kept.SetText("PendingPurchases", R"([{"order": "7", "productId": "coins_7000"},
                                         {"order": "7", "productId": "coins_7000"}])");
    ASSERT_TRUE(kept.SaveNow());

    const struct {
        const char* what;
        Change change;
        int paid;
    } cases[] = {
        {"nothing else", [](const auto&...) {}, All},
        {"a time with a fraction", Put(Features, "weeklyLeaderboard.nextUpdateAt", 1798207297031.5), All},
        {"a text for a price", Put(Features, "powerups.data.undo.price", "300"), All},
        {"an amount beyond all", Put(Features, "levelRewards.data.levels.0.reward.0.amount", 3e9), All},
        {"a feature that is a number", Put(Features, "shop", 7), All},
        {"a text for a date", Put("/signin", "expiresAt", "2027-01-01"), All},
        {"a text for the amount in a letter", Put(Inbox, "messages.0.args.items.0.amount", "1"), All - Gift},
        {"a letter with something new", Put(Inbox, "messages.0.args.items.0.type", "wateringCan"),
         All - Gift},
        {"no letters", Put(Inbox, "messages", Value()), All - Gift - Card},
        {"letters that are named for ever", Put(Inbox, "messages", *Letters.Find("messages")), All},
        {"a product with half a coin", Put(Products, "1.items.0.amount", 0.5), All},
        {"a purchase with something new", Put(Products, "0.items.0.type", "wateringCan"), All - Bought},
        {"a text for the score of a rival", Put(Board, "leaderboard.1.score", "7"), All},
        {"a contest without a name", Put(Board, "channel", ""), All},
        {"a contest that is counted late",
         [](const std::string& path, int time, Value& answer) {
             if (path.ends_with(Board) && time == 1) answer["leaderboard"] = Value::List();
         },
         All},
    };
    const std::string take = "maybe tap _claimButton\nwait 1\n";
    const std::string comeHome = "wait ScrollableLobbyView\nwait 2\n" + take + take + take + take;
    const std::string visit =
        comeHome + "clear\nwait 1\nclear\ntap shop\nwait 1\nmaybe tap coins_1000\nmaybe tap _buyButton\n" +
        take + "kill 1\n" + comeHome + "kill 1\n" + comeHome + "kill 1\n";
    std::vector<std::future<int64_t>> visits;
    for (const auto& each : cases) {
        visits.push_back(std::async(std::launch::async, [&] {
            const fs::path data = folder / each.what;
            fs::copy(start, data, fs::copy_options::recursive);
            const ChangedServer server(data / "server", each.change);
            PlayScript(data, visit, "--server " + server.Address());
            return CoinsIn(data) - before;
        }));
    }
    for (size_t i = 0; i < visits.size(); ++i) EXPECT_EQ(visits[i].get(), cases[i].paid) << cases[i].what;
}

}  // namespace
}  // namespace vantrel
