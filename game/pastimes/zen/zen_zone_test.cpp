#include "framework/states/fsm.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/level/play/shipped_content_fixture.h"
#include "game/pastimes/zen/zen_zone_feature.h"
#include "game/pastimes/zen/zen_zone_records.h"
#include "game/people/profile/edit_profile_feature.h"

namespace vantrel {
namespace {

struct LastReport : IBIAnalyticsService {
    void Emit(BIAnalyticsEvent, EventCategory, Value::Map properties) override {
        last = Value(std::move(properties));
    }
    void AddCurrencyProperties(CurrencyFlowType, const Items&, Value::Map&) const override {}
    Value last;
};

class ZenZoneTest : public ShippedContentTest {
protected:
    ZenZoneTest() {
        core.assets.data["config/FeatureConfigs/ZenZoneConfig"] =
            R"({"LevelAssets": ["a", "b", "c", "d", "e"]})";
        features->Inject<EditProfileFeature>(std::make_shared<EditProfileFeature>(core.preferences));
        core.services.Inject<ClientFSM>(std::make_shared<ClientFSM>());
        Add<LifeItemFeature>();
        Add<CloverItemFeature>();
        zen = &Add<ZenZoneFeature>();
        LoadPlayer();
        ZenZoneGameContent settings;
        settings.active = true;
        settings.unlockLevel = 20;
        settings.announceReward = {CoinReward(1)};
        settings.reward = {CoinReward(10)};
        settings.shareReward = {CoinReward(100)};
        content->GameContent(&ZenZoneSettings::zenZone) = {settings, Now() + 1'000'000};
        zen->CheckEventSchedule();
    }
    /// Begins the board. The next cycle may begin while it is loaded, or during the film before it.
    void Start(int64_t untilNextCycle = 0) {
        zen->LoadLevel([](const LevelData*) {});
        *content->GameContent(&ZenZoneSettings::zenZone).nextUpdateAt += untilNextCycle;
        zen->CheckEventSchedule();
        zen->OnStarted();
    }
    void Share(const std::string& board) { zen->Share(board, zen->ShareReward(board)); }

    ZenZoneFeature* zen = nullptr;
};

TEST_F(ZenZoneTest, PaysEachRewardOnceInACycle) {
    std::vector<int64_t> torn;  // what was saved without the marks that belong to it
    const Subscription saves = user->OnSaveUserState.Add([&](SaveUsrStateReason) {
        const UserStateData& now = *user->UserStateData();
        const ZenZoneData& marks = now.Part<ZenZoneRecord>().zenZoneData;
        const int64_t waiting = now.pendingGrants.empty() ? 0 : 10;
        const int64_t due = 1000 - waiting + (marks.announced ? 1 : 0) + (marks.completed ? 10 : 0) +
                            (marks.shared ? 100 : 0);
        if (now.currencyData.coins != due) torn.push_back(now.currencyData.coins);
    });
    for (int time = 0; time < 2; ++time) {
        zen->ClaimAnnounceReward();
        Start();
        zen->OnWon();
        zen->DepositWinReward();
        Share(zen->GetCurrentLevelName());
        EXPECT_EQ(Stored().currencyData.coins, 1111);
    }
    EXPECT_EQ(torn, std::vector<int64_t>());
    EXPECT_EQ(zen->GetState(), ZenZoneState::Completed);
}

TEST_F(ZenZoneTest, TheFirstTimeToShareCountsAlsoWhereItBringsNothing) {
    const auto report = std::make_shared<LastReport>();
    core.services.Inject<IBIAnalyticsService>(report);
    content->GameContent(&ZenZoneSettings::zenZone).data->shareReward.clear();
    for (const bool isFirst : {true, false}) {
        Share(zen->GetCurrentLevelName());
        EXPECT_EQ(*report->last.Find("first_share"), Value(isFirst));
    }
}

TEST_F(ZenZoneTest, PaysTheCloversOfItsBoard) {
    gameplay->GoToGameplay(GameType::ZenZone);
    gameplay->CollectedClovers = 2;
    (void)gameplay->CompleteCurrentLevel();
    EXPECT_EQ(Stored().currencyData.clovers, 2);
}

TEST_F(ZenZoneTest, OpensFromLevel15OnWhenTheServerSaysNothing) {
    content->GameContent(&ZenZoneSettings::zenZone).data.reset();
    for (const auto& [level, isOpen] : {std::pair{14, false}, {15, true}}) {
        user->UserStateData()->currentLevel = level;
        EXPECT_EQ(zen->IsAvailable(), isOpen) << level;
    }
    content->GameContent(&ZenZoneSettings::zenZone).nextUpdateAt.reset();
    EXPECT_FALSE(zen->IsAvailable()) << "without a cycle there is no board to play";
}

TEST_F(ZenZoneTest, EachCycleBringsTheNextBoard) {
    zen->OnWon();
    std::vector<int> boards;
    for (int week = 0; week < 6; ++week) {
        zen->CheckEventSchedule();
        zen->CheckEventSchedule();
        boards.push_back(Stored<ZenZoneRecord>().zenZoneData.currentLevelIndex);
        *content->GameContent(&ZenZoneSettings::zenZone).nextUpdateAt += 7 * 86'400'000;
    }
    EXPECT_EQ(boards, (std::vector<int>{1, 2, 3, 4, 0, 1}));
    EXPECT_EQ(zen->GetState(), ZenZoneState::New);
    content->GameContent(&ZenZoneSettings::zenZone).data->active = false;  // a pause
    zen->CheckEventSchedule();
    EXPECT_EQ(Stored<ZenZoneRecord>().zenZoneData.currentLevelIndex, 1);
    EXPECT_FALSE(zen->Sign().isShown);
}

TEST_F(ZenZoneTest, ABoardThatWasLeftOpenOvernightDoesNotTakeThePlaceOfTheNext) {
    const std::string board = zen->GetCurrentLevelName();
    Start(7 * Day);
    zen->OnWon();
    zen->DepositWinReward();
    EXPECT_EQ(Stored().currencyData.coins, 1010);
    EXPECT_EQ(zen->GetState(), ZenZoneState::New);
    Share(board);
    Share(zen->GetCurrentLevelName());
    EXPECT_EQ(Stored().currencyData.coins, 1210) << "each board is told of once";
}

}  // namespace
}  // namespace vantrel
