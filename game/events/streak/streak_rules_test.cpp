#include "game/events/streak/streak_rules.h"

#include <gtest/gtest.h>

namespace vantrel {
namespace {

const ItemGameContent Coins{.amount = 10, .type = "coin"};
const StreakMilestones Milestones = {{.winsRequired = 3, .reward = Coins, .keepProgressPrice = 50},
                                     {.winsRequired = 5, .reward = Coins, .keepProgressPrice = 100},
                                     {.winsRequired = 7, .reward = Coins, .keepProgressPrice = 150}};

TEST(StreakRulesTest, FindsTheMilestoneOfEachWin) {
    const struct {
        int wins, milestone, price, waitingAtFirst, waitingAfterOne;
    } cases[] = {{0, 0, 50, -1, -1}, {2, 0, 50, -1, -1}, {3, 0, 50, 0, -1},  {4, 1, 100, 0, -1},
                 {8, 1, 100, 0, 1},  {9, 2, 150, 0, 1},  {15, 2, 150, 0, 1}, {16, 3, 200, 0, 1}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.wins);
        EXPECT_EQ(GetMilestoneByWinsAmount(Milestones, expected.wins), expected.milestone);
        EXPECT_EQ(PriceToKeep(Milestones, expected.wins), expected.price);
        EXPECT_EQ(WaitingMilestone(Milestones, {.lastClaimedMilestoneId = -1, .wins = expected.wins}),
                  expected.waitingAtFirst);
        EXPECT_EQ(WaitingMilestone(Milestones, {.lastClaimedMilestoneId = 0, .wins = expected.wins}),
                  expected.waitingAfterOne);
    }
    EXPECT_EQ(TotalWinsRequired(Milestones), 15);
    EXPECT_EQ(WaitingMilestone(Milestones, {.lastClaimedMilestoneId = 2, .wins = 15}), -1);
    EXPECT_EQ(GetMilestoneByWinsAmount({}, 0), 0);
}

TEST(StreakRulesTest, PassesMilestonesWithoutAReward) {
    StreakMilestones milestones = Milestones;
    milestones[0].reward = milestones[2].reward = {};
    WinStreakEventState state{.lastClaimedMilestoneId = -1, .wins = 4};
    EXPECT_EQ(WaitingMilestone(milestones, state), -1);
    EXPECT_EQ(GetNextChestIndex(milestones, state, 1), 8);
    EXPECT_FLOAT_EQ(ProgressToReward(milestones, state, 4), 0.5f);
    EXPECT_EQ(PriceToKeep(milestones, 2), 50) << "they have a price all the same";
    state.wins = 15;
    EXPECT_EQ(WaitingMilestone(milestones, state), 1);
    state.lastClaimedMilestoneId = 1;
    EXPECT_EQ(WaitingMilestone(milestones, state), -1);
    EXPECT_FALSE(HasReward(milestones, 3));
    EXPECT_TRUE(HasReward(milestones, 8));
    EXPECT_FALSE(HasReward(milestones, 15));
}

TEST(StreakRulesTest, PutsBirdsOnTheWayUp) {
    const auto birds = [](int all) {
        std::string found;
        for (int win = 1; win <= all; ++win) {
            const int bird = BirdAtWin(win, all);
            if (bird >= 0) found += std::to_string(win) + (bird == 0 ? "a " : "b ");
        }
        return found;
    };
    EXPECT_EQ(birds(3), "3a ");
    EXPECT_EQ(birds(15), "5a 8b 15a ");
    EXPECT_EQ(birds(22), "5a 8b 16a 22b ");
}

TEST(StreakRulesTest, MeasuresTheWayToTheNextReward) {
    WinStreakEventState state{.lastClaimedMilestoneId = 0, .wins = 6};
    EXPECT_FLOAT_EQ(ProgressToReward(Milestones, state, 4), 0.2f);
    EXPECT_FLOAT_EQ(ProgressToReward(Milestones, state, 6), 0.6f);
    state.isReset = true;
    EXPECT_FLOAT_EQ(ProgressToReward(Milestones, state, 4), 0.5f) << "all the way again";
    state.lastClaimedMilestoneId = 2;
    EXPECT_FLOAT_EQ(ProgressToReward(Milestones, state, 0), 1);
}

TEST(StreakRulesTest, KeepsTheNextRewardInSight) {
    const struct {
        int win, claimed, reward, first;
    } cases[] = {{0, -1, 3, 1},    // the strip does not begin before the first win
                 {4, 0, 8, 4},     // the chest is the last of five
                 {3, 0, 8, 3},     // it is out of sight, and the player stands left
                 {9, 1, 15, 9},    //
                 {15, 1, 15, 11},  // nor does it go on behind the last one
                 {1, 0, 8, 1}};    // lost, with the first reward in the bag
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.win);
        const WinStreakEventState state{.lastClaimedMilestoneId = expected.claimed, .wins = expected.win};
        EXPECT_EQ(GetNextChestIndex(Milestones, state, expected.win), expected.reward);
        EXPECT_EQ(FirstWinInStrip(Milestones, state, expected.win), expected.first);
    }
    const StreakMilestones shortOne = {{.winsRequired = 2, .reward = {}, .keepProgressPrice = 0}};
    EXPECT_EQ(FirstWinInStrip(shortOne, {.lastClaimedMilestoneId = -1, .wins = 2}, 2), 1);
}

}  // namespace
}  // namespace vantrel
