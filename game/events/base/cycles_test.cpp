#include "game/events/base/event_notices.h"
#include "game/events/base/live_event_fixture.h"
#include "game/events/collector/the_collector_feature.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/events/streak/base_streak_feature.h"
#include "game/events/symbols/yin_yang_feature.h"
#include "game/level/play/shipped_content_fixture.h"
#include "game/people/profile/avatar_fixture.h"

namespace vantrel {
namespace {

class CyclesTest;

/// What a player does in a cycle, and what becomes of the first reward of each event.
struct Story {
    const char* name;
    std::vector<void (CyclesTest::*)()> steps;
    int64_t coins;  ///< before the farewells
    std::array<const char*, 5> heard;
    std::array<int, 5> avatars;  ///< steps to the one that belongs to the event
};

/// All events at once. Rewards are 100 coins in the first cycle, and 7 in any later one.
class CyclesTest : public LiveEventTest<ShippedContentTest>, public testing::WithParamInterface<Story> {
public:
    CyclesTest() {
        Add<PuzzlePieceItemFeature>();
        pagoda = &Add<WinStreakFeature>();
        dragon = &Add<DragonStreakFeature>();
        symbols = &Add<YinYangFeature>();
        jigsaw = &Add<PuzzleEventFeature>();
        collector = &Add<TheCollectorFeature>();
        LoadPlayer();
        core.assets.data["config/FeatureConfigs/ProfileConfig"] = R"({"_lockedAvatarRules": [
            {"kind": "WinStreakRule"}, {"kind": "DragonStreakRule"}, {"kind": "YinYangRule"},
            {"kind": "PuzzleRule"}, {"kind": "TheCollectorRule"}]})";
        features->Resolve<EditProfileFeature>()->LoadProfileConfig({});
        gameplay->FetchData({});
        Send(CoinReward(100), 2);
        jigsaw->FetchPuzzleData({});
        LetItLoad();
        for (LiveEventFeature* event : Events()) event->Init();
    }

    std::vector<LiveEventFeature*> Events() const { return {pagoda, dragon, symbols, jigsaw, collector}; }
    static constexpr std::array Avatars{AvatarRuleKind::WinStreakRule, AvatarRuleKind::DragonStreakRule,
                                        AvatarRuleKind::YinYangRule, AvatarRuleKind::PuzzleRule,
                                        AvatarRuleKind::TheCollectorRule};

    /// What the server says of a cycle. Each step of the way asks for two of something.
    void Send(const ItemGameContent& reward, size_t steps) {
        const auto begin = [this](auto place, auto settings) {
            settings.active = true;
            content->GameContent(place) = {settings, Now() + ++cycle * Day};
            ends.push_back(*content->GameContent(place).nextUpdateAt);
        };
        WinStreakContent streak;
        streak.milestones.assign(steps, {.winsRequired = 2, .reward = reward});
        begin(&StreakSettings::winStreak, streak);
        begin(&StreakSettings::dragonStreak, streak);
        YinYangEventGameContent pairs;
        pairs.milestones.assign(steps, {2, "", {reward}});
        begin(&YinYangSettings::yinYangDash, pairs);
        PuzzleEventGameContent puzzles;
        puzzles.puzzles.assign(steps, {2, "", "", {reward}});
        begin(&PuzzleEventSettings::fragmentsOfClarity, puzzles);
        TheCollectorGameContent tiers;
        tiers.tiers.assign(steps, {2, 60, reward});
        begin(&TheCollectorSettings::theCollector, tiers);
    }
    /// While the game is not running.
    void BeginNextCycle() {
        user->SaveUserData();
        Send(CoinReward(7), 3);
        for (LiveEventFeature* event : Events()) {
            bool isTold = false;
            const Subscription news = event->OnNews.Add([&] { isTold = true; });
            event->Init();
            EXPECT_TRUE(isTold) << "whoever is in the lobby already hears of the new cycle";
        }
    }
    /// The same after a wrong date, with which the player had been in a later cycle.
    void ReturnToEarlierCycle() {
        for (int64_t& end : ends) end -= Day / 2;
        ReturnToFirstCycle();
    }
    void ReturnToFirstCycle() {
        user->SaveUserData();
        auto end = ends.begin();
        const auto goBack = [&](auto place) { content->GameContent(place).nextUpdateAt = *end++; };
        goBack(&StreakSettings::winStreak);
        goBack(&StreakSettings::dragonStreak);
        goBack(&YinYangSettings::yinYangDash);
        goBack(&PuzzleEventSettings::fragmentsOfClarity);
        goBack(&TheCollectorSettings::theCollector);
        for (LiveEventFeature* event : Events()) event->Init();
    }

    /// A level with half of what the first reward of each event asks for.
    void WinOne() {
        gameplay->CollectedYinYangTiles = 1;
        gameplay->OnLevelEnded.Raise(true);
        jigsaw->GivePuzzleRewardCheat();
        collector->AddCollectedTiles(1);
        user->SaveUserData();
    }
    void Play() {
        for (int i = 0; i < 2; ++i) WinOne();
    }
    /// Takes the rewards, as the events' popups do.
    void Fetch() {
        pagoda->CollectMilestone(nullptr, [] {});
        dragon->CollectMilestone(nullptr, [] {});
        symbols->UpdateEventProgress(nullptr, [] {});
        jigsaw->ClaimPuzzleReward(nullptr, [] {});
        collector->ClaimReward(nullptr, [] {});
    }

    /// Goes into a level before any popup has come, though there were news twice.
    void HurryOn() {
        auto& popups = *core.services.Resolve<PopupService>();
        for (int visit = 0; visit < 2; ++visit) {
            int farewells = 0;
            const Subscription closed = popups.OnPopupClosed.Add([&](PopupControllerCore& popup) {
                if (dynamic_cast<EventEndedPopupController*>(&popup)) ++farewells;
            });
            for (int news = 0; news < 2; ++news) {
                for (LiveEventFeature* event : Events()) event->CheckAndShowPopup();
            }
            popups.CloseAllPopups(PopupCloseCommand::Close);
            EXPECT_EQ(farewells, 4) << "one for each end";
            for (LiveEventFeature* event : Events()) EXPECT_FALSE(event->IsAnnounced());
        }
    }

    /// The player reads each farewell, takes what there is, and closes it. Gives what they say: coins, and
    /// the row of rewards with a "+" for each one that was reached.
    std::string HearOf(LiveEventFeature& event) {
        std::string heard;
        while (const CycleEnd* untold = event.UntoldEnd()) {
            const CycleEnd shown = *untold;
            heard += (heard.empty() ? "" : ", ") + std::to_string(TotalOf(shown.availableReward._coins)) +
                     (shown.track.empty() ? "" : " ");
            for (size_t i = 0; i < shown.track.size(); ++i)
                heard += static_cast<int>(i) < shown.reached ? "+" : "-";
            const int64_t before = CoinsOf(Stored());
            for (int i = 0; i < 2; ++i) event.CloseCycle(shown);
            EXPECT_EQ(CoinsOf(Stored()), before + TotalOf(shown.availableReward._coins));
        }
        return heard;
    }

    BaseStreakFeature *pagoda = nullptr, *dragon = nullptr;
    YinYangFeature* symbols = nullptr;
    PuzzleEventFeature* jigsaw = nullptr;
    TheCollectorFeature* collector = nullptr;
    int cycle = 0;
    std::vector<int64_t> ends;  ///< of all cycles
};

