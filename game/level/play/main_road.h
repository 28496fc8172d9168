#pragma once

#include "game/level/play/game_mode.h"

namespace vantrel {

class FeatureResolver;

/// The ordinary levels, one after the other. Whoever loses one may go on for a price.
class MainRoad : public IGameMode {
public:
    explicit MainRoad(const FeatureResolver& features) : _features(features) {}

    bool IsCoinRush() const override;
    void LoadLevel(LevelLoaded onLoaded) override;
    std::string Title() const override { return "Lvl. {0}"; }
    void OnTilesMatched(const GameplayTileData& tile, SceneObject& view) override;
    std::function<void()> OnWon() override;
    void OnStopped(size_t board, StoppedBy by) override;

private:
    const FeatureResolver& _features;
};

}  // namespace vantrel
