/*
 * Checks the weekly contest, the timed run and the all-time boards through the public functions
 * alone. Each test builds a player as a plain value and passes in every time itself, so no clock
 * is involved. Where the player's own row matters, it is found on the board by the id `7`.
 */
#include <gtest/gtest.h>

#include "standin/contest.h"

namespace vantrel {
namespace {

// `Monday` starts week 2900, counted from the first Monday of 1970, which is where the channel
// name `week-2900` below comes from.
constexpr int64_t Day = 86'400'000, Monday = 4 * Day + 2900 * 7 * Day;

TEST(ContestTest, AWeekCountsAndItsPrizeIsTakenOnce) {
    Value player;
    player["userId"] = "7";
    const auto statusAt = [&](int64_t time) {
        return std::string(WeeklyBoard(player, time).Find("status")->Text());
    };
    const auto mineAt = [&](int64_t time) {
        // Kept in a variable because Find points into the board, which would be gone during the
        // loop if it were a temporary.
        const Value board = WeeklyBoard(player, time);
        for (const Value& row : *board.Find("leaderboard")->As<Value::List>()) {
            if (row.Find("userId")->Text() == "7") return row.Find("score")->Number();
        }
        return -1.0;
    };
    // One win in week 2900, one a millisecond before it and so in week 2899, one far too old for
    // either contest, and a value that is no map. Just the first two may count.
    const Value entries =
        Value::List{Value::Map{{"timestamp", Monday + Day}}, Value::Map{{"timestamp", Monday - 1}},
                    Value::Map{{"timestamp", 5}}, Value(3)};
    EXPECT_EQ(WeeklyBoard(player, Monday).Find("endsInMs")->Number(), 7 * Day);
    EXPECT_EQ(mineAt(Monday), -1) << "one joins by winning";
    for (int i = 0; i < 2; ++i) CountWonLevels(player, entries, Monday + Day);  // the first answer was lost
    EXPECT_EQ(statusAt(Monday + Day), "ended");  // the win of the evening before
    EndContest(player, Monday + Day);
    EXPECT_EQ(statusAt(Monday + Day), "ongoing");
    EXPECT_EQ(mineAt(Monday + Day), 1);
    // This week's contest is still on, so ending it must leave the win in place.
    EndContest(player, Monday + Day);
    EXPECT_EQ(mineAt(Monday + Day), 1);
    EXPECT_EQ(statusAt(Monday + 8 * Day), "ended");
    EXPECT_EQ(statusAt(Monday + 50 * Day), "ended") << "it waits for who stays away";
    EndContest(player, Monday + 50 * Day);
    EXPECT_EQ(statusAt(Monday + 50 * Day), "ongoing");
}

/// Somebody has won a level a week, and has not been there when the weeks ended.
TEST(ContestTest, TheFirstOfTwoWeeksComesFirst) {
    Value player;
    // The start of week 2902, when both weeks with a win are over.
    const int64_t now = Monday + 2 * 7 * Day;
    for (const int64_t win : {Monday, Monday + 7 * Day})
        CountWonLevels(player, Value::List{Value::Map{{"timestamp", win}}}, win);
    std::vector<std::string> names;
    // The third round finds both prizes taken and falls back to the current week, in which nothing
    // was won.
    for (int i = 0; i < 3; ++i) {
        names.emplace_back(WeeklyBoard(player, now).Find("channel")->Text());
        EndContest(player, now);
    }
    EXPECT_EQ(names, (std::vector<std::string>{"week-2900", "week-2901", "week-2902"}));
}

TEST(ContestTest, ARunWaitsForItsPrizeBeforeTheNextOneCounts) {
    Value player;
    player["userId"] = "7";
    const auto own = [&](int64_t end, int64_t time) {
        const Value board = RunBoard(player, end, time);
        const auto& rows = *board.Find("leaderboard")->As<Value::List>();
        double last = 0, mine = -1;
        for (const Value& row : rows) {
            EXPECT_GE(row.Find("score")->Number(), last) << "the fastest come first";
            last = row.Find("score")->Number();
            if (row.Find("userId")->Text() == "7") mine = last;
        }
        return std::pair(std::string(board.Find("status")->Text()), mine);
    };
    const int64_t end = Monday + 3 * Day, next = end + 3 * Day;
    using Own = std::pair<std::string, double>;
    EXPECT_EQ(own(end, Monday), Own("ongoing", -1));
    NoteRun(player, 80'000, end, Monday);
    NoteRun(player, 90'000, end, Monday);
    EXPECT_EQ(own(end, Monday), Own("ongoing", 80'000));
    EndRun(player, Monday);
    EXPECT_EQ(own(end, Monday), Own("ongoing", 80'000)) << "there is no prize yet";
    // The finished run still waits for its prize, so this time is dropped although it is faster.
    // That is why the player has no row on the next board after EndRun.
    NoteRun(player, 70'000, next, end + 1);
    EXPECT_EQ(own(next, end + 1), Own("ended", 80'000));
    EndRun(player, end + 1);
    EXPECT_EQ(own(next, end + 1), Own("ongoing", -1));
}

TEST(ContestTest, BoardsOfAllTimeAreLongAndEverybodyOnThemHasAProfile) {
    Value player;
    player["userId"] = "7";
    // After ninety days the win is too old for a weekly contest, but its level still counts for
    // the all-time boards.
    CountWonLevels(player, Value::List{Value::Map{{"timestamp", Monday}, {"level", 80}}}, Monday + 90 * Day);
    for (const bool isCountry : {false, true}) {
        const Value board = AllTimeBoard(player, isCountry);
        const auto& rows = *board.Find("leaderboard")->As<Value::List>();
        EXPECT_GT(rows.size(), 100u);
        double last = 1e9, mine = -1;
        for (const Value& row : rows) {
            EXPECT_LE(row.Find("score")->Number(), last);
            last = row.Find("score")->Number();
            if (row.Find("userId")->Text() == "7")
                mine = last;
            else
                EXPECT_FALSE(RivalProfile(row.Find("userId")->Text()).IsNone());
        }
        EXPECT_EQ(mine, 80);
    }
    EXPECT_TRUE(RivalProfile("7").IsNone());
}

}  // namespace
}  // namespace vantrel
