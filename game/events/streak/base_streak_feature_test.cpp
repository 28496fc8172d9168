#include "game/events/streak/base_streak_feature.h"

#include "engine/records/json.h"
#include "game/events/base/live_event_fixture.h"
#include "game/goods/ads/ads_records.h"

namespace vantrel {
namespace {

/// Both events are on from level 10.
class StreakTest : public LiveEventTest<> {
protected:
    StreakTest() {
        streak = &Add<WinStreakFeature>();
        dragon = &Add<DragonStreakFeature>();
        LoadPlayer();
        const ItemGameContent coins = CoinReward(100);
        const ItemGameContent chest{
            .amount = 1, .type = "chest", .variant = {}, .skin = {}, .contents = {coins, coins}};
        WinStreakContent settings;
        settings.active = true;
        settings.unlockLevel = 10;
        settings.milestones = {{.winsRequired = 2, .reward = coins, .keepProgressPrice = 50},
                               {.winsRequired = 2, .reward = chest, .keepProgressPrice = 300}};
        content->GameContent(&StreakSettings::winStreak) = {settings, Now() + 7 * Day};
        content->GameContent(&StreakSettings::dragonStreak) = {settings, Now() + 3 * Day};
        streak->Init();
        dragon->Init();
    }

    void Win(int times = 1) {
        for (int i = 0; i < times; ++i) gameplay->OnLevelEnded.Raise(true);
    }
    /// Takes what is in the chest, if there is one.
    bool Collect() {
        if (!streak->CollectMilestone(nullptr, [] {})) return false;
        chests->Claim();
        return true;
    }

