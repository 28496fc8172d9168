/*
 * Checks the rules of the timed race with fixed inputs: texts of times, the player's place before
 * an improvement, the gap of a guest and the level for a date. BoardOf and Names turn short rows
 * into a board and a board into one string, so an expected order reads as "amebc".
 */
#include "game/people/run/run_rules.h"

#include <gtest/gtest.h>

#include "engine/base/random.h"

namespace vantrel {
namespace {

PlayerScores BoardOf(const std::vector<std::pair<const char*, int>>& rows) {
    PlayerScores board;
    for (const auto& [userId, score] : rows) board.push_back({.userId = userId, .score = score});
    return board;
}

std::string Names(const PlayerScores& board) {
    std::string names;
    for (const PlayerScore& score : board) names += score.userId;
    return names;
}

TEST(RunRulesTest, WritesTimes) {
    // Halves go to the even hundredth, so 5 gives .00 and 15 gives .02.
    const std::pair<int, const char*> cases[] = {
        {0, "00:00.00"},      {5, "00:00.00"},       {15, "00:00.02"},       {83'456, "01:23.46"},
        {59'999, "00:59.99"}, {599'999, "09:59.99"}, {3'661'000, "01:01.00"}};
    for (const auto& [time, text] : cases) EXPECT_EQ(TimedRun::TimeToString(time), text);
}

TEST(RunRulesTest, ShowsThePlayerWhereTheyWere) {
    const PlayerScores board = BoardOf({{"a", 10}, {"me", 20}, {"b", 30}, {"c", 40}});
    // At 40 the tie puts the player before "c"; at 25 the place would not change, so the score
    // stays 20.
    const struct {
        int oldTime;
        const char* names;
        int shown;
    } cases[] = {{599'999, "abcme", 599'999},
                 {40, "abmec", 40},
                 {25, "amebc", 20},
                 {20, "amebc", 20},
                 {5, "amebc", 20}};
    for (const auto& expected : cases) {
        const PlayerScores before = TimedRun::BoardBefore(board, "me", expected.oldTime);
        EXPECT_EQ(Names(before), expected.names) << expected.oldTime;
        EXPECT_EQ(before[TimedRun::GetPlayerPosition(before, "me")].score, expected.shown)
            << expected.oldTime;
    }
    EXPECT_EQ(Names(TimedRun::BoardBefore(board, "nobody", 599'999)), "amebc");
}

TEST(RunRulesTest, GuestsComeALittleLater) {
    Random random(1);
    const PlayerScore before{"a", 20'000};
    const int gap = TimedRun::GuestTime(&before, random) - before.score;
    EXPECT_TRUE(5000 <= gap && gap < 15'000) << gap;
}

TEST(RunRulesTest, GivesEachCycleALevel) {
    constexpr int64_t firstOfFebruary = 1'738'368'000'000;  // 2025, the 32nd day
    EXPECT_EQ(TimedRun::LevelOf(firstOfFebruary, 30), 3);
    // One millisecond before midnight it is still day 32, and 32 % 32 + 1 is 1.
    EXPECT_EQ(TimedRun::LevelOf(firstOfFebruary + 86'399'999, 32), 1);
}

}  // namespace
}  // namespace vantrel
