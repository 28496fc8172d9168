#include "game/pastimes/rush/coin_rush_feature.h"

#include <algorithm>

#include "framework/core/config_resolver.h"
#include "game/goods/inventory/life_item_feature.h"
#include "game/ground/clock/date_time_utils.h"
#include "game/level/play/gameplay_feature.h"
#include "game/level/play/reward_tile.h"
#include "game/level/progress/level_assets.h"
#include "game/level/progress/level_feature.h"

namespace vantrel {

void CoinRushFeature::Initialize() { GetFeature<GameplayFeature>()->SetMode(GameType::CoinRush, this); }

int CoinRushFeature::LevelOf(UtcTime day, int levelsAmount) {
    using namespace std::chrono;
    const sys_days date = floor<days>(day);
    const auto dayOfYear =
        static_cast<int>((date - sys_days(year_month_day(date).year() / January / 1)).count()) + 1;
    return (levelsAmount > 0 ? dayOfYear % levelsAmount : dayOfYear) + 1;
}

const CoinRushFeatureConfig& CoinRushFeature::Config() const {
    return Configs()->GetConfigOrUsual<CoinRushFeatureConfig>();
}

void CoinRushFeature::LoadLevelData(LevelLoaded onLoaded) {
    const int amount = Config()._levelsAmount;
    _currentLevelNumber = _debugLevelNumber >= 1 && _debugLevelNumber <= amount
                              ? _debugLevelNumber
                              : LevelOf(DateTimeUtils::GetLocalNow(), amount);
    LoadLevelAsset(*GetService<AssetBundlesService>(),
                   GetLevelName(std::to_string(_currentLevelNumber), GameType::CoinRush),
                   [this, onLoaded](const LevelData* level) {
                       if (level) _currentLevelData = *level;
                       onLoaded(level);
                   });
}

std::vector<TesterCommand> CoinRushFeature::Commands() {
    return {{"coin_rush_level", "n: the coin rush of every day is this one",
             [this](const std::string& number) { SetDebugLevel(NumberIn(number)); }}};
}

void CoinRushFeature::LoadLevel(LevelLoaded onLoaded) {
    auto* levels = GetFeature<LevelFeature>();
    levels->LoadCurrentLevelConfig([levels, onLoaded](const Result&) {
        const LevelConfig* config = levels->CurrentLevelConfig();
        onLoaded(config ? &config->LevelData : nullptr);
    });
}

int CoinRushFeature::Seconds() const {
    const GameplayLevel* level = GetFeature<GameplayFeature>()->GameplayLevelData();
    return level ? level->Time : 0;
}

void CoinRushFeature::OnTilesMatched(const GameplayTileData& tile, SceneObject& view) {
    const Items found = RewardOf(tile);
    if (!found.Any()) return;
    _earnedRewards = _earnedRewards + found;
    OnCollected.Raise(found, view);
}

std::function<void()> CoinRushFeature::OnWon() {
    Items total;
    if (const int64_t coins = TotalOf(_earnedRewards._coins)) total._coins = {{coins}};
    if (const int64_t clovers = TotalOf(_earnedRewards._clovers)) total._clovers = {{clovers}};
    // Hearts bring no more lives than are missing.
    const auto* lives = GetFeature<LifeItemFeature>();
    const int64_t hearts = std::min(TotalOf(_earnedRewards._lives), lives->MaxLives() - lives->GetAmount());
    if (hearts > 0) total._lives = {{hearts}};
    return GetFeature<GameplayFeature>()->WinLevel(total);
}

}  // namespace vantrel
