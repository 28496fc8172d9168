#include "game/goods/inventory/life_item_feature.h"
#include "game/level/play/shipped_content_fixture.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/pastimes/taps/tap_into_it_challenge_records.h"

namespace vantrel {
namespace {

class TapIntoItChallengeTest : public ShippedContentTest {
protected:
    TapIntoItChallengeTest() {
        taps = &Add<TapIntoItChallengeFeature>();
        Add<CrownItemFeature>();
        Add<LifeItemFeature>();
        LoadPlayer();
        Use("config", "TapIntoItChallengeLevelConfig",
            R"({"_levelAssets": ["tc_lvl_1", "tc_lvl_2"], "_availableFromLevel": 36})");
        Items crowns;
        crowns._crowns = {{2}};
        inventory->Deposit(crowns);
        taps->LoadLevelConfig({});
        LetItLoad();
    }

    TapIntoItChallengeFeature* taps = nullptr;
};

TEST_F(TapIntoItChallengeTest, TakesACrownForEachTouch) {
    EXPECT_TRUE(taps->CanPayTouch());
    taps->OnTouched();
    EXPECT_TRUE(taps->CanPayTouch());
    taps->OnTouched();
    EXPECT_FALSE(taps->CanPayTouch());
    EXPECT_EQ(Stored().currencyData.crowns, 0);
}

TEST_F(TapIntoItChallengeTest, GivesBackWhatABoardHasCostThatAnUpdateHasChanged) {
    taps->OnTouched();
    taps->OnTouched();
    taps->OnLeftBoardLost();
    taps->OnLeftBoardLost();
    EXPECT_EQ(Stored().currencyData.crowns, 2);
    taps->OnTouched();
    (void)taps->OnWon();  // that one has had its end
    taps->OnTouched();
    taps->OnLeftBoardLost();
    EXPECT_EQ(Stored().currencyData.crowns, 1);
}

TEST_F(TapIntoItChallengeTest, PaysForCoinsAtOnce) {
    GameplayTileData coin(1, {}, 0);
    coin.SpecialTileType = SpecialTileType::Reward;
    coin.IconIndex = static_cast<int>(RewardTileType::Coin);
    SceneObject& place = scene.Create("tile");
    taps->OnTilesMatched(coin, place);
    EXPECT_EQ(Stored().currencyData.coins, 1001);
    coin.SpecialTileType = SpecialTileType::Undefined;
    taps->OnTilesMatched(coin, place);
    EXPECT_EQ(Stored().currencyData.coins, 1001);
}

TEST_F(TapIntoItChallengeTest, CountsNoHeartWhileNoLifeIsMissing) {
    inventory->Deposit(Some(ItemType::Lives, features->Resolve<LifeItemFeature>()->MaxLives()));
    GameplayTileData heart(1, {}, 0);
    heart.SpecialTileType = SpecialTileType::Reward;
    heart.IconIndex = static_cast<int>(RewardTileType::Heart);
    taps->OnTilesMatched(heart, scene.Create("tile"));
    bool hasLeft = false;
    taps->OnLeaving([&] { hasLeft = true; });  // with something found, it would be shown first
    EXPECT_TRUE(hasLeft);
}

TEST_F(TapIntoItChallengeTest, TheNextBoardWaitsAlsoAfterARestart) {
    const auto next = taps->OnWon();
    taps->LoadLevelConfig({});  // begins with the first board
    LetItLoad();
    taps->LoadLevel([](const LevelData*) {});
    taps->SaveCurrentLevelState({});
    EXPECT_EQ(Stored().Part<TapIntoItChallengeRecord>().tapIntoItChallengeLevelState.levelName, "tc_lvl_2");
}

/// At once when a level is lost: who ends the game before the question whether to go on keeps them.
TEST_F(TapIntoItChallengeTest, PaysTheCrownsThatWereSeenToRise) {
    GameplayTileData tile(1, {}, 0);
    const auto match = [&](SpecialTileType kind) {
        tile.SpecialTileType = kind;
        gameplay->OnTilesMatched.Raise(tile);
    };
    match(SpecialTileType::Undefined);  // before the challenge is open
    taps->SetDebugEnabled(true);
    match(SpecialTileType::Undefined);
    match(SpecialTileType::Yin);
    gameplay->OnPlayStopped.Raise();
    EXPECT_EQ(taps->Crowns(), 2 + 1);
    match(SpecialTileType::Hammer);
    taps->SetDebugEnabled(false);
    gameplay->OnLevelEnded.Raise(true);
    EXPECT_EQ(taps->Crowns(), 2 + 1 + 1);
}

}  // namespace
}  // namespace vantrel
