#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/goods/mailbox/level_keeper.h"
#include "game/ground/debug/tester_commands.h"
#include "game/ground/items/items.h"
#include "game/level/levels/level_data.h"

namespace vantrel {

/// The first and the last of the levels that come again.
struct RepeatedLevels : Vec2i {
    std::string Fault() const { return y < x ? "this ends before it begins" : ""; }
};
BOOST_DESCRIBE_STRUCT(RepeatedLevels, (Vec2i), ())

struct LevelFeatureConfig : BaseFeatureConfig {
    /// The levels that come again once the numbered ones run out. One that is new at the end is played all
    /// the same: another range would deal other levels to everybody who has come so far.
    RepeatedLevels RealLevelsRange{{1, 0}};
    /// One with which no level comes again soon, and hard levels and coin rushes come in waves, never close
    /// together.
    int RandomSeed = 0;

    static constexpr FieldNote fieldNotes[] = {{"RandomSeed", AnyNumber}};

    /// Without levels that come again, the game ends for whoever has won the last one.
    std::string Fault() const {
        return RealLevelsRange.Fault().empty() ? "" : "there is no \"RealLevelsRange\"";
    }
};
BOOST_DESCRIBE_STRUCT(LevelFeatureConfig, (BaseFeatureConfig), (RealLevelsRange, RandomSeed))

/// The known levels in the order in which they come again, the same on every device.
std::vector<int> ShuffleLevels(const LevelFeatureConfig& config);

/// A level of the main road, ready to be played. What it says beside its board stands in content/config: in
/// "LevelConfig7" for level 7, in "DefaultLevelConfig" for all that have no such file.
struct LevelConfig {
    static constexpr bool hasUnsavedFields = true;
    int Level = 0;
    vantrel::LevelData LevelData;
    /// What going on costs, the first time, the second time … A `gameContinuePrice` among the server's
    /// settings counts in place of them all.
    std::vector<int> _playOnPriceTiers;
    int _minContinuePriceStepsLevel = 20;  ///< before it, always the first price
};
BOOST_DESCRIBE_STRUCT(LevelConfig, (), (_playOnPriceTiers, _minContinuePriceStepsLevel))

/// The numbered levels: which one comes next for the player, what it is like, what it pays, and what going on
/// costs. Nobody else changes the player's level.
class LevelFeature : public BaseFeature, public ILevelKeeper, public ITesterCommands {
public:
    /// Raised with the new number, before its level is loaded.
    Event<int> OnLevelUpdated;
    Event<const LevelConfig&> OnLevelLoaded;

    int CurrentLevel() const;
    const LevelConfig* CurrentLevelConfig() const { return _current ? &*_current : nullptr; }

    /// Changes the player's level, and saves the record with everything that was put into it before.
    void SetLevel(int level) override;
    void SetCurrentLevelCompleted() { SetLevel(CurrentLevel() + 1); }
    std::vector<TesterCommand> Commands() override;
    /// Loads the current level's settings. The price for going on starts at the first one again.
    void LoadCurrentLevelConfig(Done onComplete);
    /// Loads any level, for whoever looks ahead. Calls back with none when it cannot be read.
    void LoadLevel(int level, std::function<void(const LevelData*)> onLoaded) const;

    Items GetLevelReward(int level) const;
    int GetLevelContinuePrice() const;
    void IncrementContinuePrice();

protected:
    void Initialize() override;

private:
    /// The level's own file and, when the server wants another variant, the file of that one.
    struct LevelFiles {
        std::string level, variant;
    };
    LevelFiles FilesOf(int level) const;

    LevelFeatureConfig _config;
    std::vector<int> _randomLevels;
    std::optional<LevelConfig> _current;
    size_t _continuePriceStep = 0;
};

}  // namespace vantrel
