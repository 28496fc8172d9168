#include "game/goods/inventory/player_fixture.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/left_board.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/pastimes/taps/tap_into_it_challenge_records.h"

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

TEST_F(TapIntoItChallengeTest, SavesTheBoardWithTheCrownThatChangedIt) {
    const Subscription saves = user->OnSaveUserState.Add([&](SaveUsrStateReason) {
        const UserStateData& now = *user->UserStateData();
        const auto taken = static_cast<int64_t>(
            now.Part<TapIntoItChallengeRecord>().tapIntoItChallengeLevelState.inventoryTiles.size());
        EXPECT_EQ(now.currencyData.crowns, 2 - taken);
    });
    TapIntoItChallengeLevelState board;
    board.boardTiles = {1, 2};
    board.inventoryTiles = {3};
    EXPECT_TRUE(taps->OnTileTaken(board)) << "one crown is left";
    board.inventoryTiles = {3, 2};
    EXPECT_FALSE(taps->OnTileTaken(board));
    ASSERT_TRUE(taps->LeftBoard());
    EXPECT_EQ(Stored<TapIntoItChallengeRecord>().tapIntoItChallengeLevelState.inventoryTiles,
              board.inventoryTiles);
}

TEST_F(TapIntoItChallengeTest, PaysForCoinsAtOnce) {
    GameplayTileData coin(1, {}, 0);
    coin.SpecialTileType = SpecialTileType::Reward;
    coin.IconIndex = static_cast<int>(RewardTileType::Coin);
    SceneObject& place = scene.Create("tile");
    taps->OnTilesMatched(coin, place);
    EXPECT_EQ(Stored().currencyData.coins, 1010);
    coin.SpecialTileType = SpecialTileType::Undefined;
    taps->OnTilesMatched(coin, place);
    EXPECT_EQ(Stored().currencyData.coins, 1010);
}

}  // namespace
}  // namespace vantrel
