#include "game/events/symbols/yin_yang_feature.h"

#include "game/events/base/live_event_fixture.h"

namespace vantrel {
namespace {

/// Milestones of 10 and 20 symbols, each with 100 coins.
class YinYangTest : public LiveEventTest<> {
protected:
    YinYangTest() {
        event = &Add<YinYangFeature>();
        LoadPlayer();
        YinYangEventGameContent settings;
        settings.active = true;
        settings.milestones = {{10, "", {CoinReward(100)}}, {20, "", {CoinReward(100)}}};
        settings.yinYangTilesAmount = {{12, 3}};
        content->GameContent(&YinYangSettings::yinYangDash) = {settings, Now() + 7 * Day};
        event->Init();
    }

    /// Plays a level with so many matched pairs.
    void Play(int symbols, bool isWon = true) {
        GameplayLevel level = BuildLevel();
        TileData half;
        half.SpecialTileType = SpecialTileType::Yin;
        const GameplayTileData tile(1, half, 0);
        for (int i = 0; i < symbols; ++i) gameplay->OnTilesMatched.Raise(tile);
        gameplay->OnLevelEnded.Raise(isWon);
        user->SaveUserData();
    }
    GameplayLevel BuildLevel() {
        SingleBoard board;
        for (int i = 0; i < 24; ++i) board.TilesList.push_back({.Id = i + 1, .Position = {2 * i, 0}});
        GameplayLevel level({.BoardsList = {board}}, random);
        gameplay->OnLevelBuilt.Raise(level);
        return level;
    }
    int PairsIn(const GameplayLevel& level) const {
        return level.BoardsList[0].GetSpecialTilesCount(SpecialTileType::Yin);
    }

