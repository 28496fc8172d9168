#include "game/goods/inventory/player_fixture.h"
#include "game/level/play/gameplay_feature.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"

namespace vantrel {
namespace {

class TapIntoItChallengeTest : public PlayerTest {
protected:
    TapIntoItChallengeTest() {
        Add<GameplayFeature>();
        taps = &Add<TapIntoItChallengeFeature>();
        Add<CrownItemFeature>();
        LoadPlayer();
        Items crowns;
        crowns._crowns = {{2}};
        inventory->Deposit(crowns);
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

}  // namespace
}  // namespace vantrel