TEST_P(CyclesTest, EachRewardComesOnceOrNotAtAll) {
    for (const auto step : GetParam().steps) (this->*step)();
    EXPECT_EQ(CoinsOf(Stored()), GetParam().coins);
    auto& doublings = user->Part<PuzzleEventRecord>().puzzleEventData.doubleRewardsUsed;
    doublings = 2;
    BeginNextCycle();
    EXPECT_EQ(doublings, 0) << "each cycle has its own";
    for (size_t i = 0; i < Events().size(); ++i) {
        SCOPED_TRACE(Events()[i]->GiverName());
        EXPECT_EQ(HearOf(*Events()[i]), GetParam().heard[i]);
        EXPECT_EQ(StepsToAvatar(Avatars[i], core.preferences), GetParam().avatars[i]);
        EXPECT_TRUE(Events()[i]->IsActive());
        EXPECT_FALSE(Events()[i]->HasNews());
    }
}

/// Its settings name something that was invented later.
class OldGameCyclesTest : public CyclesTest {};

TEST_F(OldGameCyclesTest, LeaveWhatOnlyANewerGameKnowsToThatOne) {
    Play();
    user->SaveUserData();
    core.clock.Step(5 * Day / 1000 + 1);
    Send({.amount = 3, .type = "wateringCan", .variant = {}, .skin = {}, .contents = {}}, 3);
    const std::string heard[] = {"100", "100", "100 +-", "100", ""};
    for (size_t i = 0; i < Events().size(); ++i) {
        SCOPED_TRACE(Events()[i]->GiverName());
        Events()[i]->Init();
        EXPECT_FALSE(Events()[i]->IsActive());
        EXPECT_EQ(HearOf(*Events()[i]), heard[i]) << "what was won before is paid";
    }
}

