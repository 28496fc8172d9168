/*
 * Tests how links and attribution data reach the game, from the search for single values up to an
 * invitation that a second player opens. `Launch` builds one start of the game with real link and
 * attribution services over a local SDK. Preferences are handed in from outside, so two launches
 * can share an installation or stand for two players. Answers of the SDK arrive only when the test
 * runs the queued frame calls, which lets it look at the state before and after.
 */
#include <gtest/gtest.h>

#include "engine/base/thread_injector.h"
#include "engine/device/device.h"
#include "engine/records/json.h"
#include "framework/attribution/apps_flyer_service.h"
#include "framework/attribution/deep_link_service.h"
#include "framework/attribution/local_attribution.h"
#include "framework/core/debugger.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

/// One start of the game, by a link or without one.
struct Launch {
    explicit Launch(Preferences& kept, const std::string& link = {}) : device({}, {link}) {
        // Put in place before the attribution service is injected, because that service hands its
        // config to the SDK when it initialises.
        core.assets.data["config/production/AppsFlyerConfig"] = R"({"InviteLinkId":"invite"})";
        links = &core.services.Inject<DeepLinkService>(std::make_shared<DeepLinkService>(device));
        sdk = std::make_shared<LocalAttribution>(device, kept, frames);
        attribution = &core.services.Inject<AppsFlyerService>(std::make_shared<AppsFlyerService>(sdk));
        // Has to follow the injection of the attribution service: Start looks that service up
        // once, and without it would not listen for its deep link data.
        links->Start();
    }
    ~Launch() { core.services.DisposeAllServices(); }

    // Members are destroyed in reverse order, so the device and the frame queue outlive the
    // services and the SDK that were built with them.
    Device device;
    ThreadInjector frames;
    CoreServices core;
    std::shared_ptr<LocalAttribution> sdk;
    DeepLinkService* links = nullptr;
    AppsFlyerService* attribution = nullptr;
};

std::string Joined(const std::vector<std::string>& values) {
    std::string joined;
    for (const std::string& value : values) joined += value + " ";
    return joined;
}

