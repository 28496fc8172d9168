#include "game/lobby/lobby_home.h"

#include "game/garden/scene_feature.h"
#include "game/onboarding/lobby_hints_feature.h"
#include "game/play/gameplay_feature.h"
#include "game/progress/level_feature.h"

namespace vantrel {

BaseController* LobbyPageView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LobbyPageController>(*this);
}
BaseController* LobbyHomeView::CreateController(BaseController& parent) {
    return &parent.CreateOver<LobbyHomeController>(*this);
}

void LobbyHomeController::OnViewLoaded() {
    _subscriptions.push_back(
        View()->_playButton->AddListener([this] { GetFeature<GameplayFeature>()->GoToGameplay(); }));
    _subscriptions.push_back(View()->_upgradeButton->AddListener([this] { OnGardenClick.Raise(); }));
    _subscriptions.push_back(
        GetFeature<LevelFeature>()->OnLevelLoaded.Add([this](const LevelConfig&) { ShowLevelTag(); }));
}

void LobbyHomeController::Refresh() {
    const int level = GetFeature<GameplayFeature>()->CurrentLevel();
    View()->_playText->Translate("Level {0}", std::vector<std::string>{std::to_string(level)});
    const auto* gardens = GetFeature<SceneFeature>();
    const int all = SceneFeature::ItemsToAchieve(gardens->CurrentScene());
    View()->_upgradeText->SetText(std::to_string(gardens->AchievedItems()) + " / " + std::to_string(all));
    View()->_upgradeHint->SetActive(gardens->CanUpgrade());
    ShowLevelTag();
}

void LobbyHomeController::ShowLevelTag() {
    const LevelConfig* level = GetFeature<LevelFeature>()->CurrentLevelConfig();
    View()->_hardLevel->SetActive(level && level->LevelData.IsHardLevel);
}

void LobbyHomeController::ShowHints() {
    if (GetFeature<SceneFeature>()->CanUpgrade())
        GetFeature<LobbyHintsFeature>()->ShowUpgradeButtonTooltip(View()->_upgradeButton->Object());
}

}  // namespace vantrel
