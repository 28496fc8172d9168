/*
 * Checks which Coin Rush level a day gets, across the wrap back to level 1 and with one or no
 * levels.
 */
#include "game/rush/coin_rush_feature.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

using namespace std::chrono;

TEST(CoinRushTest, HasALevelForEachDayInTurn) {
    // The numbers fit day of the year % levels + 1: 31 December 2024 is day 366, and 366 % 30 + 1
    // = 7. Without levels the answer is 1.
    const struct {
        sys_days day;
        int levels, number;
    } cases[] = {{2026y / January / 1, 30, 2},  {2026y / January / 29, 30, 30}, {2026y / January / 30, 30, 1},
                 {2026y / January / 31, 30, 2}, {2024y / December / 31, 30, 7}, {2026y / May / 5, 1, 1},
                 {2026y / May / 5, 0, 1}};
    for (const auto& [day, levels, number] : cases) {
        EXPECT_EQ(CoinRushFeature::LevelOf(day, levels), number) << day.time_since_epoch().count();
        // Late in the evening it is still the same day's level.
        EXPECT_EQ(CoinRushFeature::LevelOf(day + 23h, levels), number);
    }
}

}  // namespace
}  // namespace vantrel
