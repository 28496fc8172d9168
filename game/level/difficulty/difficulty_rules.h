#pragma once

#include <optional>
#include <span>
#include <vector>

#include "game/level/difficulty/difficulty_records.h"

namespace vantrel {

class Random;
struct GameplayLevel;

struct AppliedDynamicDifficultyModifier {
    DynamicDifficultyModifierType Type;
    SkillWinRatioModifiers Modifiers;
};

/// How the last level was tuned, and why.
struct DynamicDifficultyCalculatedValues {
    bool WasApplied = false;
    float ExpectedRatio = 0, CurrentRatio = 0, Deviation = 0;
    int Skill = 0, BaseSkill = 0;  ///< with and without the modifiers
    float Effect = 0;
    std::vector<int> BeforePerBoard, AfterPerBoard;  ///< kinds of icons
    float LongRatio = 0, MidRatio = 0, CloseRatio = 0, VeryCloseRatio = 0;
    SkillWinRatioModifiers Modifiers;  ///< all together
    std::vector<AppliedDynamicDifficultyModifier> AppliedSuperModifiers;

    /// Writes all values into the log.
    void PrintValues() const;
};

// The rules alone: what a player's results say about the levels to come. A result is 1 for a win and 0 for a
// loss, or something between them when power-ups were used; the latest comes first.

/// The share of games that should be won at a level. None where the settings say nothing.
std::optional<float> GetExpectedWinRatio(const DynamicDifficultyConfig& config, int level);
/// The share of wins among the last `count` results. Those that a new player does not have yet count as
/// expected.
float WinRatioOf(std::span<const float> scores, int count, float expected);
/// The player's skill, from -5 for somebody who wins far less than expected to 5. None when the settings know
/// no such deviation.
std::optional<int> GetPlayerSkillForWinRatioDeviation(const DynamicDifficultyConfig& config, int level,
                                                      float deviation);

/// Fills in everything but the boards. False when nothing can be said about this level.
bool Calculate(const DynamicDifficultyConfig& config, int level, std::span<const float> scores,
               Random& random, DynamicDifficultyCalculatedValues& values);
/// Gives the boards more or fewer kinds of icons. A level of several boards begins as it was drawn.
void TuneBoards(const DynamicDifficultyConfig& config, int number, GameplayLevel& level,
                DynamicDifficultyCalculatedValues& values);

}  // namespace vantrel
