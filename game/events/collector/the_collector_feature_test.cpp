/*
 * Plays levels by raising the gameplay signals by hand: a level is built, icons are matched, and
 * it ends as won or lost. The fixture puts two tiers into the content and starts the event, Win
 * feeds it tiles, and the tests read the record, the stored coins and the report to see what came
 * of them. One raised match counts as three tiles.
 */
#include "game/events/collector/the_collector_feature.h"

#include "game/events/base/live_event_fixture.h"
#include "game/level/play/shipped_content_fixture.h"

namespace vantrel {
namespace {

/// Two tiers, of 6 tiles in an hour and 9 in two, each for 100 coins. The icons are the real ones.
class CollectorTest : public LiveEventTest<ShippedContentTest> {
protected:
    // The tiers must be in the content before Init, which begins the cycle with the first of them.
    // They last one and two hours against the seven days of the cycle, so a tier's own time runs
    // out first.
    CollectorTest() {
        event = &Add<TheCollectorFeature>();
        LoadPlayer();
        gameplay->FetchData({});
        LetItLoad();
        TheCollectorGameContent settings;
        settings.active = true;
        settings.tiers = {{6, 60, CoinReward(100)}, {9, 120, CoinReward(100)}};
        content->GameContent(&TheCollectorSettings::theCollector) = {settings, Now() + 7 * Day};
        event->Init();
    }

    /// Ends a level in which so many triples of the wanted icon were matched, and one of another.
    void Win(int triples, bool isWon = true) {
        GameplayLevel level({}, random);
        gameplay->OnLevelBuilt.Raise(level);
        GameplayTileData tile(1, {}, 0);
        tile.TileType = event->GetCurrentTile()->Type;
        for (int i = 0; i < triples; ++i) gameplay->OnTilesMatched.Raise(tile);
        // The neighbouring icon must not count: Win(1) brings 3 tiles, not 6.
        ++tile.TileType;
        gameplay->OnTilesMatched.Raise(tile);
        gameplay->OnLevelEnding.Raise(isWon);
        user->SaveUserData();
    }
    const vantrel::TheCollectorData& Data() const { return event->TheCollectorData(); }

    TheCollectorFeature* event = nullptr;
};

TEST_F(CollectorTest, PaysEachTierOnceAndThenWantsAnotherTile) {
    int completed = 0;
    // Checked at each save as well as after each round, so that a payment at the wrong moment
    // shows.
    const auto look = [&] { EXPECT_EQ(CoinsOf(Stored()), 1000 + 100 * completed); };
    const Subscription saves = user->OnSaveUserState.Add([&](SaveUsrStateReason) { look(); });
    const auto lastLevel = [this] {
        const auto progress = event->TryGetMilestoneProgress();
        return std::pair(progress->Current, progress->Update);
    };
    // Four rounds over two tiers give the indices 0, 1, 0, 1: after the last tier comes the first
    // again.
    for (int round = 0; round < 4; ++round) {
        const std::string tile = Data().tileSpriteName;
        EXPECT_EQ(Data().tierIndex, round % 2);
        Win(1);
        EXPECT_FALSE(event->Complete());
        // At 3 tiles the tier is incomplete, so claiming must change neither the count nor the
        // coins.
        event->ClaimReward(nullptr, [] {});
        EXPECT_EQ(Data().collectedAmount, 3);
        const int all = event->CurrentTier().collectAmount;
        // Four triples are 12 tiles, 15 with the 3 from before. The count stops at 6 or 9, so the
        // update is 3 or 6.
        Win(4);
        EXPECT_EQ(lastLevel(), std::pair(3, all - 3)) << "and nothing from the level before";
        Win(1);
        EXPECT_EQ(Data().collectedAmount, all) << "nothing comes on top";
        EXPECT_EQ(lastLevel(), std::pair(all, 0));
        EXPECT_EQ(event->TakeLobbyProgress().gained, Data().collectedAmount);
        // The second call meets the next tier, still empty, and must not pay again.
        for (int i = 0; i < 2; ++i) event->ClaimReward(nullptr, [] {});
        ++completed;
        look();
        EXPECT_NE(Data().tileSpriteName, tile);
        EXPECT_EQ(Data().collectedAmount, 0);
    }
    for (int i = 0; i < 5; ++i) chests->Claim();
    EXPECT_EQ(Coins(), 1400);
}

TEST_F(CollectorTest, TakesTriplesWithAJokerToo) {
    GameplayTileData joker(1, {}, 0);
    joker.SpecialTileType = SpecialTileType::Joker;
    joker.TileType = event->GetCurrentTile()->Type;
    gameplay->OnTilesMatched.Raise(joker);
    gameplay->OnLevelEnding.Raise(true);
    EXPECT_EQ(Data().collectedAmount, 3);
}

TEST_F(CollectorTest, TheReportOfAWinCountsTheTilesOfThatLevel) {
    GameplayTileData tile(1, {}, 0);
    tile.TileType = event->GetCurrentTile()->Type;
    gameplay->OnTilesMatched.Raise(tile);
    Value::Map report;
    const Subscription reports =
        gameplay->OnSendEgsEvent.Add([&](const Value::Map& properties) { report = properties; });
    gameplay->WinLevel();
    EXPECT_EQ(Value(report).Find("collector_tiles_collected")->Text(), "3 / 6");
}

TEST_F(CollectorTest, ForgetsTheTilesOfALostLevel) {
    Win(1, false);
    // No level is built in between, so tiles kept from the lost one would be added here.
    gameplay->OnLevelEnding.Raise(true);  // a coin rush, where he wants nothing
    EXPECT_EQ(Data().collectedAmount, 0);
}

TEST_F(CollectorTest, LetsATierEndWithItsTimeUnlessItsRewardWaits) {
    const auto letTimePass = [this] {
        event->TheCollectorData().endsAt = Now() - 1;
        event->CheckEventSchedule();
    };
    Win(1);
    letTimePass();
    EXPECT_EQ(Data().tierIndex, 1);
    EXPECT_EQ(Data().collectedAmount, 0);
    // Three triples fill the 9 of the second tier, and its waiting reward then keeps it from
    // running out.
    Win(3);
    letTimePass();
    EXPECT_EQ(Data().tierIndex, 1);
    EXPECT_TRUE(event->Complete());

    // With a later nextUpdateAt, Init begins a new cycle. The unclaimed reward is dropped: the
    // coins stay at 1000 and the first tier is back.
    content->GameContent(&TheCollectorSettings::theCollector).nextUpdateAt = Now() + 14 * Day;
    event->Init();
    EXPECT_TRUE(event->IsActive());
    EXPECT_FALSE(event->Complete()) << "the cycle does not wait for it";
    EXPECT_EQ(CoinsOf(Stored()), 1000);
    EXPECT_EQ(Data().tierIndex, 0);
}

}  // namespace
}  // namespace vantrel