    BaseStreakFeature *streak = nullptr, *dragon = nullptr;
};

TEST_F(StreakTest, PaysEachRewardOnceAndTogetherWithItsMark) {
    Win(1);
    EXPECT_FALSE(Collect());
    Win(5);
    EXPECT_EQ(streak->EventState().wins, 4) << "there is nothing beyond the last one";
    std::vector<std::pair<int64_t, int>> found;  // coins, and the milestone that is marked as paid
    const auto look = [&] {
        const UserStateData stored = Stored();
        found.emplace_back(CoinsOf(stored),
                           stored.Part<StreakRecord>().winStreakEvent.lastClaimedMilestoneId);
    };
    const Subscription payments = chests->OnItemUpdate.Add([&](BaseItemFeature&) { look(); });
    int received = 0;
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(streak->CollectMilestone(nullptr, [&] { ++received; }));
        look();
    }
    EXPECT_EQ(found, (std::vector<std::pair<int64_t, int>>{{1100, 0}, {1100, 0}, {1300, 1}}));
    EXPECT_TRUE(streak->IsComplete());
    EXPECT_FALSE(Collect());
    EXPECT_FALSE(streak->HasStreakProgress());
    EXPECT_EQ(Coins(), 1100) << "what comes in no chest needs none";
    EXPECT_EQ(received, 1);
    chests->Claim();
    EXPECT_EQ(Coins(), 1300);
    EXPECT_EQ(received, 1) << "the chest still covers what would follow";
    chests->ShowNextChest();  // as its popup does when it has gone
    EXPECT_EQ(received, 2);
}

TEST_F(StreakTest, AdvertisementsDoubleALimitedNumberOfChestsInEachCycle) {
    WinStreakContent& settings = *content->GameContent(&StreakSettings::winStreak).data;
    settings.adSettings.maxDoubleRewardsPerCycle = 1;
    settings.milestones.assign(3, settings.milestones[1]);
    auto& offers = content->GameContent(&AdsSettings::adPlacementFlags).data.emplace();
    offers.active = offers.winStreak.doubleRewards = true;
    Win(6);
    for (const bool canDouble : {true, false}) {
        ASSERT_TRUE(streak->CollectMilestone(nullptr, [] {}));
        EXPECT_EQ(chests->CanDouble(), canDouble);
        chests->Double();
        chests->Claim();
    }
    streak->EventState().doubleRewardsUsed = 0;
    ASSERT_TRUE(streak->CollectMilestone(nullptr, [] {}));
    content->GameContent(&StreakSettings::winStreak).nextUpdateAt = Now() + 14 * Day;
    streak->Init();
    chests->Double();
    EXPECT_EQ(streak->EventState().doubleRewardsUsed, 0) << "it was won in the last one";
}

TEST_F(StreakTest, SellsALostStreakBackOnce) {
    Win(3);
    ASSERT_TRUE(Collect());
    gameplay->OnLevelEnded.Raise(false);
    EXPECT_EQ(Coins(), 1100) << "the dragon's first reward was reached, and is lost";
    EXPECT_EQ(Stored<StreakRecord>().winStreakEvent.wins, 0);
    EXPECT_EQ(streak->GetKeepStreakPrice(), 300);
    EXPECT_EQ(dragon->GetKeepStreakPrice(), 300);
    gameplay->OnLevelEnded.Raise(false);
    EXPECT_TRUE(streak->TryGetLostProgress()) << "who has nothing more to lose keeps the offer";

    EXPECT_TRUE(streak->TryRestoreProgress());
    EXPECT_EQ(Coins(), 1100 - 300);
    EXPECT_EQ(Stored<StreakRecord>().winStreakEvent.wins, 3);
    EXPECT_FALSE(streak->TryGetLostProgress());
    EXPECT_FALSE(Collect()) << "the reward was handed over before";
    EXPECT_TRUE(dragon->TryGetLostProgress()) << "the other one is another matter";

    inventory->Withdraw([] {
        Items all;
        all._coins = {{800}};
        return all;
    }());
    EXPECT_FALSE(dragon->TryRestoreProgress());
    EXPECT_EQ(dragon->EventState().wins, 0);
}

TEST_F(StreakTest, TheLastLostStreakIsForSaleWithWhatWasNotFetched) {
    for (const int wins : {1, 3, 2}) {
        Win(wins);
        gameplay->OnLevelEnded.Raise(false);
    }
    ASSERT_TRUE(streak->TryGetLostProgress());
    EXPECT_EQ(streak->TryGetLostProgress()->wins, 2);
    EXPECT_FALSE(Collect());
    EXPECT_TRUE(streak->TryRestoreProgress());
    EXPECT_TRUE(Collect());
    EXPECT_EQ(Coins(), 1000 - 50 + 100);
}

TEST_F(StreakTest, OnlyTheLevelDecidesWhoTakesPart) {
    content->GameContent(&StreakSettings::winStreak).data->active = false;
    EXPECT_TRUE(streak->IsActive());
    content->GameContent(&StreakSettings::winStreak).data->unlockLevel = 31;
    EXPECT_FALSE(streak->IsActive());
}

TEST_F(StreakTest, ReportsHowFarThePlayerIs) {
    Win(3);
    ASSERT_TRUE(Collect());
    Value::Map properties;
    gameplay->OnSendEgsEvent.Raise(properties);
    EXPECT_EQ(ToJson(Value(properties)),
              R"({"is_win_streak":true,"current_streak_id":3,"streak_required":4,)"
              R"("is_dragon_streak":true,"current_streak_idDragon":3,"streak_requiredDragon":2})");

    const auto progress = dragon->TryGetMilestoneProgress();
    ASSERT_TRUE(progress);
    EXPECT_EQ(progress->Current, 3);
    EXPECT_EQ(progress->Target, 2);
    EXPECT_TRUE(progress->Reward.HasChest());
    content->GameContent(&StreakSettings::dragonStreak) = {};
    EXPECT_FALSE(dragon->TryGetMilestoneProgress());
}

TEST_F(StreakTest, ShowsTheLobbyTheFirstWinAfterALostStreak) {
    Win(3);
    EXPECT_EQ(streak->TakeLobbyProgress().gained, 3);
    gameplay->OnLevelEnded.Raise(false);
    EXPECT_EQ(streak->TakeLobbyProgress().gained, 0);
    streak->ForgetLostProgress();
    Win(1);
    EXPECT_EQ(streak->TakeLobbyProgress().gained, 1);
}

TEST_F(StreakTest, GrowsNoFurtherThanItsTop) {
    Win(4);
    EXPECT_FALSE(streak->WasAtTop());
    Win(1);
    EXPECT_EQ(streak->EventState().wins, 4);
    EXPECT_TRUE(streak->WasAtTop());
    gameplay->OnLevelEnded.Raise(false);
    Win(1);
    EXPECT_FALSE(streak->WasAtTop());
}

TEST_F(StreakTest, IsSkippedWithoutAnyReward) {
    Win(2);
    streak->SkipWs();
    EXPECT_TRUE(streak->IsComplete());
    EXPECT_FALSE(Collect());
    EXPECT_EQ(CoinsOf(Stored()), 1000);
}

TEST_F(StreakTest, BeginsAnewWithEachCycle) {
    Win(3);
    gameplay->OnLevelEnded.Raise(false);
    streak->Init();
    EXPECT_TRUE(streak->TryGetLostProgress()) << "the same cycle goes on";
    content->GameContent(&StreakSettings::winStreak).nextUpdateAt = Now() + 14 * Day;
    Win(1);
    streak->Init();
    EXPECT_FALSE(streak->TryGetLostProgress());
    EXPECT_EQ(Stored<StreakRecord>().winStreakEvent.wins, 0);
    EXPECT_EQ(Stored<StreakRecord>().winStreakEvent.lastClaimedMilestoneId, -1);

    content->GameContent(&StreakSettings::winStreak).nextUpdateAt = Now() - 1000;
    Win(1);
    EXPECT_FALSE(streak->IsActive()) << "it is over, and the next one has yet to come";
    core.preferences.SetText("WinStreakOldProgress", R"({"wins": 1})");
    const int64_t coins = Coins();
    streak->TryRestoreProgress();
    EXPECT_EQ(Coins(), coins) << "there is nothing left to buy back";
    EXPECT_EQ(streak->EventState().wins, 0);
    content->GameContent(&StreakSettings::winStreak) = {};
    streak->Init();
    EXPECT_FALSE(streak->IsActive());
}

}  // namespace
}  // namespace vantrel
