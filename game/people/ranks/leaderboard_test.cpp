#include "game/goods/ads/ads_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"
#include "game/people/ranks/contest_fixture.h"
#include "game/people/ranks/contest_results.h"
#include "game/people/ranks/leaderboard_feature.h"

namespace vantrel {
namespace {

class LeaderboardTest : public ContestTest {
protected:
    LeaderboardTest() {
        Add<LevelFeature>();
        Add<GameplayFeature>();
        Add<AdsFeature>();
        board = &Add<LeaderboardFeature>();
        LoadPlayer();
        WeeklyLeaderboardContent settings;
        settings.active = true;
        settings.rankRewards = {{1, {CoinReward(500)}}, {3, {CoinReward(50)}}};
        content->Content(&LeaderboardSettings::weeklyLeaderboard) = {settings, {}};
    }

    LeaderboardFeature* board = nullptr;
};

TEST_F(LeaderboardTest, PromisesAPrizeUntilItIsPaidAndPaysItOnce) {
    Serve("ended", "week-1", {{"a", 9}, {"0", 5}});
    board->Fetch();
    Receive(*board);
    EXPECT_TRUE(board->IsPrizeWaiting());
    board->ClaimReward();
    EXPECT_EQ(Coins(), 1050);
    EXPECT_FALSE(board->IsPrizeWaiting());
    EXPECT_EQ(Stored<LeaderboardRecord>().claimedContest, "week-1");

    Receive(*board);  // the server has not heard of it, and stays with this board
    EXPECT_FALSE(board->IsPrizeWaiting());
    board->ClaimReward();
    EXPECT_EQ(Coins(), 1050);
}

TEST_F(LeaderboardTest, WhoIsNotOnTheBoardGetsNothing) {
    Serve("ended", "week-1", {{"a", 9}});
    board->Fetch();
    Receive(*board);
    EXPECT_FALSE(board->GetRewardForPosition(board->GetCurrentPlayerPosition() + 1).Any());
    board->ClaimReward();
    EXPECT_EQ(Coins(), 1000);
}

TEST_F(LeaderboardTest, AsksOnceForAllWhomItDoesNotKnow) {
    auto* known = features->Resolve<EditProfileFeature>();
    profiles = "200 OK\r\n\r\n" +
               ToMessagePack(FetchManyProfilesResponse{{{"a", {"Aiko", "", ""}}, {"b", {"", "", ""}}}});
    Serve("ongoing", "", {{"a", 9}, {"0", 5}, {"b", 2}});
    board->Fetch();
    Receive(*board);
    Wait([&] { return known->IsProfileLoaded("b"); });
    EXPECT_EQ(known->GetPlayerName("a"), "Aiko");
    EXPECT_EQ(known->GetPlayerName("b"), EditProfileFeature::GetGuestName("b"));
    board->Fetch();
    Receive(*board);
    EXPECT_EQ(profileRequests, 1);
}

TEST_F(LeaderboardTest, KeepsTheLastBoardOfAllTimeWhenNoneComes) {
    Serve("", "", {{"a", 900}});
    std::vector<bool> answers;
    const auto fetch = [&](LeaderboardType type) {
        const size_t before = answers.size();
        board->FetchLeaderboard(
            type, [&](LeaderboardType, const Result& result) { answers.push_back(result.Success()); });
        Wait([&] { return answers.size() > before; });
    };
    fetch(LeaderboardType::Country);
    EXPECT_NE(lastRequest.find("GET /levels-completed-times/all-time/country "), std::string::npos);
    answer = "500 Error\r\n\r\n";
    fetch(LeaderboardType::World);
    EXPECT_EQ(answers, (std::vector<bool>{true, false}));
    ASSERT_EQ(board->GlobalPlayerScores().size(), 1u);
}

TEST(ContestResultsTest, ShowsTheFirstThreeAndThePlayer) {
    struct Case {
        PlayerScores board;
        size_t place;
        std::vector<std::pair<size_t, int>> expected;  ///< places and scores
    };
    const PlayerScores seven = {{"a", 9}, {"b", 8}, {"c", 7}, {"d", 6}, {"e", 5}, {"f", 4}, {"me", 3}};
    const Case cases[] = {{seven, 6, {{0, 9}, {1, 8}, {2, 7}, {6, 3}}},
                          {seven, 1, {{0, 9}, {1, 8}, {2, 7}, {3, 6}}},
                          {seven, 99, {{0, 9}, {1, 8}, {2, 7}, {3, 6}}},
                          {{{"a", 50}, {"me", 40}}, 1, {{0, 50}, {1, 40}, {2, 39}, {3, 38}}},
                          {{}, 99, {{0, 1}, {1, 1}, {2, 1}, {3, 1}}}};
    for (const Case& one : cases) {
        std::vector<std::pair<size_t, int>> found;
        for (const ContestResult& result : ResultsOf(one.board, one.place, WeeklyGuestScore))
            found.emplace_back(result.place, result.player.score);
        EXPECT_EQ(found, one.expected);
    }
}

}  // namespace
}  // namespace vantrel
