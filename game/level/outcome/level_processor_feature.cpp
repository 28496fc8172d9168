#include "game/level/outcome/level_processor_feature.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "engine/storage/preferences.h"
#include "game/goods/occasions/feature_unlock.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/ftue_feature.h"

namespace vantrel {

namespace {

constexpr char LastUnlockedMechanicKey[] = "LastUnlockedMechanic";
constexpr int MaxSearchDistance = 30;  ///< levels

}  // namespace

LevelNews CheckLevelMechanics(const LevelData& level, const std::function<bool(SpecialTileType)>& isNew) {
    LevelNews news;
    if (level.IsCoinRush || level.BoardsList.empty()) return news;
    for (const TileData& tile : level.BoardsList.front().TilesList) {
        for (const SpecialTileType kind : KindsOf(tile)) {
            if (kind == SpecialTileType::Gift) {
                news.HasGift = true;
            } else if (news.NewMechanic == SpecialTileType::Undefined && isNew(kind)) {
                news.NewMechanic = kind;
            }
        }
    }
    return news;
}

void LevelProcessorFeature::Initialize() {
    auto* levels = GetFeature<LevelFeature>();
    Listen(levels->OnLevelUpdated, [this](int) {
        _outlookBeforeWin = _outlook;
        _news = {};
    });
    Listen(levels->OnLevelLoaded,
           [this](const LevelConfig& config) { FindClosestMechanics(config.LevelData); });
}

LevelNews LevelProcessorFeature::Examine(const LevelData& level, SpecialTileType known) const {
    return CheckLevelMechanics(level, [this, known](SpecialTileType kind) {
        return kind != known && GetFeature<FTUEFeature>()->HasUnlockMechanicForTileType(kind);
    });
}

void LevelProcessorFeature::FindClosestMechanics(const LevelData& current) {
    const int level = GetFeature<LevelFeature>()->CurrentLevel();
    _news = Examine(current, SpecialTileType::Undefined);
    const auto isReached = [level](int found) { return found > 0 && found <= level; };
    const bool isBack = level < std::exchange(_lookedFrom, level);  // testers go wherever they want
    if (isBack || isReached(_outlook.NextGiftLevel) || isReached(_outlook.NextNewMechanicLevel)) {
        _outlook = {};
        _seenUpTo = 0;
    }
    FindNextFeature();
    LookInto(std::max(level, _seenUpTo) + 1, ++_search);
}

void LevelProcessorFeature::FindNextFeature() {
    _outlook.NextFeatureLevel = 0;
    const int level = GetFeature<LevelFeature>()->CurrentLevel();
    for (const IFeatureUnlock* feature : Features()->All<IFeatureUnlock>()) {
        int left = 0, threshold = 0;
        if (!feature->WillBeUnlocked(left, threshold)) continue;
        if (_outlook.NextFeatureLevel > 0 && _outlook.NextFeatureLevel <= level + left) continue;
        _outlook.NextFeatureLevel = level + left;
        _outlook.NextFeatureIcon = feature->UnlockIcon();
    }
}

void LevelProcessorFeature::LookInto(int level, int search) {
    const bool hasFoundAll = _outlook.NextGiftLevel > 0 && _outlook.NextNewMechanicLevel > 0;
    const auto* levels = GetFeature<LevelFeature>();
    if (hasFoundAll || level > levels->CurrentLevel() + MaxSearchDistance) return;
    levels->LoadLevel(level, [=, this](const LevelData* data) {
        if (!data || search != _search) return;
        _seenUpTo = level;
        // The new mechanic of the current level is not new any more when that level is won.
        const LevelNews news = Examine(*data, _news.NewMechanic);
        if (news.HasGift && _outlook.NextGiftLevel == 0) _outlook.NextGiftLevel = level;
        if (news.NewMechanic != SpecialTileType::Undefined && _outlook.NextNewMechanicLevel == 0) {
            _outlook.NextNewMechanicLevel = level;
            _outlook.NextNewMechanicType = news.NewMechanic;
        }
        LookInto(level + 1, search);
    });
}

bool LevelProcessorFeature::HasNewMechanic() const {
    // It may have been explained since the level was loaded.
    return GetFeature<FTUEFeature>()->HasUnlockMechanicForTileType(_news.NewMechanic) ||
           LastUnlockedMechanicLevel() == GetFeature<LevelFeature>()->CurrentLevel();
}

int LevelProcessorFeature::LastUnlockedMechanicLevel() const {
    return _preferences.GetInt(LastUnlockedMechanicKey, 1);
}

void LevelProcessorFeature::SetLastUnlockedMechanicLevel(int level) {
    _preferences.SetInt(LastUnlockedMechanicKey, level);
    _preferences.Save();
}

}  // namespace vantrel