TEST(AttributionTest, ASearchIsAnsweredOnceAndOnlyWithAllItsKeys) {
    Debugger::IsEnableLogs = true;
    const LogRecorder log;
    const std::string map =
        R"({"key":"1","other":2,"a":{"key":"3","other":"4"},"b":{"key":"5"},"text":"x","none":null})";
    using List = std::vector<std::string>;
    // Each row searches a link and a map for all its keys at once. With `other` and `key` wanted
    // and only `key=7` in the link, both values come from the map, giving `2 1` and no mixture. An
    // empty `key=` counts as absent. The hierarchy matters for the map alone: `z` is missing and
    // passed over in favour of `b`, but once `b` is entered and lacks `other`, the search does not
    // go on to `a`.
    const struct {
        List hierarchy, keys;
        std::string link, deepLink, found;
    } cases[] = {
        {{}, {"key"}, "vantrel://x?key=7", "{}", "7 "},
        {{}, {"key"}, "vantrel://x?key=", map, "1 "},
        {{}, {"key", "other"}, "vantrel://x?key=7", "{}", ""},
        {{}, {"other", "key"}, "vantrel://x?key=7&other=8", "{}", "8 7 "},
        {{}, {"other", "key"}, "vantrel://x?key=7", map, "2 1 "},
        {{}, {"none"}, "", map, ""},
        {{"a"}, {"key"}, "vantrel://x?key=7", map, "7 "},
        {{"z", "b"}, {"key"}, "", map, "5 "},
        {{"a", "b"}, {"key", "other"}, "", map, "3 4 "},
        {{"b", "a"}, {"key", "other"}, "", map, ""},
        {{"text", "a"}, {"key"}, "", map, ""},
        {{"none", "a"}, {"key"}, "", map, ""},
        {{"z"}, {"key"}, "", map, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(Joined(c.hierarchy) + "/ " + Joined(c.keys) + c.link);
        Value deepLink;
        ASSERT_TRUE(FromJson(c.deepLink, deepLink));
        std::string found;
        LinkValueSearcher searcher(c.hierarchy, c.keys, [&](const List& values) { found += Joined(values); });
        // The second pass shows that a search which has been answered stays silent: the first row
        // expects `7`, not `7 7`.
        for (int i = 0; i < 2; ++i) {
            searcher.SearchInQuery(c.link);
            searcher.SearchInEventArgs(deepLink);
        }
        EXPECT_EQ(found, c.found);
    }
    // Just one row has `text` in its hierarchy. Its search is never answered, so the error comes
    // once in each of the two passes.
    EXPECT_EQ(log.Count(LogType::Error, "outArgs == null\ntext"), 2);
    EXPECT_EQ(log.Count(LogType::Error, "pair.Value == null\nnone"), 2);
}

TEST(AttributionTest, LinksAreReadAndWaitedFor) {
    Preferences kept;
    Launch game(kept, "vantrel://invite?deep_link_value=FRIEND");
    std::string told, value;
    // The link is already there, so this callback runs before the call returns, and it starts a
    // second search from inside the first. That one finds no `x` yet and stays waiting.
    game.links->GetValueByKeyAsync("deep_link_value", [&](const std::string& found) {
        told += found + " ";
        game.links->GetValueByKeyAsync("x", [&](const std::string& next) { told += "x" + next + " "; });
    });
    game.links->GetValueByKeyHierarchyAsync([&](const std::string& found) { told += "late" + found + " "; },
                                            {"campaign"}, "name");
    EXPECT_EQ(told, "FRIEND ");
    EXPECT_TRUE(game.links->TryGetValueAbout("invite", "deep_link_value", value));
    EXPECT_FALSE(game.links->TryGetValueAbout("freebie", "deep_link_value", value));

    // Subscribed before the second link comes, to show that the link can already be read when the
    // event is raised.
    const Subscription readFirst = game.links->OnDeepLinkActivated.Add([&] {
        told += game.links->TryGetValueAbout("freebie", "deep_link_value", value) ? value + " " : "? ";
    });
    game.device.SetLaunchUrl("vantrel://freebie?deep_link_value=GIFT&x=1");
    // The order matters: the service searches the new link first, which answers the waiting `x`,
    // and raises its event afterwards, which adds `GIFT`.
    EXPECT_EQ(told, "FRIEND x1 GIFT ");
    EXPECT_FALSE(game.links->TryGetValueAbout("invite", "deep_link_value", value))
        << "that was the one before";
    // Without a topic the oldest link that has the key wins, so this is still `FRIEND` although
    // the last link says `GIFT`.
    EXPECT_TRUE(game.links->TryGetValue("deep_link_value", value));
    EXPECT_EQ(value, "FRIEND");
    EXPECT_FALSE(game.links->TryGetValue("y", value));

    Debugger::IsEnableLogs = true;
    const LogRecorder log;
    const Value campaign(Value::Map{{"campaign", Value::Map{{"name", "spring"}}}});
    // None of these three may reach the waiting search. The first two carry data but the wrong
    // status; the third has the default status FOUND and no data. NOT_FOUND is logged as plain
    // news, which leaves two errors.
    game.sdk->OnDeepLinkReceivedEvent.Raise({.status = DeepLinkStatus::NOT_FOUND, .deepLink = campaign});
    game.sdk->OnDeepLinkReceivedEvent.Raise({.status = DeepLinkStatus::ERROR, .deepLink = campaign});
    game.sdk->OnDeepLinkReceivedEvent.Raise({});
    EXPECT_EQ(log.Count(LogType::Error), 2);
    EXPECT_EQ(told, "FRIEND x1 GIFT ");
    // The same data comes twice, yet `latespring` is told once.
    for (int i = 0; i < 2; ++i) game.sdk->OnDeepLinkReceivedEvent.Raise({.deepLink = campaign});
    EXPECT_EQ(told, "FRIEND x1 GIFT latespring ");
}

TEST(AttributionTest, RemembersWhoHasBroughtThePlayer) {
    Preferences kept;
    std::string id;
    // Both rounds share `kept`, as two starts of one installation do. The second link names
    // nobody, so `FRIEND` can only come from what the first start has stored.
    for (const bool isFirst : {true, false}) {
        Launch game(kept,
                    isFirst ? "vantrel://invite?deep_link_value=FRIEND&event_name=odd" : "vantrel://open");
        std::string early, late;
        const auto into = [](std::string& text) {
            return [&text](const ResultOf<Value::Map>& data) { text += ToJson(Value(data.Data)); };
        };
        // Asked before the frame has run, so the callback waits; the one below is answered at once
        // from the stored result. `into` appends, so an answer told twice would show in the text.
        game.attribution->GetAppsFlyerConversionData(into(early));
        EXPECT_EQ(early, "");
        game.frames.InvokeFromMainThread();
        game.attribution->GetAppsFlyerConversionData(into(late));
        EXPECT_EQ(early, std::string(R"({"af_status":"Non-organic","is_first_launch":)") +
                             (isFirst ? "true" : "false") + R"(,"deep_link_value":"FRIEND"})");
        EXPECT_EQ(late, early);

        // Taken in the first round only, so that the second compares its id with that of the
        // earlier start.
        if (isFirst) id = game.attribution->AppsFlyerId();
        EXPECT_EQ(id.size(), 36u);
        EXPECT_EQ(game.attribution->AppsFlyerId(), id);
    }
}

TEST(AttributionTest, AnInvitationOpensTheGameOfAFriend) {
    // Two sets of preferences stand for two players, so the friend can learn the value from the
    // link alone.
    Preferences kept, friends;
    Launch game(kept);
    std::string link, value;
    const Subscription made =
        game.attribution->OnLinkGenerated.Add([&](const std::string& news) { link = news; });
    // The value is full of characters that have a meaning in a link. It has to be escaped on the
    // way out and restored on reading, or it would be cut at the `&` or the `#`.
    game.attribution->GenerateInviteLink({{"deep_link_value", "A&B=freebie?#"}});
    EXPECT_EQ(link, "");
    game.frames.InvokeFromMainThread();
    const Launch invited(friends, link);
    EXPECT_TRUE(invited.links->TryGetValueAbout("invite", "deep_link_value", value));
    EXPECT_EQ(value, "A&B=freebie?#");
}

}  // namespace
}  // namespace vantrel
