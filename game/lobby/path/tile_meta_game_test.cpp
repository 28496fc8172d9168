#include "game/level/play/level_fixture.h"
#include "game/lobby/path/tile_meta_game_feature.h"

namespace vantrel {
namespace {

TileMetaGameConfig Path() {
    TileMetaGameConfig path;
    path._tiers = {{3, 3, 4}, {5, 5, 10}};
    path._fallbackTier = {1, 2, 2};
    return path;
}

TEST(TileMetaGameConfigTest, TheLastTierRepeats) {
    const TileMetaGameConfig path = Path();
    const struct {
        int level, total, levels;
        bool isAtMark, isFull;
    } cases[] = {{1, 10, 1, false, false},  {3, 10, 3, true, false},   {10, 10, 10, true, true},
                 {11, 20, 1, false, false}, {20, 20, 10, true, false}, {30, 20, 20, true, true},
                 {31, 5, 1, true, false},   {35, 5, 5, true, true},    {37, 5, 2, false, false}};
    for (const auto& c : cases) {
        const auto progress = path.GetProgressForLevel(c.level);
        ASSERT_TRUE(progress) << c.level;
        EXPECT_EQ(progress->Tier->TotalLevelsRequired(), c.total) << c.level;
        EXPECT_EQ(progress->Levels, c.levels) << c.level;
        EXPECT_EQ(progress->IsAtMark(), c.isAtMark) << c.level;
        EXPECT_EQ(progress->IsFull(), c.isFull) << c.level;
    }
    TileMetaGameConfig finite = path;
    finite._allowFallbackTier = false;
    EXPECT_TRUE(finite.GetProgressForLevel(30));
    EXPECT_FALSE(finite.GetProgressForLevel(31));
}

class TileMetaGameTest : public LevelTest {
protected:
    TileMetaGameTest() {
        core.assets.data["config/FeatureConfigs/TileMetaGameConfig"] =
            R"({"_tiers": [{"Step3LevelsRequired": 5},
                {"Step1LevelsRequired": 5, "Step2LevelsRequired": 10, "Step3LevelsRequired": 12,
                "Reward": {"_coins": [{"_amount": 50}]}}]})";
        path = &Add<TileMetaGameFeature>();
        LoadPlayer();
    }
    void Win(int level) {
        user->UserStateData()->currentLevel = level;
        user->SaveTogether([this] { gameplay->OnLevelEnded.Raise(true); });
    }

    TileMetaGameFeature* path = nullptr;
};

TEST_F(TileMetaGameTest, ShowsEachMarkOnceAndAPresentUntilItIsTaken) {
    int shown = 0;
    const Subscription closed =
        core.services.Resolve<PopupService>()->OnPopupClosed.Add([&](PopupControllerCore&) { ++shown; });
    for (const auto& [level, expected] : {std::pair(19, 1), {31, 3}}) {
        shown = 0;
        Win(level);
        for (int visit = 0; visit < 3; ++visit) {
            path->CheckAndShowPopup();
            SeePopups();
        }
        EXPECT_EQ(shown, expected) << level;
    }
}

TEST_F(TileMetaGameTest, PaysForAFullPathOnce) {
    Win(4);  // the end of a stretch without a reward, which must not hide the next one
    Win(30);
    EXPECT_TRUE(Stored().pendingGrants.empty());
    Win(31);
    EXPECT_EQ(Stored().pendingGrants.size(), 1u) << "nothing is lost when the game ends here";
    path->CheckAndShowPopup();
    core.services.Resolve<PopupService>()->CloseAllPopups(PopupCloseCommand::Close);
    EXPECT_EQ(Stored().pendingGrants.size(), 1u) << "the player has left before it came";
    path->DoubleReward();
    for (int i = 0; i < 2; ++i) path->DepositReward();
    path->DoubleReward();  // the film ended too late
    EXPECT_EQ(Stored().currencyData.coins, 1100);
    EXPECT_FALSE(path->WaitingReward().Any());
}

}  // namespace
}  // namespace vantrel
