#include "game/people/ranks/leaderboard_reward_popup.h"

namespace vantrel {

void LeaderboardRewardController::ShowEnd(const PlayerScores& board, size_t place) {
    const LeaderboardRewardPopup& view = *View();
    const bool hasReward = Reward().Any();
    view._placeText->Object().SetActive(place < board.size());
    view._placeText->Translate("Place {0}", std::vector<std::string>{std::to_string(place + 1)});
    view._playerResultView->ShowResults(ResultsOf(board, place, WeeklyGuestScore),
                                        [](int score) { return std::to_string(score); });
    view._packageView->Object().SetActive(hasReward);
    view._tryAgainGroup->SetActive(!hasReward);
    if (!hasReward) view._claimButton->SetButtonText(Localized("Continue"));
}

}  // namespace vantrel
