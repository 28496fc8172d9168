#include "game/outcome/level_complete_feature.h"

#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/flow/mono_service.h"
#include "framework/popups/popup_service.h"
#include "game/content/game_content_feature.h"
#include "game/inventory/inventory_service.h"
#include "game/user/user_state_feature.h"

namespace vantrel {

namespace {

constexpr char CompletedLevelReward[] = "completed_level_reward";

}  // namespace

void LevelCompleteFeature::Initialize() {
    _subscriptions.push_back(GetFeature<UserStateFeature>()->OnUserStateFetched.Add([this](UserStateData&) {
        // Everybody must have the record before it changes.
        GetService<MonoService>()->WaitForUpdateFrames(1, [this] { DepositPendingReward(); });
    }));
    _subscriptions.push_back(
        GetFeature<GameplayFeature>()->OnLevelWon.Add([this](const LevelCompletePopupData& data) {
            auto options = std::make_shared<PopupOptions>();
            options->AllowedClosingByHotkey = options->CloseOnBlockerClick = false;
            auto summary = GetService<ControllerFactory>()->Create<EndGameSummaryController>(data);
            GetService<PopupService>()->Show(summary, PopupDisplayMode::Regular, {}, options);
        }));
}

void LevelCompleteFeature::DepositPendingReward() {
    auto* user = GetFeature<UserStateFeature>();
    while (const auto reward = user->TakePendingGrant(CompletedLevelReward))
        GetService<InventoryService>()->Deposit(*reward);
}

bool LevelCompleteFeature::GoHomeAfterLevelComplete() const {
    const UiTriggerData* trigger =
        GetFeature<GameContentFeature>()->TryGetUiTrigger(UiTriggerType::moveToLobby);
    const auto* config = Configs()->GetConfig<LevelCompleteFeatureConfig>();
    const int goHomeLevel = trigger  ? trigger->level
                            : config ? config->GoHomeFromLevel
                                     : LevelCompleteFeatureConfig().GoHomeFromLevel;
    const auto* user = GetFeature<UserStateFeature>();
    // The lobby would send a beginner straight back.
    return !user->IsFirstLogin() && goHomeLevel < GetFeature<GameplayFeature>()->CurrentLevel();
}

void LevelCompleteFeature::Continue() {
    auto* gameplay = GetFeature<GameplayFeature>();
    GoHomeAfterLevelComplete() ? gameplay->Leave() : gameplay->PlayCurrentLevel();
}

void EndGameSummaryController::OnViewLoaded() {
    EndGameSummaryView& view = *View();
    view._levelTxt->Translate("Level {0} complete", std::vector<std::string>{std::to_string(_data.Level)});
    auto* inventory = GetService<InventoryService>();
    view._coins->Show(inventory->GetAmount(ItemType::Coins));
    view._clovers->Show(inventory->GetAmount(ItemType::Clovers));
    const auto showCard = [](SceneObject& card, Label& label, int64_t amount) {
        card.SetActive(amount > 0);
        label.SetText("+" + std::to_string(amount));
    };
    showCard(*view._coinCard, *view._coinAmount, TotalOf(_data.Reward._coins));
    showCard(*view._cloverCard, *view._cloverAmount, TotalOf(_data.Reward._clovers));
    _subscriptions.push_back(view._continueButton->AddListener([this] { FlyRewards(); }));
}

/// The player is paid first; what flies is for show.
void EndGameSummaryController::FlyRewards() {
    if (std::exchange(_isLeaving, true)) return;
    EndGameSummaryView& view = *View();
    view._continueButton->SetInteractable(false);
    GetFeature<LevelCompleteFeature>()->DepositPendingReward();
    const auto left = std::make_shared<int>(2);
    const auto landed = WhileAlive([this, left] {
        if (--*left == 0) View()->Close();
    });
    FlyCurrency(*view._coinCard, *view._coins, TotalOf(_data.Reward._coins), landed);
    FlyCurrency(*view._cloverCard, *view._clovers, TotalOf(_data.Reward._clovers), landed);
}

void EndGameSummaryController::OnPreClose() {
    GetFeature<LevelCompleteFeature>()->DepositPendingReward();
    // Not from within the popup's own end.
    GetService<MonoService>()->WaitForUpdateFrames(
        1, [feature = GetFeature<LevelCompleteFeature>()] { feature->Continue(); });
}

}  // namespace vantrel
