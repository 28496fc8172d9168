#include "game/lobby/garden/scene_reward_popup.h"

#include "game/goods/ads/ads_feature.h"
#include "game/goods/ads/ads_records.h"
#include "game/goods/premium/premium_feature.h"
#include "game/lobby/garden/scene_feature.h"

namespace vantrel {

Items SceneRewardPopupController::Reward() const { return GetFeature<SceneFeature>()->WaitingSceneReward(); }

std::function<void()> SceneRewardPopupController::Payment() {
    return [scenes = GetFeature<SceneFeature>()] { scenes->DepositSceneReward(); };
}

bool SceneRewardPopupController::IsDoubledByPass() const {
    return GetFeature<PremiumFeature>()->WasPurchased();
}

std::string SceneRewardPopupController::Film() const {
    return GetFeature<AdsFeature>()->Offers().active && !IsDoubledByPass() ? "Scene x2 Reward" : "";
}

std::function<void()> SceneRewardPopupController::Doubling() const {
    return [scenes = GetFeature<SceneFeature>()] { scenes->DoubleSceneReward(); };
}

void SceneRewardPopupController::OnPreClose() {
    Payment()();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::RewardGarden);
}

}  // namespace vantrel
