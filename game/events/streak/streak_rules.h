#pragma once

#include <vector>

#include "game/events/streak/streak_records.h"

namespace vantrel {

using StreakMilestones = std::vector<WinStreakMilestone>;

/// How many wins in a row lead to the end of a milestone, counted from the first one. 0 for milestone -1.
int GetRequiredWinsForMilestone(const StreakMilestones& milestones, int milestone);
inline int TotalWinsRequired(const StreakMilestones& milestones) {
    return GetRequiredWinsForMilestone(milestones, static_cast<int>(milestones.size()) - 1);
}
/// The milestone that a win belongs to. Beyond the last one it is the number of them.
int GetMilestoneByWinsAmount(const StreakMilestones& milestones, int win);

/// The first milestone with a reward from this one on, since some have none. Behind the last one it is the
/// number of them all.
int NextReward(const StreakMilestones& milestones, int milestone);
/// Whether this win leads to a reward.
bool HasReward(const StreakMilestones& milestones, int win);

/// The next reward to hand over, or -1 when the player has yet to win for it.
int WaitingMilestone(const StreakMilestones& milestones, const WinStreakEventState& state);
/// The win that leads to the next reward, for a player who stands on this one.
int GetNextChestIndex(const StreakMilestones& milestones, const WinStreakEventState& state, int win);
/// How much of the way to the next reward so many wins are, from 0 to 1.
float ProgressToReward(const StreakMilestones& milestones, const WinStreakEventState& state, int wins);
/// The price in coins for keeping a streak that was lost at so many wins.
int PriceToKeep(const StreakMilestones& milestones, int wins);

/// Which of the two birds keeps the player company at this win of a tower, 0 or 1; -1 for none.
int BirdAtWin(int win, int allWins);

/// How many wins the strip in a won level's summary shows at once.
constexpr int MaxStepsPerScreen = 5;
/// The first win in the strip, when the player stands on this one: the next reward is in sight, or else as
/// much of the way to it as there is room for.
int FirstWinInStrip(const StreakMilestones& milestones, const WinStreakEventState& state, int win);

}  // namespace vantrel
