#pragma once

#include <optional>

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
    /// A level of the main road has been looked at; `Values` tell whether it was changed.
    Event<> OnDynamicDifficultyApplied;

    /// What counts when the server has sent nothing about it.
    void LoadConfiguration(Done onComplete);
    void ApplyDynamicDifficulty(GameplayLevel& level);
    void SaveLevelWinOrLose(bool isWin);
    /// As if all the latest levels had gone like that.
    void SetWinRatio(float winRatio);
    /// As if there had been none.
    void ResetWinRatio();
    std::vector<TesterCommand> Commands() override;

    const DynamicDifficultyCalculatedValues& Values() const { return _values; }
    bool ShowDebug() const;

protected:
    void Initialize() override;

private:
    const DynamicDifficultyConfig& Config() const;
    /// The player has yet to come far enough.
    bool IsLocked() const;
    DynamicDifficultyData& Data() const;
    /// For the report on a level.
    void AddProperties(Value::Map& properties) const;
    /// What the player owns and has done lately may count too.
    void ApplySuperModifiers(const GameplayLevel& level);
    bool CheckConditionValue(int value, DynamicDifficultyModifierType type, const GameplayLevel& level) const;

    DynamicDifficultyConfig _config;
    DynamicDifficultyCalculatedValues _values;
};

}  // namespace vantrel
