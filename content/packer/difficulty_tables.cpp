#include "content/packer/difficulty_tables.h"

#include <cmath>
#include <sstream>
#include <stdexcept>

#include "engine/records/json.h"
#include "game/level/difficulty/difficulty_records.h"

namespace vantrel {

namespace {

constexpr size_t Levels = 9, Bounds = 13, Effects = 13;
constexpr int WorstSkill = -5, BestSkill = 5, LeastEffect = -6;
constexpr float Farthest = 10;  ///< no player is that far from any share

struct PastedTables {
    std::string DataParser, EffectDataParser;
};
BOOST_DESCRIBE_STRUCT(PastedTables, (), (DataParser, EffectDataParser))

/// Row by row. None for a text that is no table.
std::vector<float> CellsOf(const std::string& text, const char* field, size_t rows, size_t columns) {
    constexpr size_t fewest = 10;
    std::vector<float> cells;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        size_t end = 0;
        try {
            cells.push_back(std::stof(word, &end));
        } catch (const std::logic_error&) {
        }
        if (end != word.size()) throw std::runtime_error(std::string(field) + ": " + word + " is no number");
    }
    if (cells.size() <= fewest) return {};
    if (cells.size() != rows * columns) {
        throw std::runtime_error(std::string(field) + " has " + std::to_string(cells.size()) +
                                 " cells in place of " + std::to_string(rows) + " rows of " +
                                 std::to_string(columns));
    }
    return cells;
}

LevelsWinRatio ReadLevel(const std::vector<float>& cells, size_t column) {
    constexpr int middle = Bounds / 2;
    const auto bound = [&](int place) { return cells[static_cast<size_t>(place + 1) * Levels + column]; };
    LevelsWinRatio level;
    level.level = static_cast<int>(cells[column]);
    level.expected = bound(middle);
    const auto deviation = [&](int place) {
        return std::nearbyint((bound(place) - level.expected) * 1000) / 1000;
    };
    for (int skill = WorstSkill; skill <= BestSkill; ++skill) {
        // The middle skill reaches from the last bound below the wanted share to the first one above it.
        const int place = middle + skill;
        SkillDeviationRange range{deviation(skill > 0 ? place : place - 1),
                                  deviation(skill < 0 ? place : place + 1)};
        if (skill == WorstSkill) range.from = -Farthest;
        if (skill == BestSkill) range.to = Farthest;
        level.skillConfigs.push_back({.skill = skill, ._deviationRange = range});
    }
    return level;
}

SkillEffect ReadSkill(const std::vector<float>& cells, size_t row) {
    SkillEffect skill{.skill = WorstSkill + static_cast<int>(row)};
    for (size_t i = 0; i < Effects; ++i) {
        const float chance = cells[row * Effects + i];
        if (chance > 0)
            skill.effectChances.push_back({chance, static_cast<float>(LeastEffect + static_cast<int>(i))});
    }
    return skill;
}

}  // namespace

std::string ImportDifficultyTables(const std::string& settings) {
    PastedTables pasted;
    DynamicDifficultyConfig config;
    std::string error;
    if (!FromJson(settings, pasted, &error) || !FromJson(settings, config, &error))
        throw std::runtime_error(error);
    constexpr size_t skills = BestSkill - WorstSkill + 1;
    const std::vector<float> levels = CellsOf(pasted.DataParser, "DataParser", Bounds + 1, Levels),
                             effects = CellsOf(pasted.EffectDataParser, "EffectDataParser", skills, Effects);
    if (!levels.empty()) config.levelWinRatios.clear();
    for (size_t i = 0; !levels.empty() && i < Levels; ++i)
        config.levelWinRatios.push_back(ReadLevel(levels, i));
    if (!effects.empty()) config.skillEffects.clear();
    for (size_t i = 0; !effects.empty() && i < skills; ++i)
        config.skillEffects.push_back(ReadSkill(effects, i));
    return ToJson(config);
}

}  // namespace vantrel
