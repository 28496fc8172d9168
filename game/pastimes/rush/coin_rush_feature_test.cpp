#include "game/pastimes/rush/coin_rush_feature.h"

#include "game/goods/inventory/life_item_feature.h"
#include "game/level/play/shipped_content_fixture.h"

namespace vantrel {
namespace {

using namespace std::chrono;

class CoinRushTest : public ShippedContentTest {
protected:
    CoinRushTest() {
        Add<LifeItemFeature>();
        rush = &Add<CoinRushFeature>();
        LoadPlayer();
        features->Resolve<LevelFeature>()->SetLevel(LevelOfCoins);
        LetItLoad();
    }
    void Match(RewardTileType kind) {
        GameplayTileData tile(1, {}, 0);
        tile.SpecialTileType = SpecialTileType::Reward;
        tile.IconIndex = static_cast<int>(kind);
        rush->OnTilesMatched(tile, scene.Create("tile"));
    }

    static constexpr int LevelOfCoins = 14;

    CoinRushFeature* rush = nullptr;
};

TEST_F(CoinRushTest, PaysWhatWasFoundHoweverItEnds) {
    const LevelData* level = nullptr;
    rush->LoadLevel([&](const LevelData* loaded) { level = loaded; });
    LetItLoad();
    ASSERT_TRUE(level && level->IsCoinRush && level->Time > 0);
    rush->OnStarted();
    Match(RewardTileType::Coin);
    rush->OnStarted();  // once more, from the beginning
    Match(RewardTileType::Coin);
    Match(RewardTileType::Flower);
    Match(RewardTileType::Coin);
    Match(RewardTileType::Undefined);
    gameplay->CollectedClovers = 2;  // by a joker
    (void)rush->OnWon();
    EXPECT_EQ(Stored().currentLevel, LevelOfCoins + 1);
    ASSERT_EQ(Stored().pendingGrants.size(), 1u);
    EXPECT_EQ(TotalOf(Stored().pendingGrants[0].items._coins), 2);
    EXPECT_EQ(TotalOf(Stored().pendingGrants[0].items._clovers), 3);
}

TEST_F(CoinRushTest, CountsNoHeartThatBringsNoLife) {
    inventory->Deposit(Some(ItemType::Lives, features->Resolve<LifeItemFeature>()->MaxLives()));
    for (const int missing : {0, 2}) {
        inventory->Deposit(Some(ItemType::Lives, -missing));
        rush->OnStarted();
        for (int i = 0; i < 3; ++i) Match(RewardTileType::Heart);
        (void)rush->OnWon();
        EXPECT_EQ(TotalOf(Stored().pendingGrants.back().items._lives), missing);
    }
}

TEST_F(CoinRushTest, HasALevelForEachDayInTurn) {
    const struct {
        sys_days day;
        int levels, number;
    } cases[] = {{2026y / January / 1, 30, 2},  {2026y / January / 29, 30, 30}, {2026y / January / 30, 30, 1},
                 {2026y / January / 31, 30, 2}, {2024y / December / 31, 30, 7}, {2026y / May / 5, 1, 1},
                 {2026y / May / 5, 0, 126}};
    for (const auto& [day, levels, number] : cases) {
        EXPECT_EQ(CoinRushFeature::LevelOf(day, levels), number) << day.time_since_epoch().count();
        EXPECT_EQ(CoinRushFeature::LevelOf(day + 23h, levels), number);
    }
    bool isThere = false;
    rush->LoadLevelData([&](const LevelData* level) { isThere = level && level->IsCoinRush; });
    LetItLoad();
    EXPECT_TRUE(isThere && rush->CurrentLevelData()->IsCoinRush);
    const int ofTheDay = rush->CurrentLevelNumber();
    for (const auto& [wanted, number] : {std::pair(1, 1), {2, 2}, {3, 3}, {0, ofTheDay}, {4, ofTheDay}}) {
        rush->SetDebugLevel(wanted);
        rush->LoadLevelData([](const LevelData*) {});
        EXPECT_EQ(rush->CurrentLevelNumber(), number);
    }
}

}  // namespace
}  // namespace vantrel
