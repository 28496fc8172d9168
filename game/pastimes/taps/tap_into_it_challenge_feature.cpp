#include "game/pastimes/taps/tap_into_it_challenge_feature.h"

#include <algorithm>

#include "engine/base/lower_case.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/popups/popup_service.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/goods/notices/notice_popup.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/outcome/game_over_feature.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/reward_tile.h"
#include "game/level/progress/level_assets.h"
#include "game/pastimes/taps/tap_into_it_challenge_records.h"
#include "game/pastimes/taps/tap_into_it_popup.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

/// What the makers hear of every end that isn't of the player's own will.
static constexpr char ChallengeOver[] = "TapIntoItChallengeOverPopup";

void TapIntoItChallengeFeature::Initialize() {
    auto* gameplay = GetFeature<GameplayFeature>();
    gameplay->SetMode(GameType::TapIntoItChallenge, this);
    Listen(gameplay->OnLevelStarted, [this] { _collectedCrowns = 0; });
    Listen(gameplay->OnTilesMatched, [this](const GameplayTileData& tile) {
        if (!EffectOf(tile).empty()) ++_collectedCrowns;  // the player sees a crown rise
    });
    Listen(gameplay->OnPlayStopped, [this] { EarnCrowns(); });
    Listen(gameplay->OnLevelEnded, [this](bool) { EarnCrowns(); });
    Keep(GetService<InventoryService>()->Subscribe(ItemType::Crown,
                                                   [this](BaseItemFeature&) { OnStateUpdated.Raise(); }));
}

void TapIntoItChallengeFeature::LoadLevelConfig(Done onComplete) {
    GetService<AssetBundlesService>()->LoadRecord<TapIntoItChallengeLevelConfig>(
        "config", "TapIntoItChallengeLevelConfig", "",
        [this, onComplete](const ResultOf<TapIntoItChallengeLevelConfig>& config) {
            if (config.Success()) {
                _config = config.Data;
                std::erase(_config._levelAssets, "");  // an author has taken one out
                _levelNumber = 0;
            }
            Report(onComplete, config);
        });
}

bool TapIntoItChallengeFeature::IsAvailable() const {
    if (_config._levelAssets.empty()) return false;
    if (_debugAvailable) return true;
    const auto* flags = Services()->Find<ABTestingService>();
    const bool isOn = Configs()->GetConfigOrUsual<TapIntoItChallengeConfig>().IsEnabled &&
                      !(flags && flags->FlagEnabled("tapintoit_disabled", true));
    const bool isTime = TimeRange{_config._startDay, _config._endDay}.IsActive(DateTimeUtils::GetLocalNow());
    return GetFeature<GameContentFeature>()->IsOpen(isOn && isTime, _config._availableFromLevel);
}

void TapIntoItChallengeFeature::SetDebugEnabled(bool isEnabled) {
    _debugAvailable = isEnabled;
    OnStateUpdated.Raise();
}

std::vector<TesterCommand> TapIntoItChallengeFeature::Commands() {
    const auto enable = [this](const std::string& argument) {
        const std::string word = LowerCase(argument);
        if (word != "true" && word != "false") throw std::domain_error(word);
        SetDebugEnabled(word == "true");
    };
    return {{"tiic_enable", "true or false: whether the crown taps are open at any time", enable}};
}

int64_t TapIntoItChallengeFeature::Crowns() const {
    return GetService<InventoryService>()->GetAmount(ItemType::Crown);
}

PastimeSign TapIntoItChallengeFeature::Sign() const {
    if (!IsAvailable()) return {};
    const UtcTime now = DateTimeUtils::GetLocalNow();
    const auto left = TimeRange{_config._startDay, _config._endDay}.ExpiresAt(now) - now;
    return {.isShown = true,
            .secondsLeft = std::chrono::ceil<std::chrono::seconds>(left).count(),
            .count = Crowns(),
            .isWaiting = Crowns() > 0};
}

std::string TapIntoItChallengeFeature::EffectOf(const GameplayTileData& tile) const {
    return IsAvailable() && !tile.IsYinYangTile() ? "crown" : "";
}

void TapIntoItChallengeFeature::EarnCrowns() {
    if (const int earned = std::exchange(_collectedCrowns, 0); earned > 0)
        GetService<InventoryService>()->Deposit(Some(ItemType::Crown, earned));
}

void TapIntoItChallengeFeature::GetCrowns() {
    GetFeature<AdsFeature>()->ShowAd("Tap Into It Challenge Popup", [this](const Result& result) {
        if (result.Success()) GetService<InventoryService>()->Deposit(Some(ItemType::Crown, 10));
    });
}

void TapIntoItChallengeFeature::OnLobbyIconClick() {
    TrackEvent(BIAnalyticsEvent::tapintoit_lobbyplay);
    if (_playPopupShown && Crowns() > 0) return GoToGameplay();
    _playPopupShown = true;
    ShowPlayPopup();
}

