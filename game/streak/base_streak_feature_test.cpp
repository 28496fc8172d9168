/*
 * Plays both streak events against the real inventory, chest, user and content features, with the
 * preferences of the test services as the store. A test raises the end of a level on the gameplay
 * feature, which moves both streaks at once, then calls one of them and compares its answers with
 * the record parsed back from the preferences. The fixture's constructor prepares the whole state,
 * and its order matters: services, features, stored record, content, and last the Init of each
 * streak.
 */
#include "game/streak/base_streak_feature.h"

#include <gtest/gtest.h>

#include "engine/records/json.h"
#include "engine/scene/scene.h"
#include "framework/controllers/controller_factory.h"
#include "framework/popups/popup_service.h"
#include "game/chest/chest_item_feature.h"
#include "game/clock/date_time_utils.h"
#include "game/content/game_content_feature.h"
#include "game/inventory/inventory_service.h"
#include "game/play/gameplay_feature.h"
#include "game/premium/premium_feature.h"
#include "game/profile/edit_profile_feature.h"
#include "game/progress/level_feature.h"
#include "game/user/user_state_feature.h"
#include "test_support/core_services.h"

namespace vantrel {
namespace {

constexpr int64_t Day = 86'400'000;

/// A player with 1000 coins at level 20, and both events on from level 10. What is stored is what a killed
/// game would find.
class StreakTest : public testing::Test {
protected:
    // Features are all injected before InitFeatures runs. The raw pointers kept here do not own
    // anything; the services do, so the pointers end with DisposeAllServices.
    StreakTest() {
        DateTimeUtils::Init(core.hub, "127.0.0.1", 9, {});
        core.Step(3);  // until it is clear that no time server answers
        core.services.Inject<ControllerFactory>(std::make_shared<ControllerFactory>(scene));
        // Popups are asked for and never come, so that the test can press for them.
        core.assets.data["config/Common/PopupServiceConfig"] = "{}";
        core.services.Inject<PopupService>(std::make_shared<PopupService>()).ChangeBlockState(true);
        FeatureResolver& features =
            core.services.Inject<FeatureResolver>(std::make_shared<FeatureResolver>());
        inventory = &core.services.Inject<InventoryService>(std::make_shared<InventoryService>());
        user = &features.Inject<UserStateFeature>(std::make_shared<UserStateFeature>(core.preferences));
        content = &features.Inject<GameContentFeature>(std::make_shared<GameContentFeature>());
        features.Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(core.preferences));
        features.Inject<LevelFeature>(std::make_shared<LevelFeature>());
        gameplay = &features.Inject<GameplayFeature>(std::make_shared<GameplayFeature>());
        features.Inject<AdsFeature>(std::make_shared<AdsFeature>());
        streak = &features.Inject<WinStreakFeature>(std::make_shared<WinStreakFeature>());
        dragon = &features.Inject<DragonStreakFeature>(std::make_shared<DragonStreakFeature>());
        features.Inject<PremiumFeature>(std::make_shared<PremiumFeature>());
        inventory->AddFeature<CoinItemFeature>();
        inventory->AddFeature<ChestItemFeature>();
        chests = features.Resolve<ChestItemFeature>();
        features.InitFeatures();

        // The record goes into the preferences as text before LoadUserData is called, so the
        // player comes in the same way as after a restart. Level 20 is above the unlock level of
        // 10.
        UserStateData record;
        record.currentLevel = 20;
        record.currencyData.coins = 1000;
        core.preferences.SetText("Vantrel_UserSate", ToJson(record));
        user->LoadUserData({});
        const ItemGameContent coins{.amount = 100, .type = "coin", .variant = {}, .skin = {}, .contents = {}};
        const ItemGameContent chest{
            .amount = 1, .type = "chest", .variant = {}, .skin = {}, .contents = {coins, coins}};
        WinStreakContent settings;
        settings.active = true;
        settings.unlockLevel = 10;
        // winsRequired counts from the milestone before, not from zero: 2 and 2 put the rewards at
        // 2 and 4 wins in a row.
        settings.milestones = {{.winsRequired = 2, .reward = coins, .keepProgressPrice = 50},
                               {.winsRequired = 2, .reward = chest, .keepProgressPrice = 300}};
        // The two cycles get different ends, 7 and 3 days away, so that each streak has a cycle of
        // its own although the settings are the same.
        content->Content().winStreak = {settings, Now() + 7 * Day};
        content->Content().dragonStreak = {settings, Now() + 3 * Day};
        streak->Init();
        dragon->Init();
    }

    // This body runs before any member is destroyed. Without it the services, held by core, would
    // outlive the scene, which is declared later and so destroyed earlier.
    ~StreakTest() override { core.services.DisposeAllServices(); }

    static int64_t Now() { return ToUnixMs(DateTimeUtils::GetUtcNow()); }
    void Win(int times = 1) {
        for (int i = 0; i < times; ++i) gameplay->OnLevelEnded.Raise(true);
    }
    // Parses the stored text afresh instead of asking the user feature, so a change that was made
    // in memory but not written would be noticed.
    UserStateData Stored() const {
        UserStateData stored;
        EXPECT_TRUE(FromJson(core.preferences.GetText("Vantrel_UserSate"), stored));
        return stored;
    }
    /// Takes what is in the chest, if there is one.
    bool Collect() {
        // Collecting only leaves a chest waiting; the coins arrive with Claim. Tests that look at
        // the state in between call CollectMilestone themselves.
        if (!streak->CollectMilestone([] {})) return false;
        chests->Claim();
        return true;
    }
    int64_t Coins() const { return inventory->GetAmount(ItemType::Coins); }

