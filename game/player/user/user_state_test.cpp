/*
 * Checks how the player's record is read, saved, set aside when unreadable and given the server's
 * starting items. A Game joins a UserStateFeature to Preferences the test owns, so a test plays
 * several starts of the app by building one Game after another over the same stored text.
 * GameWithContent adds packed assets and loads the record itself. The Preferences must outlive the
 * Game built on them, which is why they are declared first in each scope.
 */
#include <gtest/gtest.h>

#include "engine/bundles/assets.h"
#include "engine/device/device.h"
#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "engine/views/component_registry.h"
#include "engine/views/view_files.h"
#include "framework/content/asset_bundles_service.h"
#include "game/events/collector/the_collector_records.h"
#include "game/pastimes/daily/daily_challenge_records.h"
#include "game/people/run/samurai_blitz_records.h"
#include "game/player/user/unreadable_save.h"
#include "game/player/user/user_state_feature.h"
#include "test_support/core_services.h"
#include "test_support/log_recorder.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

struct Game {
    explicit Game(Preferences& preferences) : user(std::make_shared<UserStateFeature>(preferences)) {
        auto& features = core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        // Goes in before InitFeatures, so that it is initialized with the rest.
        features.Inject<UserStateFeature>(user);
        features.InitFeatures();
    }

    CoreServices core;
    std::shared_ptr<UserStateFeature> user;
};

// 9007199254740993 is 2^53 + 1, the first whole number a double cannot hold: read through a double
// it would end in 992. The record leaves out playerTime and the whole collector part, to try their
// defaults, and carries a key that has to survive a save.
constexpr char Record[] =
    R"({"currentLevel":4,"currencyData":{"coins":9007199254740993,"clovers":-5},
        "samuraiBlitzData":{"completed":true},"isInitialInventoryPending":true,"unknown":[1]})";

TEST(UserStateTest, ReadsOldRecordsAndKeepsNewOnes) {
    const TempFolder folder;
    {
        // This scope ends the first game before the second opens the same file, so what is
        // expected further down rests on what was stored and not on what was in memory.
        Preferences preferences(folder.path / "p.json");
        preferences.SetText("Vantrel_UserSate", Record);
        Game game(preferences);
        int fetched = 0;
        const Subscription kept = game.user->OnUserStateFetched.Add([&](UserStateData&) { ++fetched; });
        game.user->LoadUserData({});
        ASSERT_TRUE(game.user->UserStateData());
        UserStateData& data = *game.user->UserStateData();
        EXPECT_EQ(fetched, 1);
        EXPECT_EQ(data.currencyData.coins, 9007199254740993);
        EXPECT_EQ(data.currencyData.clovers, -5) << "support has taken back more than there was";
        EXPECT_EQ(data.Part<SamuraiBlitzRecord>().samuraiBlitzData.playerTime, 2147483647);
        EXPECT_EQ(data.Part<TheCollectorRecord>().theCollectorData.tierIndex, -1);
        EXPECT_TRUE(game.user->IsNewUser());

        game.user->UpdateInitialInventory({{.amount = 50, .type = "coin"},
                                           {.amount = 80, .type = "coin"},
                                           {.amount = 3, .type = "powerup", .variant = "joker"}});
        // The later coin entry stands: 50 and then 80 give 80, not their sum, and nothing is left
        // of the old balance.
        EXPECT_EQ(data.currencyData.coins, 80);
        EXPECT_EQ(data.currencyData.jokerPowerUps, 0);
        Items reward;
        reward._coins = {{10}};
        game.user->AddPendingGrant("level", reward);
        game.user->SaveUserData();
    }
    Preferences preferences(folder.path / "p.json");
    Game game(preferences);
    game.user->LoadUserData({});
    game.user->UpdateInitialInventory({{.amount = 1, .type = "coin"}});  // only once
    EXPECT_EQ(game.user->UserStateData()->currencyData.coins, 80);
    EXPECT_NE(preferences.GetText("Vantrel_UserSate").find(R"("unknown":[1])"), std::string::npos);
    EXPECT_FALSE(game.user->IsNewUser());
    // Taking a grant also removes it, so the second call comes back empty.
    EXPECT_EQ(TotalOf(game.user->TakePendingGrant("level")->_coins), 10);
    EXPECT_FALSE(game.user->TakePendingGrant("level"));
}

/// The game with its real content.
struct GameWithContent : Game {
    explicit GameWithContent(Preferences& preferences) : Game(preferences) {
        core.assets.data["config/Common/AssetBundlesConfig"] = "{}";
        EXPECT_TRUE(assets.OpenPacked("packed"));
        bundles = &core.services.Inject<AssetBundlesService>(
            std::make_shared<AssetBundlesService>(assets, views, scene, device));
        bundles->InitializeManifest();
        user->LoadUserData({});
        for (int frame = 0; frame < 5; ++frame) core.Step(0.02f);
    }

