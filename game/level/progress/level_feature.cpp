#include "game/level/progress/level_feature.h"

#include "engine/base/lower_case.h"
#include "engine/base/random.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/config_resolver.h"
#include "game/level/progress/level_assets.h"
#include "game/level/progress/level_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

std::vector<int> ShuffleLevels(const LevelFeatureConfig& config) {
    std::vector<int> levels;
    for (int level = config.RealLevelsRange.x; level <= config.RealLevelsRange.y; ++level)
        levels.push_back(level);
    Random(static_cast<uint64_t>(config.RandomSeed)).ChangePlaces(levels);
    return levels;
}

void LevelFeature::Initialize() {
    _config = Configs()->GetConfigOrUsual<LevelFeatureConfig>();
    _randomLevels = ShuffleLevels(_config);
}

int LevelFeature::CurrentLevel() const {
    const UserStateData* data = GetFeature<UserStateFeature>()->UserStateData();
    return data ? data->currentLevel : 0;
}

void LevelFeature::SetLevel(int level) {
    _current.reset();
    auto* user = GetFeature<UserStateFeature>();
    user->UserStateData()->currentLevel = level;
    OnLevelUpdated.Raise(level);
    user->SaveUserData();
    LoadCurrentLevelConfig({});
}

/// The files of the level. If it has none, those of another level take its place: the next one that comes
/// again and still has its own.
LevelFeature::LevelFiles LevelFeature::FilesOf(int level) const {
    auto* assets = GetService<AssetBundlesService>();
    const auto* variants = GetFeature<GameContentFeature>()->Settings(&LevelSettings::levelVariants);
    const auto filesOf = [&](int number) {
        LevelFiles files{.level = GetLevelName(std::to_string(number), GameType::Default)};
        if (!variants || variants->suffix.empty()) return files;
        const std::string variant = LowerCase(files.level + "_" + variants->suffix);
        if (assets->AssetExists(variant)) files.variant = variant;
        return files;
    };
    const LevelFiles files = filesOf(level);
    if (assets->AssetExists(files.level, files.variant)) return files;
    const int count = static_cast<int>(_randomLevels.size());
    for (int i = 0; i < count; ++i) {
        const int index = ((level - _config.RealLevelsRange.x + i) % count + count) % count;
        const LevelFiles others = filesOf(_randomLevels[static_cast<size_t>(index)]);
        if (assets->AssetExists(others.level, others.variant)) return others;
    }
    return files;
}

void LevelFeature::LoadCurrentLevelConfig(Done onComplete) {
    _continuePriceStep = 0;
    const int level = CurrentLevel();
    // Whoever waited for it may go to another level at once.
    const auto tell = [this, onComplete] {
        Report(onComplete);
        if (_current) OnLevelLoaded.Raise(*_current);
    };
    if (_current && _current->Level == level) return tell();
    GetService<AssetBundlesService>()->LoadRecord<LevelConfig>(
        "config", "LevelConfig" + std::to_string(level), "DefaultLevelConfig",
        [=, this](const ResultOf<LevelConfig>& config) {
            if (config.Failed()) return Report(onComplete, config);
            LoadLevel(level, [=, this](const LevelData* data) {
                if (!data)
                    return Report(onComplete, Result::Failure("there is no level " + std::to_string(level)));
                if (level != CurrentLevel())
                    return Report(onComplete, Result::Failure("another level has become current"));
                _current = config.Data;
                _current->Level = level;
                _current->LevelData = *data;
                tell();
            });
        });
}

void LevelFeature::LoadLevel(int level, std::function<void(const LevelData*)> onLoaded) const {
    auto& assets = *GetService<AssetBundlesService>();
    const LevelFiles files = FilesOf(level);
    if (files.variant.empty()) return LoadLevelAsset(assets, files.level, std::move(onLoaded));
    LoadLevelAsset(assets, files.variant, [&assets, files, onLoaded](const LevelData* data) {
        data ? onLoaded(data) : LoadLevelAsset(assets, files.level, onLoaded);
    });
}

Items LevelFeature::GetLevelReward(int level) const {
    const auto* rewards = GetFeature<GameContentFeature>()->Settings(&LevelSettings::levelRewards);
    if (!rewards) return {};
    for (const LevelReward& entry : rewards->levels) {
        if (entry.range.from <= level && level <= entry.range.to) return FromGameContentItems(entry.reward);
    }
    return {};
}

int LevelFeature::GetLevelContinuePrice() const {
    constexpr int fallContinuePrice = 60;
    const auto* pricing = GetFeature<GameContentFeature>()->Settings(&LevelSettings::gameplayPricing);
    if (pricing && pricing->gameContinuePrice) return *pricing->gameContinuePrice;
    return _current && _continuePriceStep < _current->_playOnPriceTiers.size()
               ? _current->_playOnPriceTiers[_continuePriceStep]
               : fallContinuePrice;
}

void LevelFeature::IncrementContinuePrice() {
    if (!_current || CurrentLevel() < _current->_minContinuePriceStepsLevel ||
        _continuePriceStep + 1 >= _current->_playOnPriceTiers.size())
        return;
    ++_continuePriceStep;
}

std::vector<TesterCommand> LevelFeature::Commands() {
    return {{"set_level", "N: goes to that level",
             [this](const std::string& level) { SetLevel(NumberIn(level)); }}};
}

}  // namespace vantrel
