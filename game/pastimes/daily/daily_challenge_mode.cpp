#include "game/pastimes/daily/daily_challenge_mode.h"

#include <algorithm>
#include <cmath>

#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/mono_service.h"
#include "framework/popups/popup_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_assets.h"
#include "game/pastimes/daily/daily_challenge_feature.h"
#include "game/pastimes/daily/daily_challenge_outcome.h"

namespace vantrel {

static PopupOptions MustChoose() {
    return {
        .AllowedStates = {StateId::Gameplay}, .AllowedClosingByHotkey = false, .CloseOnBlockerClick = false};
}

void DailyChallengeMode::Initialize() {
    GetFeature<GameplayFeature>()->SetMode(GameType::DailyChallenge, this);
}

void DailyChallengeMode::LoadLevel(LevelLoaded onLoaded) {
    GetFeature<DailyChallengeFeature>()->LoadSelectedLevel(
        [=, this](const ResultOf<DailyChallengeLevelConfig>& config) {
            if (config.Failed()) return onLoaded(nullptr);
            _level = config.Data;
            LoadLevelAsset(*GetService<AssetBundlesService>(), _level._levelAsset,
                           [=, this](const LevelData* level) {
                               _boardsCount = level ? level->BoardsList.size() : 0;
                               onLoaded(level);
                           });
        });
}

std::string DailyChallengeMode::LevelName() const { return GetFeature<DailyChallengeFeature>()->LevelName(); }

int DailyChallengeMode::Seconds() const {
    const auto* content = GetFeature<DailyChallengeFeature>()->Content();
    return content ? content->levelTimeSeconds : 0;
}

void DailyChallengeMode::OnStarted() {
    _startTime = DateTimeUtils::GenerateRelativeTimestamp();
    GetFeature<DailyChallengeFeature>()->PayTry(_level._levelAsset);
}

void DailyChallengeMode::OnPlayBegan() { _levelStartTime = GetService<MonoService>()->GetClock().Time(); }

void DailyChallengeMode::TellEnd(bool isWon, const Items& reward) const {
    TrackFlow(BIAnalyticsEvent::dailychallenge_egs, CurrencyFlowType::In, reward,
              {{"success", isWon},
               {"total_time", (DateTimeUtils::GenerateRelativeTimestamp() - _startTime) / 1000},
               {"game_id", LastGameId()},
               {"level_name", _level._levelAsset}});
}

std::function<void()> DailyChallengeMode::OnWon() {
    auto* challenge = GetFeature<DailyChallengeFeature>();
    if (!challenge->IsUnlocked()) return [this] { GetFeature<GameplayFeature>()->Leave(); };
    const DailyChallengeOutcome outcome{
        .reward = challenge->EndPlay(_boardsCount, true),
        .seconds = std::lround(GetService<MonoService>()->GetClock().Time() - _levelStartTime),
        .stoppedBy = {}};
    TellEnd(true, outcome.reward);
    return [this, outcome] {
        auto popup = GetService<ControllerFactory>()->Create<DailyChallengeCompletePopupController>(outcome);
        GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::Regular, MustChoose());
    };
}

void DailyChallengeMode::OnStopped(size_t board, StoppedBy by) {
    GetFeature<GameplayFeature>()->SendGameOverAnalytics(false);
    const DailyChallengeOutcome outcome{
        .reward = GetFeature<DailyChallengeFeature>()->EndPlay(board, false), .seconds = 0, .stoppedBy = by};
    TellEnd(false, outcome.reward);
    auto popup = GetService<ControllerFactory>()->Create<DailyChallengeOverPopupController>(outcome);
    GetService<PopupService>()->Show(std::move(popup), PopupDisplayMode::Regular, MustChoose());
}

std::vector<Items> DailyChallengeMode::BoardRewards() const {
    std::vector<Items> rewards;
    if (const auto* content = GetFeature<DailyChallengeFeature>()->Content()) {
        for (const auto& board : content->subLevels) rewards.push_back(FromGameContentItems(board.reward));
    }
    return rewards;
}

size_t DailyChallengeMode::PassedBoards() const {
    return static_cast<size_t>(
        std::max(GetFeature<DailyChallengeFeature>()->SelectedLevel().achievedSubLevel + 1, 0));
}

}  // namespace vantrel
