#include "game/pastimes/daily/daily_challenge.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

using namespace std::chrono;
using DailyChallenge::Day;

void Complete(DailyChallengeData& data, Day month, int from, int to) {
    for (int day = from; day <= to; ++day) {
        data.dailyChallengeLevelDictionary[DailyChallenge::LevelName(month.year() / month.month() / day)]
            .completed = true;
    }
}

TEST(DailyChallengeTest, OpensDaysUpToToday) {
    const Day today = 2025y / March / 5;
    DailyChallengeData data;
    EXPECT_EQ(DailyChallenge::LevelName(today), "DailyChallengeLevel_5_3_2025");
    Complete(data, today, 2, 2);
    const struct {
        int day;
        DailyChallengeDayState state;
    } cases[] = {{1, DailyChallengeDayState::Available},
                 {2, DailyChallengeDayState::Completed},
                 {5, DailyChallengeDayState::Available},
                 {6, DailyChallengeDayState::Inactive}};
    for (const auto& expected : cases) {
        EXPECT_EQ(DailyChallenge::StateOf(data, 2025y / March / expected.day, today), expected.state)
            << expected.day;
    }
}

TEST(DailyChallengeTest, PaysEachMilestoneOnceAMonth) {
    const Day february = 2025y / February / 1;
    DailyChallengeData data;
    using Milestones = std::vector<int>;
    Complete(data, february, 1, 6);
    EXPECT_EQ(DailyChallenge::TakeReachedMilestones(data, february), Milestones());
    Complete(data, february, 7, 7);
    EXPECT_EQ(DailyChallenge::TakeReachedMilestones(data, february), Milestones{0});
    EXPECT_EQ(DailyChallenge::TakeReachedMilestones(data, february), Milestones());
    Complete(data, february, 8, 28);
    EXPECT_EQ(DailyChallenge::TakeReachedMilestones(data, february), (Milestones{1, 2, 3}))
        << "28 days are the whole month";
    EXPECT_EQ(DailyChallenge::CompletedDays(data, 2025y / March / 1), 0);
}

TEST(DailyChallengeTest, PaysEachBoardOnceADay) {
    DailyChallengeGameContent content;
    for (const int coins : {10, 20, 30}) {
        content.subLevels.push_back(
            {{{.amount = coins, .type = "coin", .variant = {}, .skin = {}, .contents = {}}}});
    }
    DailyChallengeLevelData level;
    const auto take = [&](int board) {
        return TotalOf(DailyChallenge::TakeBoardRewards(level, content, board)._coins);
    };
    EXPECT_EQ(take(-1), 0) << "lost on the first board";
    EXPECT_EQ(take(1), 30);
    EXPECT_EQ(take(0), 0);
    EXPECT_EQ(level.achievedSubLevel, 1) << "an earlier end takes nothing back";
    EXPECT_EQ(take(4), 30) << "boards without a reward bring none";
}

TEST(DailyChallengeTest, MixesOtherLevelsEachDay) {
    const auto levels = DailyChallenge::LevelsOf(2025y / March / 5, {11, 30}, 3);
    ASSERT_EQ(levels.size(), 3u);
    EXPECT_TRUE(11 <= levels[0] && levels[0] < levels[1] && levels[1] < levels[2] && levels[2] <= 30);
    EXPECT_EQ(levels, DailyChallenge::LevelsOf(2025y / March / 5, {11, 30}, 3));
    EXPECT_NE(levels, DailyChallenge::LevelsOf(2025y / March / 6, {11, 30}, 3));
}

}  // namespace
}  // namespace vantrel
