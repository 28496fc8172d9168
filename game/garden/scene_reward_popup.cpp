#include "game/garden/scene_reward_popup.h"

#include "game/garden/scene_feature.h"

namespace vantrel {

void SceneRewardPopupController::OnViewLoaded() {
    View()->_packageView->Show(_reward);
    _subscriptions.push_back(View()->_claimButton->AddListener([this] { View()->Close(); }));
}

void SceneRewardPopupController::OnPreClose() { GetFeature<SceneFeature>()->DepositSceneReward(); }

}  // namespace vantrel