void TapIntoItChallengeFeature::ShowPlayPopup() {
    GetService<PopupService>()->ShowNew<PlayTapIntoItChallengePopupController>(PopupDisplayMode::Regular);
}

void TapIntoItChallengeFeature::GoToGameplay() {
    TrackEvent(BIAnalyticsEvent::tapintoit_play);
    _earnedRewards = {};
    GetFeature<GameplayFeature>()->GoToGameplay(GameType::TapIntoItChallenge);
}

std::string TapIntoItChallengeFeature::CurrentLevelName() const {
    return _config._levelAssets.empty() ? "" : _config._levelAssets[_levelNumber];
}

void TapIntoItChallengeFeature::LoadLevel(LevelLoaded onLoaded) {
    const auto& names = _config._levelAssets;
    if (const auto* left = LeftBoard(); left && left->levelName != CurrentLevelName()) {
        const auto found = std::ranges::find(names, left->levelName);
        if (found == names.end()) {
            OnLeftBoardLost();
        } else {
            _levelNumber = static_cast<size_t>(found - names.begin());
        }
    }
    LoadLevelAsset(*GetService<AssetBundlesService>(), CurrentLevelName(), std::move(onLoaded));
}

const TapIntoItChallengeLevelState* TapIntoItChallengeFeature::LeftBoard() const {
    const auto& left = GetFeature<UserStateFeature>()
                           ->UserStateData()
                           ->Part<TapIntoItChallengeRecord>()
                           .tapIntoItChallengeLevelState;
    return left.isIncompleted ? &left : nullptr;
}

int& TapIntoItChallengeFeature::SpentCrowns() const {
    return GetFeature<UserStateFeature>()->Part<TapIntoItChallengeRecord>().crownsSpentOnLevel;
}

void TapIntoItChallengeFeature::OnLeftBoardLost() {
    // In one save: a board that is still there must not come back after its crowns.
    GetFeature<UserStateFeature>()->SaveTogether([this] {
        if (const int spent = SpentCrowns(); spent > 0)
            GetService<InventoryService>()->Deposit(Some(ItemType::Crown, spent));
        Forget();
    });
}

void TapIntoItChallengeFeature::Forget() {
    SpentCrowns() = 0;
    SaveCurrentLevelState({});
    GetFeature<UserStateFeature>()->SaveUserData();
}

void TapIntoItChallengeFeature::SaveCurrentLevelState(const TapIntoItChallengeLevelState& board) {
    auto& left =
        GetFeature<UserStateFeature>()->Part<TapIntoItChallengeRecord>().tapIntoItChallengeLevelState;
    left = board;
    left.isIncompleted = true;
    left.levelName = CurrentLevelName();
}

void TapIntoItChallengeFeature::OnTouched() {
    ++SpentCrowns();
    GetService<InventoryService>()->Withdraw(Some(ItemType::Crown));
}

void TapIntoItChallengeFeature::OnTilesMatched(const GameplayTileData& tile, SceneObject&) {
    Items found = RewardOf(tile);
    // A heart brings nothing while no life is missing, and the end must not count it.
    if (GetFeature<LifeItemFeature>()->IsFull()) found._lives.clear();
    if (!found.Any()) return;
    _earnedRewards = _earnedRewards + found;
    GetService<InventoryService>()->Deposit(found);
}

std::function<void()> TapIntoItChallengeFeature::OnWon() {
    _levelNumber = (_levelNumber + 1) % std::max<size_t>(_config._levelAssets.size(), 1);
    Forget();
    return [this] {
        if (Crowns() <= 0) return ShowEnd({"TapIntoItClearedPopup", ChallengeOver});
        GetFeature<GameplayFeature>()->PlayCurrentLevel();
    };
}

void TapIntoItChallengeFeature::OnStopped(size_t, StoppedBy by) {
    const bool outOfCrowns = by == StoppedBy::EmptyPurse;
    if (!outOfCrowns) Forget();
    GetFeature<GameplayFeature>()->SendGameOverAnalytics(false);
    TrackFlow(BIAnalyticsEvent::tapintoitchallenge_egs, CurrencyFlowType::In, _earnedRewards,
              {{"success", false}});
    ShowEnd({outOfCrowns             ? "TapIntoItOutOfCrownsPopup"
             : by == StoppedBy::Bomb ? "TapIntoItBombPopup"
                                     : ChallengeOver,
             ChallengeOver});
}

void TapIntoItChallengeFeature::OnLeaving(std::function<void()> leave) {
    _earnedRewards.Any() ? ShowEnd("TapIntoItChallengeCompletePopup") : leave();
}

void TapIntoItChallengeFeature::ShowEnd(const NamedView& view) {
    ShowNotice(*Services(), {.view = view,
                             .state = StateId::Gameplay,
                             .reward = _earnedRewards,
                             .onClosed = [this] { GetFeature<GameOverFeature>()->GoHomeScreen(); },
                             .isDismissible = false});
}

}  // namespace vantrel
