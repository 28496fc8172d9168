/*
 * Turns a player's results into a change in how many kinds of icons the boards get. Calculate
 * interpolates the expected win ratio between two table entries, compares it with the weighted
 * recent results, finds the skill for the difference and rolls an effect for that skill.
 * TuneBoards then applies the effect to the level. Both work on the same values: the caller sets
 * Modifiers before Calculate, and TuneBoards reads the Effect that is left there. Nothing is
 * remembered between calls.
 */
#include "game/level/difficulty/difficulty_rules.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numeric>

#include "engine/base/math.h"
#include "engine/base/random.h"
#include "framework/core/debugger.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {

namespace {

constexpr int BestSkill = 6;

// Both ends belong to the range, and one whose from lies above its to holds nothing.
bool Holds(const IntRange& range, int value) { return range.from <= value && value <= range.to; }

/// Two neighbouring entries of the table, and how far the level is on the way from one to the other.
struct LevelsWinRatioRange {
    // These point into the config's table, so the config must outlive the range.
    const LevelsWinRatio *From, *To;
    float Way;
};

std::optional<LevelsWinRatioRange> GetWinRatioConfigForLevel(const DynamicDifficultyConfig& config,
                                                             int level) {
    const auto& table = config.levelWinRatios;
    for (size_t i = 1; i < table.size(); ++i) {
        const LevelsWinRatio &from = table[i - 1], &to = table[i];
        // The upper level belongs to the next pair: with entries at 10 and 20, level 15 gives a
        // Way of 0.5 and level 20 finds nothing if the table ends there. Two entries with the same
        // level are passed over, so the division below never meets a zero.
        if (level < from.level || level >= to.level) continue;
        return LevelsWinRatioRange{
            &from, &to, static_cast<float>(level - from.level) / static_cast<float>(to.level - from.level)};
    }
    return std::nullopt;
}

/// The chances need not add up to anything. Tables often end at 5, where what a player owns or has done can
/// lead to 6: then the nearest skill counts.
float Roll(const DynamicDifficultyConfig& config, int skill, Random& random) {
    // Of two equally near skills, the one that comes first in the table counts.
    const auto row = std::ranges::min_element(
        config.skillEffects, {}, [skill](const SkillEffect& entry) { return std::abs(entry.skill - skill); });
    if (row == config.skillEffects.end()) return 0;
    const float total =
        std::accumulate(row->effectChances.begin(), row->effectChances.end(), 0.0f,
                        [](float sum, const EffectChance& entry) { return sum + entry.chance; });
    // With chances 1 and 3, a draw of 2.5 passes the first entry, leaves 1.5 and takes the second.
    float left = random.Range(0.0f, total);
    for (const EffectChance& entry : row->effectChances) {
        if (left < entry.chance) return entry.effect;
        left -= entry.chance;
    }
    // Reached when the row has no chances, or when the draw is not below their sum after rounding.
    return 0;
}

int ClampLevelUniquesByLimit(const DynamicDifficultyConfig& config, int level, int change) {
    for (const LevelRangeUniquesLimit& limit : config.levelUniquesLimit) {
        // The first limit that holds the level counts, and later ones are ignored. Should from lie
        // above to, the result is to, where std::clamp would be undefined.
        if (Holds(limit.range, level)) return std::min(std::max(change, limit.unique.from), limit.unique.to);
    }
    return change;
}

}  // namespace

void DynamicDifficultyCalculatedValues::PrintValues() const {
    Debugger::Log("DD: Expected ratio " + std::to_string(ExpectedRatio) + "   Current ratio " +
                  std::to_string(CurrentRatio));
    Debugger::Log("DD: Deviation " + std::to_string(Deviation));
    Debugger::Log("DD: Skill " + std::to_string(Skill));
    Debugger::Log("DD: Rolled effect " + std::to_string(Effect));
    for (size_t i = 0; i < BeforePerBoard.size(); ++i)
        Debugger::Log("DD: Unique tiles before / after : " + std::to_string(BeforePerBoard[i]) + "/" +
                      std::to_string(AfterPerBoard[i]));
}

std::optional<float> GetExpectedWinRatio(const DynamicDifficultyConfig& config, int level) {
    const auto range = GetWinRatioConfigForLevel(config, level);
    if (!range) return std::nullopt;
    return Lerp(range->From->expected, range->To->expected, range->Way);
}

