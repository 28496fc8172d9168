#pragma once

#include "engine/base/event.h"
#include "engine/records/value.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/ground/debug/tester_commands.h"
#include "game/level/difficulty/difficulty_records.h"
#include "game/level/difficulty/difficulty_rules.h"

namespace vantrel {

/// Keeps levels as hard as they are meant to be for this player: whoever loses much gets fewer kinds of
/// icons, whoever wins all the time gets more.
class DynamicDifficultyFeature : public BaseFeature, public ITesterCommands {
public:
    /// Raised when a level of the main road has been looked at; `Values` tell whether it was changed.
    Event<> OnDynamicDifficultyApplied;

    /// Loads the settings that count when the server has sent nothing about it.
    void LoadConfiguration(Done onComplete);
    void ApplyDynamicDifficulty(GameplayLevel& level);
    void SaveLevelWinOrLose(bool isWin);
    /// Acts as if all the latest levels had gone like that.
    void SetWinRatio(float winRatio);
    /// Forgets how the latest levels have gone.
    void ResetWinRatio();
    std::vector<TesterCommand> Commands() override;

    const DynamicDifficultyCalculatedValues& Values() const { return _values; }
    bool ShowDebug() const;

protected:
    void Initialize() override;

private:
    const DynamicDifficultyConfig& Config() const;
    /// Whether the player has yet to come far enough.
    bool IsLocked() const;
    DynamicDifficultyData& Data() const;
    /// Adds what the report on a level says about it.
    void AddProperties(Value::Map& properties) const;
    /// Changes the values by what the player owns and has done lately.
    void ApplySuperModifiers(const GameplayLevel& level);
    bool CheckConditionValue(int value, DynamicDifficultyModifierType type, const GameplayLevel& level) const;

    DynamicDifficultyConfig _config;
    DynamicDifficultyCalculatedValues _values;
};

}  // namespace vantrel
