#include "game/pastimes/daily/daily_challenge.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/bundles/assets.h"
#include "engine/records/json.h"

namespace vantrel {
namespace {

using namespace std::chrono;
using DailyChallenge::Day;

void Complete(DailyChallengeData& data, Day month, int from, int to) {
    for (int day = from; day <= to; ++day) {
        data.dailyChallengeLevelDictionary[DailyChallenge::GetLevelNameForDate(month.year() / month.month() /
                                                                               day)]
            .completed = true;
    }
}

TEST(DailyChallengeTest, OpensDaysUpToToday) {
    const Day today = 2025y / March / 5;
    DailyChallengeData data;
    EXPECT_EQ(DailyChallenge::GetLevelNameForDate(today), "DailyChallengeLevel_5_3_2025");
    Complete(data, today, 2, 2);
    const struct {
        int day;
        DayViewButtonState state;
    } cases[] = {{1, DayViewButtonState::Available},
                 {2, DayViewButtonState::Completed},
                 {5, DayViewButtonState::Available},
                 {6, DayViewButtonState::Inactive}};
    for (const auto& expected : cases) {
        EXPECT_EQ(DailyChallenge::GetDayState(data, 2025y / March / expected.day, today), expected.state)
            << expected.day;
    }
}

TEST(DailyChallengeTest, KnowsAMonthWithoutGapsByToday) {
    DailyChallengeData data;
    Complete(data, 2025y / March / 1, 1, 3);
    Complete(data, 2025y / March / 1, 5, 6);
    const std::pair<int, bool> cases[] = {{1, true}, {3, true}, {4, false}, {5, false}};
    for (const auto& [today, isWhole] : cases)
        EXPECT_EQ(DailyChallenge::AllDaysCompleted(data, 2025y / March / today), isWhole) << today;
    EXPECT_FALSE(DailyChallenge::AllDaysCompleted(data, 2025y / April / 1));
}

TEST(DailyChallengeTest, WeeksBeginOnMonday) {
    for (const Day day : {Day(2025y / March / 3), Day(2025y / March / 5), Day(2025y / March / 9)}) {
        EXPECT_EQ(DailyChallenge::WeekOf(day).front(), Day(2025y / March / 3));
        EXPECT_EQ(DailyChallenge::WeekOf(day).back(), Day(2025y / March / 9));
    }
    EXPECT_EQ(DailyChallenge::WeekOf(2025y / June / 1).front(), Day(2025y / May / 26))
        << "over a month's end";
}

TEST(DailyChallengeTest, PaysEachMilestoneOnceAMonth) {
    const Day february = 2025y / February / 1;
    DailyChallengeData data;
    using Milestones = std::vector<int>;
    const auto pay = [&](Day today) {
        Milestones paid;
        while (const auto next = DailyChallenge::NextToPay(data, today)) {
            EXPECT_EQ(next->month, february);
            DailyChallenge::MarkAsPaid(data, *next);
            paid.push_back(next->number);
        }
        return paid;
    };
    Complete(data, february, 1, 6);
    EXPECT_EQ(pay(2025y / February / 7), Milestones());
    Complete(data, february, 7, 7);
    EXPECT_EQ(pay(2025y / February / 7), Milestones{0});
    EXPECT_EQ(pay(2025y / February / 7), Milestones());
    Complete(data, february, 8, 28);
    EXPECT_EQ(pay(2025y / March / 1), (Milestones{1, 2, 3}))
        << "28 days are the whole month, and the last one may have ended after midnight";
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
        return TotalOf(DailyChallenge::GetAchievedReward(level, content, board)._coins);
    };
    EXPECT_EQ(take(-1), 0) << "lost on the first board";
    EXPECT_EQ(take(1), 30);
    EXPECT_EQ(take(0), 0);
    EXPECT_EQ(level.achievedSubLevel, 1) << "an earlier end takes nothing back";
    EXPECT_EQ(take(4), 30) << "boards without a reward bring none";
}

TEST(DailyChallengeTest, BeginsWithSevenLevelsForBeginners) {
    DailyChallengeData data;
    std::vector<std::string> names;
    for (int i = 0; i < 8; ++i) {
        names.push_back(DailyChallenge::UsualLevelName(data, 2025y / March / 5));
        DailyChallenge::CompleteNewbieLevel(data);
    }
    EXPECT_EQ(names.front(), "NewbieDailyChallengeLevel_1");
    EXPECT_EQ(names[6], "NewbieDailyChallengeLevel_7");
    EXPECT_EQ(names.back(), "DailyChallengeLevel_5");
}

TEST(DailyChallengeTest, PaysMilestonesWithoutTheServerToo) {
    DailyChallengeGameContent content;
    DailyChallengeConfig config;
    config._milestonesReward.resize(2);
    config._milestonesReward[0]._coins = {{100}};
    config._milestonesReward[1]._coins = {{200}};
    content.milestones.push_back(
        {{{.amount = 70, .type = "coin", .variant = {}, .skin = {}, .contents = {}}}});
    const auto pays = [&](int milestone) {
        return TotalOf(DailyChallenge::GetMilestoneReward(content, config, milestone)._coins);
    };
    EXPECT_EQ(pays(0), 70);
    EXPECT_EQ(pays(1), 200);
    EXPECT_EQ(pays(2), 0);
}

/// Whatever the day, somebody has drawn its level.
TEST(DailyChallengeTest, HasALevelForEachDay) {
    Assets assets;
    ASSERT_TRUE(assets.OpenPacked("packed"));
    DailyChallengeData data;
    std::set<std::string> levels;
    for (int i = 0; i < DailyChallenge::NewbieLevels + 31; ++i) {
        const int day = data.isNewbieCompleted ? i - DailyChallenge::NewbieLevels + 1 : 1;
        const std::string name = DailyChallenge::UsualLevelName(data, 2025y / March / day);
        const std::string* text = assets.FindData("challenges", name);
        DailyChallengeLevelConfig config;
        ASSERT_TRUE(text && FromJson(*text, config)) << name;
        EXPECT_EQ(config._playPrice, 150);
        EXPECT_TRUE(assets.FindData("levels", config._levelAsset)) << name;
        levels.insert(config._levelAsset);
        DailyChallenge::CompleteNewbieLevel(data);
    }
    EXPECT_EQ(levels.size(), 38u);
    EXPECT_EQ(CheckpointData(0, {})._checkpointSublevel, 1);
    EXPECT_EQ(CheckpointData(0, {}).CheckpointSubLevel(), 0);
}

}  // namespace
}  // namespace vantrel
