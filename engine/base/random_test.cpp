/*
 * Pins the shuffles to known orders and checks over many seeds that `ChangePlaces` moves
 * everything and loses nothing.
 */
#include "engine/base/random.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <vector>

namespace vantrel {
namespace {

std::vector<int> Row(int length) {
    std::vector<int> row(static_cast<size_t>(length));
    std::iota(row.begin(), row.end(), 0);
    return row;
}

TEST(RandomTest, ASeedGivesTheSameOrderOnEveryMachine) {
    std::vector<int> row = Row(8), others = Row(8);
    Random(7).Shuffle(row);
    Random(7).ChangePlaces(others);
    // These orders depend on seeding, `Next`, `Range` and the direction of the loops; a change to
    // any of them can show up here.
    EXPECT_EQ(row, (std::vector{6, 0, 2, 3, 4, 7, 1, 5}));
    EXPECT_EQ(others, (std::vector{5, 0, 6, 2, 3, 7, 1, 4}));
}

TEST(RandomTest, ChangePlacesLeavesNothingWhereItWas) {
    for (int length = 0; length < 7; ++length) {
        for (uint64_t seed = 0; seed < 50; ++seed) {
            std::vector<int> row = Row(length);
            Random(seed).ChangePlaces(row);
            // A single element has nowhere to go, so lengths below 2 are exempt.
            for (int i = 0; length > 1 && i < length; ++i) EXPECT_NE(row[static_cast<size_t>(i)], i);
            // Sorted again, the row must be complete, without losses or doubles.
            std::ranges::sort(row);
            EXPECT_EQ(row, Row(length));
        }
    }
}

}  // namespace
}  // namespace vantrel