    // Members are built in the order they stand here. The views take assets and classes, the scene
    // takes assets and the base's clock, so neither may move above what it refers to.
    Assets assets;
    ComponentRegistry classes;
    ViewFiles views{assets, classes};
    Scene scene{Engine{.clock = &core.clock, .assets = &assets}};
    Device device{{"packed", "packed"}, {}};
    AssetBundlesService* bundles;
};

TEST(UserStateTest, GivesNewPlayersTheServersThingsOnce) {
    const TempFolder folder;
    const std::vector<ItemGameContent> serverItems = {{.amount = 80, .type = "coin"}};
    {
        Preferences preferences(folder.path / "p.json");
        const GameWithContent game(preferences);
        ASSERT_TRUE(game.user->UserStateData());
        EXPECT_EQ(game.user->UserStateData()->currentLevel, 1);
        EXPECT_EQ(game.user->UserStateData()->scenes.size(), 1u);
    }  // killed before the server has answered
    // Each round is a new start that offers the 80 coins again. The first finds 80 and stores 79,
    // the second finds 79 and stores 78, the third finds 78; a repeated grant would bring back 80.
    for (int coinsSpent = 0; coinsSpent < 3; ++coinsSpent) {
        Preferences preferences(folder.path / "p.json");
        const GameWithContent game(preferences);
        game.user->UpdateInitialInventory(serverItems);
        int64_t& coins = game.user->UserStateData()->currencyData.coins;
        EXPECT_EQ(coins, 80 - coinsSpent);
        --coins;
        game.user->SaveUserData();
    }
}

TEST(UserStateTest, NeverReplacesARecordThatCanNotBeRead) {
    const LogRecorder log;
    // One text breaks off in the middle, the other is whole JSON with text where playerTime needs
    // a number. Both must fail to load, and neither the login stamp nor the pause may then write
    // over them.
    for (const std::string text : {R"({"currentLevel":12,"scenes":[{)",
                                   R"({"currentLevel":12,"samuraiBlitzData":{"playerTime":"2"}})"}) {
        Preferences preferences;
        preferences.SetText("Vantrel_UserSate", text);
        Game game(preferences);
        Result end;
        game.user->LoadUserData([&](const Result& result) { end = result; });
        EXPECT_TRUE(end.Failed());
        game.user->SetLastLogin();
        game.core.hub.PauseChanged(true);
        EXPECT_EQ(preferences.GetText("Vantrel_UserSate"), text);
    }
}

// The first save stores level 4 and the second level 5, yet once the main text is broken level 4
// comes back: the record before the last save. The second start shows that saving the recovered
// record does not lose it again.
TEST(UserStateTest, FallsBackToTheRecordBefore) {
    const LogRecorder log;
    Preferences preferences;
    preferences.SetText("Vantrel_UserSate", Record);
    {
        Game game(preferences);
        game.user->LoadUserData({});
        game.user->SaveUserData();
        game.user->UserStateData()->currentLevel = 5;
        game.user->SaveUserData();
    }
    preferences.SetText("Vantrel_UserSate", "broken");
    for (int start = 0; start < 2; ++start) {
        Game game(preferences);
        game.user->LoadUserData({});
        ASSERT_TRUE(game.user->UserStateData());
        EXPECT_EQ(game.user->UserStateData()->currentLevel, 4);
        game.user->SaveUserData();
    }
    EXPECT_EQ(preferences.GetText("Vantrel_UserSate_unread"), "broken");
}

TEST(UserStateTest, ALostRecordIsToldAndThenBeginsAnew) {
    const LogRecorder log;
    Preferences preferences;
    preferences.SetText("Vantrel_UserSate", "broken");
    EXPECT_FALSE(Game(preferences).user->IsRecordLost()) << "nobody has looked yet";
    std::string ends;
    for (int start = 0; start < 2; ++start) {
        const GameWithContent game(preferences);
        // The first start can read nothing and says lost. Once BackUpUnreadableSave has run, the
        // second finds no record in its way and begins a new one.
        ends += game.user->IsRecordLost() ? "lost " : game.user->UserStateData() ? "new " : "";
        if (start == 0) BackUpUnreadableSave(preferences);
    }
    EXPECT_EQ(ends, "lost new ");
    EXPECT_EQ(preferences.GetText("Vantrel_UserSate_unread"), "broken");
}

TEST(UserStateTest, SavesWhenTheGameIsLeft) {
    Preferences preferences;
    preferences.SetText("Vantrel_UserSate", Record);
    Game game(preferences);
    game.user->LoadUserData({});
    // The handler saves for itself, so the test holds whether or not the feature would save after
    // raising the event.
    const Subscription kept = game.user->OnSaveUserState.Add([&](SaveUsrStateReason) {
        game.user->UserStateData()->userName = "Mio";
        game.user->SaveUserData();
    });
    game.core.hub.PauseChanged(true);
    UserStateData stored;
    ASSERT_TRUE(FromJson(preferences.GetText("Vantrel_UserSate"), stored));
    EXPECT_EQ(stored.userName, "Mio");
    EXPECT_EQ(ToJson(DailyChallengeMilestoneData()), R"({"completeMilestones":[false,false,false,false]})");
}

}  // namespace
}  // namespace vantrel
