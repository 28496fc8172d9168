#include "game/level/boost/zen_boost_feature.h"

#include "framework/states/fsm.h"
#include "game/ground/debug/debug_features.h"
#include "game/level/play/ftue_records.h"
#include "game/level/play/shipped_content_fixture.h"

namespace vantrel {
namespace {

/// The player is at level 30, from which on there are petals.
class ZenBoostTest : public ShippedContentTest {
protected:
    ZenBoostTest() {
        core.services.Inject<ClientFSM>(std::make_shared<ClientFSM>());
        features->Inject<DebugSkipAnimationFeature>(
            std::make_shared<DebugSkipAnimationFeature>(core.preferences));
        boost = &Add<ZenBoostFeature>();
        LoadPlayer();
        ZenBoostGameContent settings;
        settings.active = true;
        settings.unlockLevel = 30;
        settings.levelStreak = 5;
        content->GameContent(&ZenBoostSettings::zenBoost) = {settings, {}};
        Use("config", "ZenBoostConfig", R"({"isEnabled": true})");
        boost->FetchZenBoostConfig({});
        LetItLoad();
    }

    int End(bool isWon) {
        gameplay->OnLevelEnded.Raise(isWon);
        return boost->GetProgress();
    }

    ZenBoostFeature* boost = nullptr;
};

TEST_F(ZenBoostTest, CountsWinsInARowUpToThree) {
    for (const int progress : {1, 2, 3, 3}) EXPECT_EQ(End(true), progress);
    EXPECT_EQ(End(false), 0);
    EXPECT_EQ(Stored<ZenBoostRecord>().zenBoostData.progress, 0);
    EXPECT_EQ(End(true), 1);
}

TEST_F(ZenBoostTest, LeavesCoinRushesOut) {
    End(true);
    gameplay->GoToGameplay(GameType::CoinRush);
    EXPECT_EQ(End(true), 1);
}

TEST_F(ZenBoostTest, IsExplainedUntilThatWasSeen) {
    const auto isKnown = [this] { return Stored<FTUERecord>().ftueData.zenBoostActivated; };
    boost->CheckAndShowPopup();
    EXPECT_FALSE(isKnown());
    SeePopups();
    EXPECT_TRUE(isKnown());
}

/// They may still wait behind the menu in which the player begins the level anew.
TEST_F(ZenBoostTest, PetalsLeaveWithTheirPlay) {
    End(true);
    bool haveLeft = false;
    boost->ShowBeforePlay([&haveLeft] { haveLeft = true; });
    EXPECT_FALSE(haveLeft);
    gameplay->LoadCurrentLevel();
    EXPECT_TRUE(haveLeft);
}

TEST_F(ZenBoostTest, WaitsForItsLevel) {
    content->GameContent(&ZenBoostSettings::zenBoost).data->unlockLevel = 31;
    EXPECT_EQ(End(true), 0);
}

}  // namespace
}  // namespace vantrel
