/*
 * Checks the difficulty rules against one small table whose outcomes can be worked out by hand.
 * Settings gives weight only to the window of the last five results, so the current ratio is
 * simply their average, with missing ones taken as expected. Calculated runs the whole chain from
 * results to effect, while other tests call single rules or set the effect themselves.
 */
#include <gtest/gtest.h>

#include "engine/base/random.h"
#include "engine/records/json.h"
#include "game/level/difficulty/difficulty_rules.h"
#include "game/level/levels/gameplay_level.h"

namespace vantrel {
namespace {

/// Eight of ten games should be won at level 10, half of them at level 20.
DynamicDifficultyConfig Settings() {
    // The ranges meet at -0.2 and 0.1 and end at 0.3, so a larger deviation has no skill. Both
    // levels use the same list, which leaves the bounds as they are between them.
    const std::vector<SkillConfig> skills{{.skill = -5, .deviationRange = SkillDeviationRange{-1, -0.2f}},
                                          {.skill = 0, .deviationRange = SkillDeviationRange{-0.2f, 0.1f}},
                                          {.skill = 5, .deviationRange = SkillDeviationRange{0.1f, 0.3f}}};
    DynamicDifficultyConfig config;
    config.minUniqueTiles = 4;
    config.ratioWeights.veryClose = 1;
    config.ratioWeights.veryCloseCount = 5;
    config.levelWinRatios = {{10, 0.8f, skills}, {20, 0.5f, skills}};
    // No row leaves anything to chance: three have a single entry, and in the last one the effect
    // 9 has a chance of 0. The results therefore do not depend on the seed.
    config.skillEffects = {{-6, {{1, -2}}}, {-5, {{1, -1.5f}}}, {0, {{3, 0.5f}}}, {5, {{0, 9}, {1, 2.5f}}}};
    return config;
}

DynamicDifficultyCalculatedValues Calculated(int level, std::vector<float> scores, int skillByState = 0) {
    Random random(1);
    DynamicDifficultyCalculatedValues values;
    values.Modifiers.skill = skillByState;
    EXPECT_TRUE(Calculate(Settings(), level, scores, random, values));
    return values;
}

TEST(DifficultyRulesTest, ExpectsLessWithEveryLevelUpToTheLast) {
    const DynamicDifficultyConfig config = Settings();
    EXPECT_FALSE(GetExpectedWinRatio(config, 9));
    EXPECT_FLOAT_EQ(*GetExpectedWinRatio(config, 10), 0.8f);
    // Halfway between the entries, 0.8 and 0.5 meet at 0.65.
    EXPECT_FLOAT_EQ(*GetExpectedWinRatio(config, 15), 0.65f);
    EXPECT_FALSE(GetExpectedWinRatio(config, 20));
}

TEST(DifficultyRulesTest, TakesResultsThatAreStillToComeAsExpected) {
    EXPECT_FLOAT_EQ(WinRatioOf(std::vector{1.0f, 0.0f, 0.0f}, 5, 0.5f), 0.4f);
    EXPECT_FLOAT_EQ(WinRatioOf(std::vector{1.0f, 0.0f, 0.0f}, 1, 0.5f), 1);
    EXPECT_FLOAT_EQ(WinRatioOf({}, 5, 0.5f), 0.5f);
    EXPECT_FLOAT_EQ(WinRatioOf({}, 0, 0.5f), 0.5f);
}

TEST(DifficultyRulesTest, JudgesPlayersByTheirLatestResults) {
    // At level 10, three losses give 2 * 0.8 / 5 = 0.32, which is 0.48 too few and means skill -5;
    // a further -3 stops at -6. Five wins are 0.2 above the expected 0.8 and mean skill 5.
    const struct {
        std::vector<float> scores;
        int skillByState, skill, baseSkill;
        float effect;
    } cases[] = {{{}, 0, 0, 0, 0.5f},
                 {{0, 0, 0}, 0, -5, -5, -1.5f},
                 {{0, 0, 0}, -3, -6, -5, -2},
                 {{1, 1, 1, 1, 1}, 0, 5, 5, 2.5f},
                 {{1, 1, 1, 1, 1}, 3, 6, 5, 2.5f}};  // the table ends at 5
    for (const auto& [scores, skillByState, skill, baseSkill, effect] : cases) {
        const auto values = Calculated(10, scores, skillByState);
        EXPECT_EQ(values.Skill, skill);
        EXPECT_EQ(values.BaseSkill, baseSkill);
        EXPECT_EQ(values.Effect, effect);
    }
    Random random(1);
    DynamicDifficultyCalculatedValues values;
    // One win gives (1 + 4 * 0.8) / 5 = 0.84. Tripled, that is 2.52, far above the last range, so
    // no skill is found.
    values.Modifiers.winRatioMultiplier = 3;
    EXPECT_FALSE(Calculate(Settings(), 10, std::vector{1.0f}, random, values));
}

TEST(DifficultyRulesTest, TunesBoardsWithinLimits) {
    DynamicDifficultyConfig config = Settings();
    // Level 50 is the last that the limit holds, so there -3 becomes -1. The cases at level 60
    // show the change without it: 1.5 rounds to 2, but 0.5 to 0.
    config.levelUniquesLimit = {{{1, 50}, {-1, 1}}};
    const struct {
        int level;
        float effect;
        std::vector<int> before, after;
    } cases[] = {{60, 1.5f, {6}, {8}},     {60, 0.5f, {6}, {6}},          {60, -1.5f, {6}, {4}},
                 {60, -2, {4}, {4}},       {60, 2, {6, 5, 7}, {6, 7, 9}}, {50, -3, {6}, {5}},
                 {60, -20, {6, 5}, {6, 1}}};
    for (const auto& [number, effect, before, after] : cases) {
        Random random(1);
        LevelData data;
        for (const int icons : before) data.BoardsList.emplace_back().UniqueTiles = icons;
        GameplayLevel level(data, random);
        DynamicDifficultyCalculatedValues values;
        values.Effect = effect;
        TuneBoards(config, number, level, values);
        // Set even where no board has changed.
        EXPECT_TRUE(values.WasApplied);
        EXPECT_EQ(values.BeforePerBoard, before);
        EXPECT_EQ(values.AfterPerBoard, after);
        for (size_t i = 0; i < after.size(); ++i) EXPECT_EQ(level.BoardsList[i].UniqueTiles, after[i]);
    }
}

// The word long is reserved in C++, so the field is called long_, and the underscore must not
// appear in the JSON in either direction.
TEST(DifficultyContentTest, ReadsWhatTheServerCallsLong) {
    DynamicDifficultyRatioWeights weights;
    ASSERT_TRUE(FromJson(R"({"long": 0.5, "longCount": 100})", weights));
    EXPECT_EQ(weights.long_, 0.5f);
    EXPECT_EQ(ToJson(weights).substr(0, 11), R"({"long":0.5)");
}

}  // namespace
}  // namespace vantrel
