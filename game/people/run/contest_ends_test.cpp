#include "game/goods/ads/ads_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/people/profile/avatar_fixture.h"
#include "game/people/ranks/contest_fixture.h"
#include "game/people/ranks/leaderboard_feature.h"
#include "game/people/run/leaderboard_samurai_blitz_feature.h"
#include "game/people/run/samurai_blitz_records.h"

namespace vantrel {
namespace {

/// What the server says of which contest, and whether the player is there to see its end.
struct Visit {
    const char *status, *contest;
    bool isSeen;
    int64_t coins;  ///< afterwards
    bool isCounted = true;
};
struct Story {
    const char* name;
    std::vector<Visit> visits;
};

/// The player is the best in the week's contest and in the race, which brings 100 coins in each.
class ContestEndsTest : public ContestTest, public testing::WithParamInterface<Story> {
protected:
    ContestEndsTest() {
        Add<LevelFeature>();
        Add<GameplayFeature>();
        Add<AdsFeature>();
        week = &features->Inject<LeaderboardFeature>(std::make_shared<LeaderboardFeature>(core.preferences));
        race = &features->Inject<LeaderboardSamuraiBlitzFeature>(
            std::make_shared<LeaderboardSamuraiBlitzFeature>(core.preferences));
        LoadPlayer();
        core.assets.data["config/FeatureConfigs/ProfileConfig"] =
            R"({"_lockedAvatarRules": [{"kind": "SamuraiBlitzRule"}]})";
        features->Resolve<EditProfileFeature>()->LoadProfileConfig({});
        const std::vector<WeeklyLeaderboardRankReward> prizes = {{1, {CoinReward(100)}}};
        WeeklyLeaderboardContent weekly;
        weekly.rankRewards = prizes;
        content->GameContent(&LeaderboardSettings::weeklyLeaderboard) = {weekly, {}};
        SamuraiBlitzGameContent racing;
        racing.rankRewards = prizes;
        content->GameContent(&SamuraiBlitzSettings::samuraiBlitz) = {racing, {}};
    }

    void Follow(ContestFeature& contest) {
        int64_t before = Coins() - 1000;
        for (const Visit& visit : GetParam().visits) {
            SCOPED_TRACE(std::string(visit.status) + " " + visit.contest);
            Serve(visit.status, visit.contest,
                  visit.isCounted ? PlayerScores{{"0", 9}, {"a", 5}} : PlayerScores{{"a", 5}});
            if (contest.Board() && contest.Board()->IsOngoing())
                core.Step(1004);  // then it asks for the end
            else
                contest.Fetch();
            Receive(contest);
            Wait([this] { return !client.IsBusy(); });
            const int64_t coins = Coins();
            requests = 0;
            // Whoever has pressed "Collect" closes the popup too.
            if (const ContestEnd* end = visit.isSeen ? contest.WaitingEnd() : nullptr) {
                const ContestEnd shown = *end;
                for (int i = 0; i < 2; ++i) contest.Pay(shown);
            }
            Wait([this] { return !client.IsBusy(); });
            EXPECT_EQ(Coins(), before + visit.coins);
            if (Coins() > coins && contest.IsLeaderboardEnded() && !contest.WaitingEnd()) {
                EXPECT_EQ(requests, 3) << "the board, the message that it was seen, and the next board";
            }
        }
    }

    ContestFeature *week = nullptr, *race = nullptr;
};

TEST_P(ContestEndsTest, EachPrizeComesOnce) {
    Follow(*week);
    EXPECT_EQ(StepsToAvatar(AvatarRuleKind::SamuraiBlitzRule, core.preferences), 0);
    Follow(*race);
    EXPECT_EQ(StepsToAvatar(AvatarRuleKind::SamuraiBlitzRule, core.preferences), 1);
}

INSTANTIATE_TEST_SUITE_P(
    All, ContestEndsTest,
    testing::Values(
        Story{"TakenAtOnce",
              {{"ended", "1", true, 1100}, {"ended", "1", true, 1100}, {"ongoing", "2", true, 1100}}},
        Story{"TwoEndsMissed",
              {{"ended", "1", false, 1000},
               {"ended", "2", false, 1000},
               {"ended", "2", true, 1100},
               {"ended", "2", true, 1200},
               {"ended", "2", true, 1200}}},
        Story{"EndedDuringAPlay",
              {{"ongoing", "1", true, 1000},
               {"ended", "1", false, 1000},
               {"ended", "1", true, 1100},
               {"ongoing", "2", true, 1100}}},
        Story{"AllOfOneName",
              {{"ended", "me", true, 1100},
               {"ended", "me", true, 1100},
               {"ongoing", "me", true, 1100},
               {"ended", "me", true, 1200}}},
        Story{"AllOfOneNameAndOneMissed",
              {{"ended", "me", false, 1000},
               {"ongoing", "me", true, 1100},
               {"ended", "me", true, 1200},
               {"ended", "me", true, 1200}}},
        Story{"AllOfOneNameAndTwoMissed",
              {{"ended", "me", false, 1000},
               {"ongoing", "me", false, 1000},
               {"ended", "me", true, 1100},
               {"ended", "me", true, 1200},
               {"ended", "me", true, 1200}}},
        Story{"WithoutNames",
              {{"ended", "", true, 1100},
               {"ended", "", true, 1100},
               {"ongoing", "", true, 1100},
               {"ongoing", "", true, 1100},
               {"ended", "", true, 1200}}},
        Story{"NamedOnlyWhileTheyAreOn",
              {{"ended", "", true, 1100}, {"ongoing", "2", true, 1100}, {"ended", "", true, 1200}}},
        Story{"ItsNameIsForgotten",
              {{"ended", "1", true, 1100},
               {"ended", "", true, 1100},
               {"ongoing", "2", true, 1100},
               {"ended", "", true, 1200}}},
        Story{"AnOlderOneComesAgain",
              {{"ended", "1", true, 1100}, {"ended", "2", true, 1200}, {"ended", "1", true, 1200}}},
        Story{"SeenBeforeItWasCounted",
              {{"ended", "1", true, 1000, false},
               {"ended", "1", true, 1000, false},
               {"ended", "1", true, 1100},
               {"ended", "1", true, 1100}}},
        Story{"CountedBeforeItWasSeen",
              {{"ended", "1", false, 1000, false}, {"ended", "1", true, 1100}, {"ended", "1", true, 1100}}}),
    [](const auto& story) { return story.param.name; });

}  // namespace
}  // namespace vantrel
