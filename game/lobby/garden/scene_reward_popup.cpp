#include "game/lobby/garden/scene_reward_popup.h"

#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/lobby/garden/scene_feature.h"

namespace vantrel {

void SceneRewardPopupController::OnViewLoaded() {
    View()->_packageView->Show(_reward);
    View()->_claimDoubleRewardButton->Object().SetActive(GetFeature<AdsFeature>()->Offers().active);
    Listen(View()->_claimDoubleRewardButton, [this] { WatchAndDouble(); });
}

void SceneRewardPopupController::WatchAndDouble() {
    const auto show = WhileAlive([this] {
        _reward = _reward * 2;
        View()->_packageView->Show(_reward);
        View()->_claimDoubleRewardButton->Object().SetActive(false);
    });
    GetFeature<AdsFeature>()->ShowRewardedToDouble(
        "Scene x2 Reward", [scenes = GetFeature<SceneFeature>(), show](const Result& result) {
            if (result.Failed()) return;
            scenes->DoubleSceneReward();
            show();
        });
}

void SceneRewardPopupController::OnPreClose() {
    GetFeature<SceneFeature>()->DepositSceneReward();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardGarden);
}

}  // namespace vantrel
