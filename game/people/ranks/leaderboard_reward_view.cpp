#include "game/people/ranks/leaderboard_reward_view.h"

namespace vantrel {

void LeaderboardRewardController::ShowEnd(const ContestEnd& end) {
    const LeaderboardRewardView& view = *View();
    const bool hasReward = Reward().Any();
    view._positionLabel->Object().SetActive(end.place < end.leaderboard.size());
    view._positionLabel->Translate("Place {0}", std::vector<std::string>{std::to_string(end.place + 1)});
    view._playerResultView->ShowResults(PrepareResultRecords(end, WeeklyGuestScore),
                                        [](int score) { return std::to_string(score); });
    view._packageView->Object().SetActive(hasReward);
    view._tryAgainGroup->SetActive(!hasReward);
    if (!hasReward) view._claimButton->SetButtonText(Localized("Continue"));
}

}  // namespace vantrel
