#include "game/people/ranks/leaderboard_reward_popup.h"

#include "game/goods/ads/ads_feature.h"
#include "game/people/ranks/leaderboard_feature.h"
#include "game/people/ranks/prize_chest.h"

namespace vantrel {

std::function<void()> LeaderboardRewardController::Payment() {
    if (_reward.Any()) {
        Closed = [ads = GetFeature<AdsFeature>()] {
            ads->ShowInterstitial(InterstitialPlacement::RewardWeeklyLeaderboard);
        };
    }
    return [feature = GetFeature<LeaderboardFeature>()] { feature->ClaimReward(); };
}

void LeaderboardRewardController::OnViewLoaded() {
    const auto* feature = GetFeature<LeaderboardFeature>();
    const PlayerScores scores = feature->Board() ? feature->Board()->leaderboard : PlayerScores();
    const size_t position = feature->GetCurrentPlayerPosition();
    _reward = feature->GetRewardForPosition(position + 1);
    const LeaderboardRewardPopup& view = *View();
    view._placeText->Object().SetActive(position < scores.size());
    view._placeText->Translate("Place {0}", std::vector<std::string>{std::to_string(position + 1)});
    view._playerResultView->ShowResults(ResultsOf(scores, position, WeeklyGuestScore),
                                        [](int score) { return std::to_string(score); });
    view._packageView->Object().SetActive(_reward.Any());
    view._tryAgainGroup->SetActive(!_reward.Any());
    if (!_reward.Any()) view._claimButton->SetButtonText(Localized("Continue"));
    BaseRewardPopupController::OnViewLoaded();
    WobbleChest(*view._packageView);
}

void LeaderboardRewardController::OnClaimClick() {
    CalmChest(*View()->_packageView);
    BaseRewardPopupController::OnClaimClick();
}

}  // namespace vantrel
