#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/player/content/feature_data.h"

namespace vantrel {

struct DynamicDifficultyData {
    std::vector<float> levelScores;
    int64_t lastPurchaseTime = 0, lastLoginTime = 0;  ///< the login before the last one

    static constexpr FieldNote fieldNotes[] = {{"levelScores", AnyNumber, 0, 100'000}};
};
BOOST_DESCRIBE_STRUCT(DynamicDifficultyData, (), (levelScores, lastPurchaseTime, lastLoginTime))

struct DynamicDifficultyRatioWeights {
    float long_ = 0;    ///< each weighs the results of its window
    int longCount = 0;  ///< how many of the last results count; this one is the whole history
    float mid = 0;
    int midCount = 0;
    float close = 0;
    int closeCount = 0;
    float veryClose = 0;
    int veryCloseCount = 0;
};
BOOST_DESCRIBE_STRUCT(DynamicDifficultyRatioWeights, (),
                      (long_, longCount, mid, midCount, close, closeCount, veryClose, veryCloseCount))

struct DynamicDifficultyScores {
    float win = 0, winWithPowerup = 0, lose = 0, loseWithPowerup = 0;
};
BOOST_DESCRIBE_STRUCT(DynamicDifficultyScores, (), (win, winWithPowerup, lose, loseWithPowerup))

struct SkillDeviationRange {
    float from = 0, to = 0;

    static constexpr FieldNote fieldNotes[] = {{"from", AnyNumber}, {"to", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(SkillDeviationRange, (), (from, to))

struct SkillConfig {
    int skill = 0;
    SkillDeviationRange _deviationRange;  ///< counts when there is no other
    std::optional<SkillDeviationRange> deviationRange;

    static constexpr FieldNote fieldNotes[] = {{"skill", AnyNumber}};

    const SkillDeviationRange& DeviationRangeData() const {
        return deviationRange ? *deviationRange : _deviationRange;
    }
};
BOOST_DESCRIBE_STRUCT(SkillConfig, (), (skill, _deviationRange, deviationRange))

struct LevelsWinRatio {
    int level = 0;
    float expected = 0;  ///< the share of games that should be won there
    std::vector<SkillConfig> skillConfigs;

    static constexpr FieldNote fieldNotes[] = {{.field = "level", .most = INT32_MAX}};
};
BOOST_DESCRIBE_STRUCT(LevelsWinRatio, (), (level, expected, skillConfigs))

struct EffectChance {
    float chance = 0;
    float effect = 0;  ///< how many more kinds of icons a board gets

    static constexpr FieldNote fieldNotes[] = {{"effect", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(EffectChance, (), (chance, effect))

struct SkillEffect {
    int skill = 0;
    std::vector<EffectChance> effectChances;

    static constexpr FieldNote fieldNotes[] = {{"skill", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(SkillEffect, (), (skill, effectChances))

enum class DynamicDifficultyModifierType {
    global,
    coins,
    powerups,
    purchase,
    lastLogin,
    infiniteLives,
    yinYang
};
BOOST_DESCRIBE_ENUM(DynamicDifficultyModifierType, global, coins, powerups, purchase, lastLogin,
                    infiniteLives, yinYang)

struct SkillWinRatioModifiers {
    float winRatioMultiplier = 1;
    int skill = 0;

    static constexpr FieldNote fieldNotes[] = {{"skill", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(SkillWinRatioModifiers, (), (winRatioMultiplier, skill))

struct DynamicDifficultyCondition {
    int value = 0;
    SkillWinRatioModifiers skillWinRatios;
};
BOOST_DESCRIBE_STRUCT(DynamicDifficultyCondition, (), (value, skillWinRatios))

struct DynamicDifficultyModifier {
    DynamicDifficultyModifierType _type = DynamicDifficultyModifierType::global;
    std::string type;  ///< the name of one, which counts before the number
    std::vector<DynamicDifficultyCondition> condition;
};
BOOST_DESCRIBE_STRUCT(DynamicDifficultyModifier, (), (_type, type, condition))

struct IntRange {
    int from = 0, to = 0;

    static constexpr FieldNote fieldNotes[] = {{"from", AnyNumber}, {"to", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(IntRange, (), (from, to))

struct LevelRangeUniquesLimit {
    IntRange range;   ///< of levels
    IntRange unique;  ///< by how much a board may change there
};
BOOST_DESCRIBE_STRUCT(LevelRangeUniquesLimit, (), (range, unique))

/// The rules by which boards become easier and harder with the player.
struct DynamicDifficultyConfig {
    bool active = false;
    int unlockLevel = 0, minUniqueTiles = 0;
    DynamicDifficultyRatioWeights ratioWeights;
    DynamicDifficultyScores scores;
    std::vector<LevelsWinRatio> levelWinRatios;  ///< in ascending order
    std::vector<SkillEffect> skillEffects;
    std::vector<DynamicDifficultyModifier> modifiers;
    std::vector<IntRange> ignoreLevels;
    std::vector<LevelRangeUniquesLimit> levelUniquesLimit;

    static constexpr FieldNote fieldNotes[] = {{"unlockLevel", AnyNumber}, {"scores", AnyNumber}};
};
BOOST_DESCRIBE_STRUCT(DynamicDifficultyConfig, (),
                      (active, unlockLevel, minUniqueTiles, ratioWeights, scores, levelWinRatios,
                       skillEffects, modifiers, ignoreLevels, levelUniquesLimit))

/// The difficulty's part of the player's record.
struct DifficultyRecord {
    DynamicDifficultyData dynamicDifficultyData;
};
BOOST_DESCRIBE_STRUCT(DifficultyRecord, (), (dynamicDifficultyData))

/// The difficulty's part of the server's settings.
struct DifficultySettings {
    FeatureData<DynamicDifficultyConfig> dynamicDifficulty;
};
BOOST_DESCRIBE_STRUCT(DifficultySettings, (), (dynamicDifficulty))

}  // namespace vantrel
