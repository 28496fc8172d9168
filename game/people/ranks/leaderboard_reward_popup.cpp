#include "game/people/ranks/leaderboard_reward_popup.h"

#include "game/goods/ads/ads_feature.h"
#include "game/people/ranks/leaderboard_feature.h"

namespace vantrel {

void LeaderboardRewardController::OnViewLoaded() {
    auto* feature = GetFeature<LeaderboardFeature>();
    View()->_placeText->Translate("Place {0}", std::vector<std::string>{std::to_string(_position)});
    View()->_packageView->Show(feature->GetRewardForPosition(_position));
    Listen(View()->_claimButton, [this, feature] {
        feature->ClaimReward();
        View()->Close();
        GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardWeeklyLeaderboard);
    });
}

}  // namespace vantrel
