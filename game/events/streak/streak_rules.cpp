#include "game/events/streak/streak_rules.h"

#include <algorithm>

namespace vantrel {

int GetRequiredWinsForMilestone(const StreakMilestones& milestones, int milestone) {
    int wins = 0;
    for (int i = 0; i <= milestone && i < static_cast<int>(milestones.size()); ++i)
        wins += milestones[static_cast<size_t>(i)].winsRequired;
    return wins;
}

int GetMilestoneByWinsAmount(const StreakMilestones& milestones, int win) {
    int milestone = 0;
    while (milestone < static_cast<int>(milestones.size()) &&
           GetRequiredWinsForMilestone(milestones, milestone) < win)
        ++milestone;
    return milestone;
}

int NextReward(const StreakMilestones& milestones, int milestone) {
    while (milestone < static_cast<int>(milestones.size()) &&
           milestones[static_cast<size_t>(milestone)].reward.type.empty())
        ++milestone;
    return milestone;
}

bool HasReward(const StreakMilestones& milestones, int win) {
    const int milestone = GetMilestoneByWinsAmount(milestones, win);
    return GetRequiredWinsForMilestone(milestones, milestone) == win &&
           NextReward(milestones, milestone) == milestone;
}

int WaitingMilestone(const StreakMilestones& milestones, const WinStreakEventState& state) {
    const int next = NextReward(milestones, state.lastClaimedMilestoneId + 1);
    const bool isReached = next < static_cast<int>(milestones.size()) &&
                           GetRequiredWinsForMilestone(milestones, next) <= state.wins;
    return isReached ? next : -1;
}

int GetNextChestIndex(const StreakMilestones& milestones, const WinStreakEventState& state, int win) {
    const int milestone =
        std::max(GetMilestoneByWinsAmount(milestones, win), state.lastClaimedMilestoneId + 1);
    return GetRequiredWinsForMilestone(milestones, NextReward(milestones, milestone));
}

float ProgressToReward(const StreakMilestones& milestones, const WinStreakEventState& state, int wins) {
    const int next = NextReward(milestones, state.lastClaimedMilestoneId + 1);
    if (next >= static_cast<int>(milestones.size())) return 1;
    // After a lost streak, the way begins at the first win again.
    const int from =
        state.isReset ? 0 : GetRequiredWinsForMilestone(milestones, state.lastClaimedMilestoneId);
    const auto part = static_cast<float>(wins - from);
    const auto whole = static_cast<float>(GetRequiredWinsForMilestone(milestones, next) - from);
    return whole > 0 ? std::clamp(part / whole, 0.0f, 1.0f) : 1;
}

int PriceToKeep(const StreakMilestones& milestones, int wins) {
    constexpr int beyondAll = 200;
    const auto milestone = static_cast<size_t>(GetMilestoneByWinsAmount(milestones, wins));
    return milestone < milestones.size() ? milestones[milestone].keepProgressPrice : beyondAll;
}

int BirdAtWin(int win, int allWins) {
    if (win == 8 || win == 22) return 1;
    return win == 5 || win == 16 || win == allWins ? 0 : -1;
}

int FirstWinInStrip(const StreakMilestones& milestones, const WinStreakEventState& state, int win) {
    const int last = std::max(1, TotalWinsRequired(milestones) - MaxStepsPerScreen + 1);
    return std::clamp(std::min(win, GetNextChestIndex(milestones, state, win) - MaxStepsPerScreen + 1), 1,
                      last);
}

}  // namespace vantrel
