#include "game/level/progress/level_feature.h"

#include <algorithm>

#include "engine/base/random.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/config_resolver.h"
#include "framework/core/debugger.h"
#include "game/level/progress/level_assets.h"
#include "game/level/progress/level_records.h"
#include "game/player/content/game_content_feature.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

void LevelFeature::Initialize() {
    if (const auto* config = Configs()->GetConfig<LevelFeatureConfig>()) _config = *config;
    for (int level = _config.RealLevelsRange.x; level <= _config.RealLevelsRange.y; ++level)
        _randomLevels.push_back(level);
    Random(static_cast<uint64_t>(_config.RandomSeed)).ChangePlaces(_randomLevels);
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

/// A variant that the server wants, else the level itself, else one of the known ones in its place.
std::string LevelFeature::LevelAssetName(int level) const {
    auto* assets = GetService<AssetBundlesService>();
    const auto& variants = GetFeature<GameContentFeature>()->Content(&LevelSettings::levelVariants).data;
    const auto nameOf = [&](int number) -> std::string {
        const std::string name = GetLevelName(std::to_string(number), GameType::Default);
        if (variants && !variants->suffix.empty()) {
            std::string variant = name + "_" + variants->suffix;
            std::transform(variant.begin(), variant.end(), variant.begin(),
                           [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
            if (assets->AssetExists(variant)) return variant;
        }
        return assets->AssetExists(name) ? name : std::string();
    };
    if (std::string name = nameOf(level); !name.empty() || _randomLevels.empty()) return name;
    const int count = static_cast<int>(_randomLevels.size());
    const int index = ((level - _config.RealLevelsRange.x) % count + count) % count;
    return nameOf(_randomLevels[static_cast<size_t>(index)]);
}

void LevelFeature::LoadCurrentLevelConfig(Done onComplete) {
    _continuePriceStep = 0;
    const int level = CurrentLevel();
    if (_current && _current->Level == level) {
        Report(onComplete);
        return OnLevelLoaded.Raise(*_current);
    }
    LoadLevel(level, [=, this](const LevelData* data) {
        if (!data) return Report(onComplete, Result::Failure("there is no level " + std::to_string(level)));
        if (level != CurrentLevel())
            return Report(onComplete, Result::Failure("another level has become current"));
        _current = LevelConfig{.Level = level, .LevelData = *data};
        Report(onComplete);
        OnLevelLoaded.Raise(*_current);
    });
}

void LevelFeature::LoadLevel(int level, std::function<void(const LevelData*)> onLoaded) const {
    LoadLevelAsset(*GetService<AssetBundlesService>(), LevelAssetName(level), std::move(onLoaded));
}

Items LevelFeature::GetLevelReward(int level) const {
    const auto& rewards = GetFeature<GameContentFeature>()->Content(&LevelSettings::levelRewards).data;
    if (!rewards) return {};
    for (const LevelReward& entry : rewards->levels) {
        if (entry.range.from <= level && level <= entry.range.to) return FromGameContentItems(entry.reward);
    }
    return {};
}

int LevelFeature::GetLevelContinuePrice() const {
    constexpr int fallContinuePrice = 60;
    const auto& pricing = GetFeature<GameContentFeature>()->Content(&LevelSettings::gameplayPricing).data;
    if (pricing) return pricing->gameContinuePrice;
    return _continuePriceStep < _config._playOnPriceTiers.size()
               ? _config._playOnPriceTiers[_continuePriceStep]
               : fallContinuePrice;
}

void LevelFeature::IncrementContinuePrice() {
    if (CurrentLevel() < _config._minContinuePriceStepsLevel ||
        _continuePriceStep + 1 >= _config._playOnPriceTiers.size())
        return;
    ++_continuePriceStep;
}

std::vector<TesterCommand> LevelFeature::Commands() {
    return {{"set_level", "N: goes to that level",
             [this](const std::string& level) { SetLevel(NumberIn(level)); }}};
}

}  // namespace vantrel
