#include "game/people/ranks/leaderboard_reward_popup.h"

#include "game/goods/ads/ads_feature.h"
#include "game/people/ranks/leaderboard_feature.h"

namespace vantrel {

Items LeaderboardRewardController::Reward() const {
    return GetFeature<LeaderboardFeature>()->GetRewardForPosition(_position);
}

std::function<void()> LeaderboardRewardController::Payment() {
    Closed = [ads = GetFeature<AdsFeature>()] {
        ads->ShowInterstitial(InterstitialPlacement::RewardWeeklyLeaderboard);
    };
    return [feature = GetFeature<LeaderboardFeature>()] { feature->ClaimReward(); };
}

void LeaderboardRewardController::OnViewLoaded() {
    View()->_placeText->Translate("Place {0}", std::vector<std::string>{std::to_string(_position)});
    BaseRewardPopupController::OnViewLoaded();
}

}  // namespace vantrel