float WinRatioOf(std::span<const float> scores, int count, float expected) {
    // Must come before the cast below, which would turn a negative count into a huge one.
    if (count <= 0) return expected;
    const size_t known = std::min(scores.size(), static_cast<size_t>(count));
    // The sum starts with the expected ratio for each missing result: 1, 0, 0 with a count of 5
    // and 0.5 expected gives (2 * 0.5 + 1) / 5 = 0.4.
    const float sum = std::accumulate(scores.begin(), scores.begin() + static_cast<std::ptrdiff_t>(known),
                                      expected * static_cast<float>(static_cast<size_t>(count) - known));
    return sum / static_cast<float>(count);
}

std::optional<int> GetPlayerSkillForWinRatioDeviation(const DynamicDifficultyConfig& config, int level,
                                                      float deviation) {
    const auto range = GetWinRatioConfigForLevel(config, level);
    if (!range) return std::nullopt;
    const auto &from = range->From->skillConfigs, &to = range->To->skillConfigs;
    // Entries are paired by position, not by skill, so both lists need the same order; what the
    // longer one has beyond the other is ignored.
    for (size_t i = 0; i < std::min(from.size(), to.size()); ++i) {
        const SkillDeviationRange &a = from[i].DeviationRangeData(), &b = to[i].DeviationRangeData();
        // The bounds may come in either order. The braces matter: this form of std::minmax returns
        // copies, while the one with two arguments would return references to temporaries.
        const auto [lower, upper] =
            std::minmax({Lerp(a.from, b.from, range->Way), Lerp(a.to, b.to, range->Way)});
        // A deviation on the border of two ranges goes to the entry listed first.
        if (lower <= deviation && deviation <= upper) return from[i].skill;
    }
    return std::nullopt;
}

bool Calculate(const DynamicDifficultyConfig& config, int level, std::span<const float> scores,
               Random& random, DynamicDifficultyCalculatedValues& values) {
    const auto expected = GetExpectedWinRatio(config, level);
    if (!expected) return false;
    const DynamicDifficultyRatioWeights& weights = config.ratioWeights;
    values.LongRatio = WinRatioOf(scores, weights.longCount, *expected);
    values.MidRatio = WinRatioOf(scores, weights.midCount, *expected);
    values.CloseRatio = WinRatioOf(scores, weights.closeCount, *expected);
    values.VeryCloseRatio = WinRatioOf(scores, weights.veryCloseCount, *expected);
    // The sum is not divided by the weights, so it is a share of wins only when they add up to 1.
    const float current = values.LongRatio * weights.long_ + values.MidRatio * weights.mid +
                          values.CloseRatio * weights.close + values.VeryCloseRatio * weights.veryClose;
    values.ExpectedRatio = *expected;
    values.CurrentRatio = current * values.Modifiers.winRatioMultiplier;
    values.Deviation = values.CurrentRatio - *expected;
    const auto skill = GetPlayerSkillForWinRatioDeviation(config, level, values.Deviation);
    // The ratios and the deviation are already filled in here, while Skill and Effect keep what
    // they had.
    if (!skill) return false;
    values.Skill = std::clamp(*skill + values.Modifiers.skill, -BestSkill, BestSkill);
    // Judged again without the multiplier. A deviation outside the table counts as skill 0 here
    // and does not fail.
    values.BaseSkill = GetPlayerSkillForWinRatioDeviation(config, level, current - *expected).value_or(0);
    values.Effect = Roll(config, values.Skill, random);
    return true;
}

void TuneBoards(const DynamicDifficultyConfig& config, int number, GameplayLevel& level,
                DynamicDifficultyCalculatedValues& values) {
    const int wanted = static_cast<int>(std::nearbyint(values.Effect));  // halves go to the even neighbour
    for (size_t i = 0; i < level.BoardsList.size(); ++i) {
        int& icons = level.BoardsList[i].UniqueTiles;
        int change = i == 0 && level.BoardsList.size() > 1 ? 0 : wanted;
        // Only boards already at the minimum are spared. One above it may fall below: 5 kinds and
        // a change of -20 end at 1 even when the minimum is 4.
        if (change < 0 && icons <= config.minUniqueTiles) change = 0;
        // Must be noted before the next line, since icons refers to the board's own number.
        values.BeforePerBoard.push_back(icons);
        // A board keeps at least one kind, unless it had fewer to begin with: then its old number
        // is the floor.
        icons = std::max(icons + ClampLevelUniquesByLimit(config, number, change), std::min(icons, 1));
        values.AfterPerBoard.push_back(icons);
    }
    values.WasApplied = true;
}

}  // namespace vantrel