    CoreServices core;
    // Must stay below core, since it takes the addresses of core's members and members are built
    // in the order of their declaration.
    Scene scene{Engine{.clock = &core.clock, .assets = &core.assets, .preferences = &core.preferences}};
    InventoryService* inventory = nullptr;
    ChestItemFeature* chests = nullptr;
    UserStateFeature* user = nullptr;
    GameContentFeature* content = nullptr;
    GameplayFeature* gameplay = nullptr;
    BaseStreakFeature *streak = nullptr, *dragon = nullptr;
};

TEST_F(StreakTest, PaysEachRewardOnceAndTogetherWithItsMark) {
    Win(1);
    EXPECT_FALSE(Collect());
    Win(5);
    EXPECT_EQ(streak->State().wins, 4) << "there is nothing beyond the last one";
    std::vector<std::pair<size_t, int>> found;  // chests, and the milestone that is marked as paid
    const auto look = [&] {
        const UserStateData stored = Stored();
        found.emplace_back(stored.pendingGrants.size(), stored.winStreakEvent.lastClaimedMilestoneId);
    };
    const Subscription payments = chests->OnItemUpdate.Add([&](ItemFeature&) { look(); });
    int finished = 0, received = 0;
    const Subscription end = streak->OnFinishWinStreakEvent.Add([&] { ++finished; });
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(streak->CollectMilestone([&] { ++received; }));
        look();
    }
    // Each round looks twice: during the chest's update and after the call. In the first round the
    // store goes from no chest and mark -1 to one chest and mark 0, in the second from {1, 0} to
    // {2, 1}. A chest without its mark would pay twice after a restart, a mark without its chest
    // would lose the reward.
    EXPECT_EQ(found, (std::vector<std::pair<size_t, int>>{{0, -1}, {1, 0}, {1, 0}, {2, 1}}));
    EXPECT_TRUE(streak->IsComplete());
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(Collect());
    EXPECT_FALSE(streak->HasProgress());
    chests->Claim();
    // Both chests are still waiting here. The first holds the plain 100 coins, 1000 + 100 = 1100;
    // the second holds the two lots of 100 from the chest reward, which makes 1300.
    EXPECT_EQ(Coins(), 1100);
    chests->Claim();
    EXPECT_EQ(Coins(), 1300) << "a chest is not put into another one";
    EXPECT_EQ(received, 2);
}

TEST_F(StreakTest, SellsALostStreakBackOnce) {
    Win(3);
    ASSERT_TRUE(Collect());
    gameplay->OnLevelEnded.Raise(false);
    EXPECT_EQ(Stored().winStreakEvent.wins, 0);
    // Three wins are past the first milestone at 2, so the price is that of the second one, 300
    // and not 50. The dragon streak has collected nothing and costs the same: the price follows
    // the wins, not the claims.
    EXPECT_EQ(streak->GetKeepStreakPrice(), 300);
    EXPECT_EQ(dragon->GetKeepStreakPrice(), 300);
    gameplay->OnLevelEnded.Raise(false);
    EXPECT_TRUE(streak->LostProgress()) << "who has nothing more to lose keeps the offer";

    EXPECT_TRUE(streak->TryRestoreProgress());
    EXPECT_EQ(Coins(), 1000 + 100 - 300);
    EXPECT_EQ(Stored().winStreakEvent.wins, 3);
    EXPECT_FALSE(streak->LostProgress());
    EXPECT_FALSE(Collect()) << "the reward was handed over before";
    EXPECT_TRUE(dragon->LostProgress()) << "the other one is another matter";

    // Takes the 800 coins that are left, so the 300 for the dragon streak cannot be paid and its
    // wins have to stay at 0.
    inventory->Withdraw([] {
        Items all;
        all._coins = {{800}};
        return all;
    }());
    EXPECT_FALSE(dragon->TryRestoreProgress());
    EXPECT_EQ(dragon->State().wins, 0);
}

TEST_F(StreakTest, BeginsAnewWithEachCycle) {
    Win(3);
    gameplay->OnLevelEnded.Raise(false);
    streak->Init();
    EXPECT_TRUE(streak->LostProgress()) << "the same cycle goes on";
    // A later end of the cycle is what marks a new one. The win that is raised before Init does
    // not carry over, and the offer for the old streak goes as well.
    content->Content().winStreak.nextUpdateAt = Now() + 14 * Day;
    Win(1);
    streak->Init();
    EXPECT_FALSE(streak->LostProgress());
    EXPECT_EQ(Stored().winStreakEvent.wins, 0);
    EXPECT_EQ(Stored().winStreakEvent.lastClaimedMilestoneId, -1);

    // Init is left out on purpose: an end that has passed must switch the event off by itself, and
    // a win after it must not count.
    content->Content().winStreak.nextUpdateAt = Now() - 1000;
    Win(1);
    EXPECT_FALSE(streak->IsActive()) << "it is over, and the next one has yet to come";
    EXPECT_EQ(streak->State().wins, 0);
    content->Content().winStreak = {};
    streak->Init();
    EXPECT_FALSE(streak->IsActive());
}

}  // namespace
}  // namespace vantrel
