#include "game/level/play/gameplay_feature.h"

#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/states/fsm.h"
#include "game/goods/ads/ads_feature.h"
#include "game/goods/inventory/inventory_service.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/ground/states/state_ids.h"
#include "game/level/play/gameplay_controller.h"
#include "game/level/play/side_levels.h"
#include "game/level/progress/level_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void GameplayFeature::FetchData(Done onComplete) {
    GetService<AssetBundlesService>()->LoadRecord<GameplayTileIconsConfig>(
        "config", "TileIconsConfig", "", [this, onComplete](const ResultOf<GameplayTileIconsConfig>& icons) {
            if (icons.Success()) {
                _icons = icons.Data;
                _icons.Initialize();
            }
            Report(onComplete, icons);
        });
}

int GameplayFeature::CurrentLevel() const { return GetFeature<LevelFeature>()->CurrentLevel(); }

/// Some of its levels are a rush for coins.
GameType GameplayFeature::MainRoadGame() const {
    const LevelConfig* level = GetFeature<LevelFeature>()->CurrentLevelConfig();
    return level && level->LevelData.IsCoinRush ? GameType::CoinRush : GameType::Default;
}

bool GameplayFeature::GoToGameplay(GameType gameType) {
    UsedPowerups = false;
    const bool isOnMainRoad = gameType == GameType::Default && !_sideLevels.contains(gameType);
    if (isOnMainRoad) gameType = MainRoadGame();
    auto* fsm = GetService<ClientFSM>();
    const FSMState* state = fsm->CurrentState();
    if (state && state->StateId() == static_cast<int>(StateId::Gameplay)) return true;
    const auto* lives = GetFeature<LifeItemFeature>();
    const bool costsALife = gameType == GameType::Default || gameType == GameType::ZenZone;
    if (costsALife && lives->GetAmount() <= 0 && !lives->IsInfiniteLives()) {
        OnOutOfLives.Raise();
        return false;
    }
    _currentGameType = gameType;
    fsm->PerformTransition(StateTransitionId::ToGameplay);
    return true;
}

void GameplayFeature::PlayCurrentLevel() {
    EndLevel(false);
    if (_controller) _controller->LoadCurrentLevel();
}

ISideLevels* GameplayFeature::SideLevels() const {
    const auto found = _sideLevels.find(_currentGameType);
    return found == _sideLevels.end() ? nullptr : found->second;
}

void GameplayFeature::LoadCurrentLevel() {
    _analytics->OnLevelRequested(CurrentLevel(), _currentGameType);
    if (ISideLevels* side = SideLevels())
        return side->LoadLevel([this](const LevelData* data) { StartLevel(data); });
    auto* levels = GetFeature<LevelFeature>();
    levels->LoadCurrentLevelConfig([this, levels](const Result& result) {
        const LevelConfig* config = levels->CurrentLevelConfig();
        StartLevel(result.Success() && config ? &config->LevelData : nullptr);
    });
}

void GameplayFeature::StartLevel(const LevelData* data) {
    if (!_controller) return;
    if (!data || data->BoardsList.empty() || data->BoardsList[0].TilesList.empty()) {
        _analytics->OnLevelStarted(nullptr);
        Debugger::LogError("Failed to load level", std::to_string(CurrentLevel()));
        return GetService<ClientFSM>()->PerformTransition(StateTransitionId::ToLobby);
    }
    PrepareLevel(*data);
    _watchedContinues = 0;
    // Only now, when nothing can keep the player from playing any more.
    _startedWithInfiniteLives = GetFeature<LifeItemFeature>()->IsInfiniteLives();
    HandlePlayerLives(-1);
    if (ISideLevels* side = SideLevels()) side->OnStarted();
    const auto start = [this] {
        if (!_controller) return;
        _analytics->OnLevelStarted(&*_level);
        _controller->StartCurrentLevel();
    };
    if (_currentGameType != GameType::Default) return start();
    GetFeature<AdsFeature>()->ShowInterstitial(InterstitialPlacement::PreGame, start, _level->IsHardLevel);
}

void GameplayFeature::PrepareLevel(const LevelData& data) {
    const ISideLevels* side = SideLevels();
    const uint32_t deal = side ? side->DealNumber() : 0;
    Random fixed(deal);
    Random& random = deal ? fixed : *GetService<ControllerFactory>()->GetScene().Engine().random;
    _level.emplace(data, random);
    _isOnMainRoad = !SideLevels();
    if (_isOnMainRoad) {
        OnLevelBuilt.Raise(*_level);
        OnLevelPrepared.Raise(*_level);
    }
    CollectedWaterTiles = 0;
    const auto& scenes = GetFeature<UserStateFeature>()->UserStateData()->scenes;
    RandomTilesGenerator(_icons, random)
        .GenerateTilesForLevel(*_level,
                               {.GameType = _currentGameType,
                                .SceneId = scenes.empty() ? 1 : scenes.back().sceneId,
                                .CollectorTile = ChooseCollectorTile ? ChooseCollectorTile() : std::nullopt,
                                .IsWaterEnabled = IsWaterEnabled});
}

/// A level that is not won costs a life.
void GameplayFeature::HandlePlayerLives(int change) {
    if (_startedWithInfiniteLives ||
        (_currentGameType != GameType::Default && _currentGameType != GameType::ZenZone))
        return;
    GetService<InventoryService>()->Deposit(Some(ItemType::Lives, change));
}

void GameplayFeature::LoseCurrentLevel(size_t board, bool outOfTime) {
    if (ISideLevels* side = SideLevels()) return side->OnLost(board, outOfTime);
    OnLevelLost.Raise();
}

void GameplayFeature::CompleteCurrentLevel() {
    ISideLevels* side = SideLevels();
    side ? side->OnWon() : WinLevel();
}

void GameplayFeature::WinLevel(const Items& found) {
    auto* levels = GetFeature<LevelFeature>();
    LevelCompletePopupData data;
    data.Level = levels->CurrentLevel();
    data.Reward = levels->GetLevelReward(data.Level) + found;
    // The reward waits in the record and is saved with the new level: one is never there without the other.
    auto* user = GetFeature<UserStateFeature>();
    user->SaveTogether([&] {
        HandlePlayerLives(+1);
        user->AddPendingGrant("completed_level_reward", data.Reward);
        EndLevel(true);
        levels->SetCurrentLevelCompleted();
    });
    OnLevelWon.Raise(data);
}

void GameplayFeature::EndLevel(bool isWon) {
    if (!std::exchange(_isOnMainRoad, false)) return;
    Value::Map properties{{"is_hardlevel", _level->IsHardLevel}};
    OnSendEgsEvent.Raise(properties);
    _analytics->OnLevelEnded(isWon, std::move(properties));
    OnLevelEnded.Raise(isWon);
}

void GameplayFeature::Leave() {
    EndLevel(false);
    GetService<ClientFSM>()->PerformTransition(StateTransitionId::ToLobby);
}

void GameplayFeature::ContinuePlay() {
    UsedPowerups = true;
    if (_controller) _controller->ContinuePlay();
    GetFeature<LevelFeature>()->IncrementContinuePrice();
}

void GameplayFeature::ContinuePlayOnWatchAd() {
    UsedPowerups = true;
    ++_watchedContinues;
    if (_controller) _controller->ContinuePlay();
}

}  // namespace vantrel
