#pragma once

#include <optional>

#include "engine/base/clock.h"
#include "engine/base/event.h"
#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/items/items.h"
#include "game/level/levels/level_data.h"
#include "game/level/play/game_mode.h"

namespace vantrel {

struct CoinRushFeatureConfig : BaseFeatureConfig {
    int _levelsAmount = 3;    ///< one for each day, in turn
    std::string _background;  ///< the look behind it
};
BOOST_DESCRIBE_STRUCT(CoinRushFeatureConfig, (BaseFeatureConfig), (_levelsAmount, _background))

/// The coin rush: a level of the main road that is full of coins. Whoever plays one takes home what they have
/// matched when the time is up or the rack is full: nobody loses there.
class CoinRushFeature : public BaseFeature, public IGameMode, public ITesterCommands {
public:
    /// Raised with what three alike have brought, and where.
    Event<const Items&, SceneObject&> OnCollected;

    /// Loads the level of the day, for whoever wants one beside the main road.
    void LoadLevelData(LevelLoaded onLoaded);
    /// The number of the level that `LoadLevelData` has loaded last; 0 before.
    int CurrentLevelNumber() const { return _currentLevelNumber; }
    /// That level itself, none before.
    const LevelData* CurrentLevelData() const { return _currentLevelData ? &*_currentLevelData : nullptr; }
    /// Chooses one level for every day. One that does not exist means that of the day again. For testers.
    void SetDebugLevel(int level) { _debugLevelNumber = level; }
    std::vector<TesterCommand> Commands() override;
    /// The number of a day's level, from 1 on. Without an amount each day of the year has one of its own.
    static int LevelOf(UtcTime day, int levelsAmount);

    // The level that is being played:
    void LoadLevel(LevelLoaded onLoaded) override;
    void OnStarted() override { _earnedRewards = {}; }
    std::string Title() const override { return "Coin rush"; }
    std::string Background() const override { return Config()._background; }
    int Seconds() const override;
    void OnTilesMatched(const GameplayTileData& tile, SceneObject& view) override;
    std::function<void()> OnWon() override;
    void OnStopped(size_t, StoppedBy) override {}  // it never is

protected:
    void Initialize() override;

private:
    const CoinRushFeatureConfig& Config() const;

    Items _earnedRewards;
    int _currentLevelNumber = 0, _debugLevelNumber = 0;
    std::optional<LevelData> _currentLevelData;
};

}  // namespace vantrel