    YinYangFeature* event = nullptr;
};

TEST_F(YinYangTest, CountsWhatWasMatchedInWonLevels) {
    EXPECT_EQ(PairsIn(BuildLevel()), 3);
    Play(5, false);
    EXPECT_EQ(event->State().availableSymbols, 0);
    Play(20);
    Play(5);
    EXPECT_EQ(event->State().availableSymbols, 25);
    const auto progress = event->TryGetMilestoneProgress();
    ASSERT_TRUE(progress);
    EXPECT_EQ(progress->Current, 10) << "the first milestone was reached before the last level";
    EXPECT_EQ(progress->Target, 20);
    EXPECT_EQ(progress->Update, 5);

    Items gift;
    gift._yinYang = {{2}};
    inventory->Deposit(gift);
    EXPECT_EQ(event->State().availableSymbols, 27);
}

TEST_F(YinYangTest, SymbolsNeverFallBelowZero) {
    Play(4);
    event->UpdateEventProgress(nullptr, {});
    Play(2);
    Items correction;
    correction._yinYang = {{-5}};
    inventory->Deposit(correction);
    EXPECT_EQ(event->State().collectedSymbols, 1);
    inventory->Deposit(correction);
    EXPECT_EQ(event->State().collectedSymbols + event->State().availableSymbols, 0);
}

/// Every saved record must have as many rewards as completed milestones.
TEST_F(YinYangTest, PaysEachMilestoneOnceWheneverItIsKilled) {
    int writes = 0;
    const auto look = [&] {
        const UserStateData stored = Stored();
        EXPECT_EQ(CoinsOf(stored), 1000 + 100 * stored.Part<YinYangRecord>().yinYangEvent.milestoneIndex);
        ++writes;
    };
    const Subscription deposits = chests->OnItemUpdate.Add([&](BaseItemFeature&) { look(); });
    const Subscription saves = user->OnSaveUserState.Add([&](SaveUsrStateReason) { look(); });
    Play(34);
    int received = 0;
    const auto count = [&] {
        const bool isCompleted = event->UpdateEventProgress(nullptr, [&] { ++received; });
        look();
        return isCompleted;
    };
    EXPECT_TRUE(count());
    EXPECT_EQ(event->State().availableSymbols, 24);
    EXPECT_TRUE(count());
    EXPECT_FALSE(count());
    EXPECT_TRUE(event->AreMilestonesCompleted());
    EXPECT_EQ(Coins(), 1200);
    EXPECT_EQ(received, 2);
    EXPECT_GT(writes, 5);
    EXPECT_EQ(PairsIn(BuildLevel()), 0) << "there is nothing left to win";
    EXPECT_FALSE(event->TryGetMilestoneProgress());
}

TEST_F(YinYangTest, KeepsWhatASmallerStepLeavesOver) {
    Play(8);
    event->UpdateEventProgress(nullptr, {});
    content->GameContent(&YinYangSettings::yinYangDash).data->milestones[0].symbolsRequired = 5;
    Play(1);
    EXPECT_TRUE(event->UpdateEventProgress(nullptr, [] {}));
    EXPECT_EQ(event->State().availableSymbols, 4);
}

TEST_F(YinYangTest, ShowsTheLobbyEachSymbolOnce) {
    const auto expect = [this](int gained, float before, float now) {
        const LobbyProgress progress = event->TakeLobbyProgress();
        EXPECT_EQ(progress.gained, gained);
        EXPECT_FLOAT_EQ(progress.before, before);
        EXPECT_FLOAT_EQ(progress.now, now);
    };
    expect(0, 0, 0);
    Play(4);
    expect(4, 0, 0.4f);
    event->UpdateEventProgress(nullptr, {});
    expect(0, 0.4f, 0.4f);
    Play(8);
    expect(8, 0.4f, 1);
    event->UpdateEventProgress(nullptr, [] {});
    expect(2, 0, 0.1f);
    Play(3);
    int told = 0;
    const Subscription button = event->OnStateUpdated.Add([&] { ++told; });
    event->UpdateEventProgress(nullptr, {});
    EXPECT_EQ(told, 1) << "a gain that the lobby has yet to show is none any more";
    expect(0, 0.25f, 0.25f);
}

TEST_F(YinYangTest, SymbolsThatComeWithoutACycleWaitForTheNextOne) {
    auto& server = content->GameContent(&YinYangSettings::yinYangDash);
    Play(3);
    server.nextUpdateAt = event->State().endTime = Now() - 1000;
    event->Init();
    EXPECT_FALSE(event->IsActive());
    Items gift;
    gift._yinYang = {{4}};
    inventory->Deposit(gift);
    server.nextUpdateAt = Now() + 14 * Day;
    event->Init();
    EXPECT_EQ(Stored<YinYangRecord>().yinYangEvent.availableSymbols, 4) << "the 3 are of the last cycle";
}

TEST_F(YinYangTest, CanBeEndedByTesters) {
    for (int i = 0; i < 2; ++i) {
        Play(34);
        event->ForceCompleteEvent();
        ASSERT_TRUE(event->UntoldEnd());
        event->CloseCycle(*event->UntoldEnd());
        EXPECT_FALSE(event->UntoldEnd());
        EXPECT_EQ(CoinsOf(Stored()), 1100 + 100 * i) << "what is left over after a milestone is lost";
    }
    EXPECT_TRUE(event->IsActive());
    EXPECT_EQ(event->State().availableSymbols, 0);
}

TEST_F(YinYangTest, PaysAtTheEndWhatTheCycleHasPromised) {
    auto& server = content->GameContent(&YinYangSettings::yinYangDash);
    const auto beginNextCycle = [&](int required, int coins) {
        server.data->milestones = {{required, "", {CoinReward(coins)}}};
        server.nextUpdateAt = *server.nextUpdateAt + 7 * Day;
        event->Init();
        EXPECT_TRUE(event->UntoldEnd());
        event->CloseCycle(*event->UntoldEnd());
    };
    Play(12);
    beginNextCycle(20, 70);
    EXPECT_EQ(CoinsOf(Stored()), 1100);
    Play(12);
    beginNextCycle(10, 70);
    EXPECT_EQ(CoinsOf(Stored()), 1100) << "there were 20 to find";
}

}  // namespace
}  // namespace vantrel