constexpr auto WinOne = &CyclesTest::WinOne, Play = &CyclesTest::Play, Fetch = &CyclesTest::Fetch,
               End = &CyclesTest::BeginNextCycle, Back = &CyclesTest::ReturnToEarlierCycle,
               BackToFirst = &CyclesTest::ReturnToFirstCycle, HurryOn = &CyclesTest::HurryOn;

INSTANTIATE_TEST_SUITE_P(
    All, CyclesTest,
    testing::Values(
        Story{"NotPlayed", {}, 1000, {"", "", "", "", ""}, {}},
        Story{"FetchedInTime", {Play, Fetch, Fetch}, 1500, {"0", "0", "0 +-", "", ""}, {0, 0, 1, 1, 1}},
        Story{"NotFetched", {Play}, 1000, {"100", "100", "100 +-", "100", ""}, {0, 0, 1, 1, 0}},
        Story{"NotFetchedAtTheTop", {Play, Play}, 1000, {"200", "200", "100 +-", "100", ""}, {1, 1, 1, 1, 0}},
        Story{"NotHeardOf", {Play, End, HurryOn}, 1000, {"100", "100", "100 +-", "100", ""}, {0, 0, 1, 1, 0}},
        Story{"DateWasWrong", {Play, Back}, 1000, {"100", "100", "100 +-", "100", ""}, {0, 0, 1, 1, 0}},
        Story{"DateWasWrongOnce",
              {Play, End, BackToFirst},
              1000,
              {"100", "100", "100 +-", "100", ""},
              {0, 0, 1, 1, 0}},
        // From a popup that was open.
        Story{
            "FetchedTooLate", {Play, End, Fetch}, 1000, {"100", "100", "100 +-", "100", ""}, {0, 0, 1, 1, 0}},
        Story{"TwoEndsMissed",
              {Play, End, Play},
              1000,
              {"100, 7", "100, 7", "100 +-, 7 +--", "100, 7", ""},
              {0, 0, 2, 2, 0}},
        Story{"EndedHalfway", {WinOne, End, WinOne}, 1000, {"0, 0", "0, 0", "0 --, 0 ---", "", ""}, {}}),
    [](const auto& story) { return story.param.name; });

template <class Settings>
bool MakesSense(const std::string& steps) {
    Settings settings;
    return FromJson(steps, settings);
}

/// What asks for nothing would be paid at each visit, and a tower has a floor for each win.
TEST(EventSettingsTest, EachStepAsksForSomethingThatCanBeDone) {
    EXPECT_TRUE(MakesSense<WinStreakContent>(R"({"milestones": [{"winsRequired": 3}]})"));
    for (const char* wins :
         {"{}", R"({"winsRequired": 0})", R"({"winsRequired": 600}, {"winsRequired": 600})"})
        EXPECT_FALSE(MakesSense<WinStreakContent>(std::string(R"({"milestones": [)") + wins + "]}")) << wins;
    EXPECT_FALSE(MakesSense<TheCollectorGameContent>(R"({"tiers": [{"durationInMin": 60}]})"));
    EXPECT_FALSE(MakesSense<YinYangEventGameContent>(R"({"milestones": [{"symbolsRequired": -5}]})"));
    EXPECT_FALSE(MakesSense<PuzzleEventGameContent>(R"({"puzzles": [{"pieceCount": 0}]})"));
}

}  // namespace
}  // namespace vantrel
