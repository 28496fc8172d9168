#include "game/level/play/main_road.h"

#include "game/level/play/gameplay_feature.h"
#include "game/level/progress/level_feature.h"

namespace vantrel {

bool MainRoad::IsCoinRush() const {
    const LevelConfig* level = _features.Resolve<LevelFeature>()->CurrentLevelConfig();
    return level && level->LevelData.IsCoinRush;
}

void MainRoad::LoadLevel(LevelLoaded onLoaded) {
    auto* levels = _features.Resolve<LevelFeature>();
    levels->LoadCurrentLevelConfig([levels, onLoaded](const Result& result) {
        const LevelConfig* config = result.Success() ? levels->CurrentLevelConfig() : nullptr;
        onLoaded(config ? &config->LevelData : nullptr);
    });
}

void MainRoad::OnTilesMatched(const GameplayTileData& tile, SceneObject&) {
    _features.Resolve<GameplayFeature>()->OnTilesMatched.Raise(tile);
}

std::function<void()> MainRoad::OnWon() { return _features.Resolve<GameplayFeature>()->WinLevel(); }

void MainRoad::OnStopped(size_t, StoppedBy) { _features.Resolve<GameplayFeature>()->OnPlayStopped.Raise(); }

}  // namespace vantrel
