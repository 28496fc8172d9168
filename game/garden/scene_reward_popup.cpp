#include "game/garden/scene_reward_popup.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "engine/ui/image.h"
#include "game/garden/scene_feature.h"

namespace vantrel {

void SceneRewardPopupController::OnViewLoaded() {
    const struct {
        const std::vector<Currency>& amounts;
        const char* icon;
    } kinds[] = {{_reward._coins, "icon_coin"},
                 {_reward._undoPowerUps, "icon_undo"},
                 {_reward._shufflePowerUps, "icon_shuffle"},
                 {_reward._threeOutPowerUps, "icon_three_out"}};
    SceneObject& first = *View()->_card;
    for (const auto& kind : kinds) {
        if (TotalOf(kind.amounts) <= 0) continue;
        SceneObject& card = first.Copy(first.Parent());
        card.Find("icon")->Get<Image>()->SetSprite(View()->Engine().assets->FindSprite(kind.icon));
        card.Find("amount")->Get<Label>()->SetText("+" + std::to_string(TotalOf(kind.amounts)));
        card.SetActive(true);
    }
    first.SetActive(false);
    _subscriptions.push_back(View()->_claimButton->AddListener([this] { View()->Close(); }));
}

void SceneRewardPopupController::OnPreClose() { GetFeature<SceneFeature>()->DepositSceneReward(); }

}  // namespace vantrel
