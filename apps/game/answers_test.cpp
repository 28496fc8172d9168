#include <gtest/gtest.h>

#include <future>

#include "apps/game/changed_server.h"

namespace vantrel {
namespace {

namespace fs = std::filesystem;

constexpr char Features[] = "/features", Inbox[] = "/mailbox/inbox",
               Products[] = "/config/catalogs/shop-products";
/// What waits for the player: two letters, the prize of a contest, an order that the store lists twice, and
/// what they buy. Each has an amount of its own, so that the sum tells which of them came.
constexpr int Gift = 1, Card = 20, Prize = 300, Bought = 4000, Ordered = 50'000,
              All = Gift + Card + Prize + Bought + Ordered;

Change Put(const std::string& path, const std::string& place, Value value) {
    return [=](const std::string& asked, int, Value& answer) {
        if (asked.ends_with(path)) At(answer, place) = value;
    };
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
        {"no products until the player looks for them",
         [](const std::string& path, int time, Value& answer) {
             if (path.ends_with(Products) && time == 1) answer = Value();
         },
         All},
        {"a text for the score of a rival", Put(WeeklyBoard, "leaderboard.1.score", "7"), All},
        {"a contest without a name", Put(WeeklyBoard, "channel", ""), All},
        {"a contest that is counted late",
         [](const std::string& path, int time, Value& answer) {
             if (path.ends_with(WeeklyBoard) && time == 1) answer["leaderboard"] = Value::List();
         },
         All},
    };
    const std::string take = "maybe tap _claimButton\nwait 1\n";
    const std::string comeHome = "wait ScrollableLobbyView\nwait 2\n" + take + take + take + take;
    const std::string visit = comeHome + "clear\nwait 1\nclear\ntap shop\n" + take +
                              "maybe tap coins_1000\nmaybe tap _buyButton\n" + take + "kill 1\n" + comeHome +
                              "kill 1\n" + comeHome + "kill 1\n";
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
