#include <gtest/gtest.h>

#include "standin/contest.h"

namespace vantrel {
namespace {

constexpr int64_t Day = 86'400'000, Monday = 4 * Day + 2900 * 7 * Day;

TEST(ContestTest, AWeekCountsAndItsPrizeIsTakenOnce) {
    Value player;
    player["userId"] = "7";
    const auto statusAt = [&](int64_t time) {
        return std::string(WeeklyBoard(player, time).Find("status")->Text());
    };
    const auto mineAt = [&](int64_t time) {
        const Value board = WeeklyBoard(player, time);
        for (const Value& row : *board.Find("leaderboard")->As<Value::List>()) {
            if (row.Find("userId")->Text() == "7") return row.Find("score")->Number();
        }
        return -1.0;
    };
    const Value entries =
        Value::List{Value::Map{{"timestamp", Monday + Day}}, Value::Map{{"timestamp", Monday - 1}},
                    Value::Map{{"timestamp", 5}}, Value(3)};
    EXPECT_EQ(WeeklyBoard(player, Monday).Find("endsInMs")->Number(), 7 * Day);
    CountWonLevels(player, entries, Monday + Day);
    EXPECT_EQ(statusAt(Monday + Day), "ended");  // the win of the evening before
    EndContest(player, Monday + Day);
    EXPECT_EQ(statusAt(Monday + Day), "ongoing");
    EXPECT_EQ(mineAt(Monday + Day), 1);
    EndContest(player, Monday + Day);
    EXPECT_EQ(mineAt(Monday + Day), 1);
    EXPECT_EQ(statusAt(Monday + 8 * Day), "ended");
    EXPECT_EQ(statusAt(Monday + 15 * Day), "ongoing");  // too late
}

}  // namespace
}  // namespace vantrel
