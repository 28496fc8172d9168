#include "game/level/outcome/level_complete_feature.h"

#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/flow/mono_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/leftover_rewards.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/analytics/marketing_analytics_service.h"
#include "game/level/outcome/end_game_summary_popup.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void LevelCompleteFeature::Initialize() {
    Keep(PayLeftoverRewards(*GetFeature<UserStateFeature>(), *GetService<MonoService>(),
                            [this] { DepositLevelCompleteReward(); }));
    Listen(GetFeature<GameplayFeature>()->OnWinSeen, [this](const LevelCompletePopupData& data) {
        auto summary = GetService<ControllerFactory>()->Create<EndGameSummaryController>(data);
        _endGameSummaryController = summary;
        GetService<PopupService>()->Show(summary, PopupDisplayMode::Regular,
                                         {.AllowedClosingByHotkey = false, .CloseOnBlockerClick = false});
    });
}

void LevelCompleteFeature::FetchEGSData(Done onComplete) {
    GetService<AssetBundlesService>()->LoadRecord<vantrel::EndGameSummaryConfig>(
        "config", "EndGameSummaryConfig", "",
        [this, onComplete](const ResultOf<vantrel::EndGameSummaryConfig>& config) {
            _endGameSummaryConfig = config.Data;
            Report(onComplete, config);
        });
}

void LevelCompleteFeature::DepositLevelCompleteReward() {
    auto* user = GetFeature<UserStateFeature>();
    while (const auto reward = user->TakePendingGrant(GameplayFeature::CompletedLevelRewardKey)) {
        GetService<InventoryService>()->Deposit(*reward);
        TrackFlow(BIAnalyticsEvent::egs_total_reward, CurrencyFlowType::In, *reward,
                  {{"gameplay_clover_in", GetFeature<GameplayFeature>()->CollectedClovers}});
    }
}

int LevelCompleteFeature::GoHomeLevel() const {
    if (const UiTriggerData* trigger =
            GetFeature<GameContentFeature>()->TryGetUiTrigger(UiTriggerType::moveToLobby))
        return trigger->level;
    return Configs()->GetConfigOrUsual<LevelCompleteFeatureConfig>().GoHomeFromLevel;
}

bool LevelCompleteFeature::GoHomeAfterLevelComplete() const {
    // The lobby would send a beginner straight back.
    return !GetFeature<UserStateFeature>()->IsFirstLogin() &&
           GoHomeLevel() < GetFeature<GameplayFeature>()->CurrentLevel();
}

LevelForAds LevelCompleteFeature::LevelForAds() const {
    auto* gameplay = GetFeature<GameplayFeature>();
    const GameplayLevel* level = gameplay->GameplayLevelData();
    return {.IsPlain = gameplay->CurrentGameType() == GameType::Default,
            .IsHard = level && level->IsHardLevel,
            .LastBeginnersLevel = GoHomeLevel() + 1};
}

void LevelCompleteFeature::GoHomeWithSummary(bool isSummarySkipped) {
    _isOnWayHome = true;
    GetFeature<GameOverFeature>()->GoHomeScreen(isSummarySkipped);
    _isOnWayHome = false;
}

void LevelCompleteFeature::GrantLevelRewards(std::function<void()> onComplete) {
    const auto summary = _endGameSummaryController.lock();
    if (!summary || summary->State() == PopupState::Closed) return onComplete();
    summary->Closed = std::move(onComplete);
    summary->FlyRewards();
}

void LevelCompleteFeature::Continue(bool isSummarySkipped) {
    if (GoHomeAfterLevelComplete()) return GetFeature<GameOverFeature>()->GoHomeScreen(isSummarySkipped);
    TrackEvent(MarketingAnalyticsEvent::egs_continue);
    TrackEvent(BIAnalyticsEvent::egs_continue, {{"egsSkipped", Value(isSummarySkipped)}});
    GetFeature<GameplayFeature>()->PlayCurrentLevel();
}

}  // namespace vantrel
