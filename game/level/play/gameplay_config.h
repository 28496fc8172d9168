#pragma once

#include <string>
#include <vector>

#include "engine/base/math.h"
#include "framework/core/config.h"

namespace vantrel {

/// How much larger boards are shown in a range of levels, both ends included.
struct LevelScaleConfig {
    Vec2i LevelRange;
    float Scale = 1;
};
BOOST_DESCRIBE_STRUCT(LevelScaleConfig, (), (LevelRange, Scale))

/// The pictures on the tiles of a range of levels, both ends included, whatever grows in the garden.
struct LevelIconsConfig {
    Vec2i LevelRange;
    std::vector<std::string> Sprites;
};
BOOST_DESCRIBE_STRUCT(LevelIconsConfig, (), (LevelRange, Sprites))

struct GameplayConfig : BaseFeatureConfig {
    std::vector<LevelScaleConfig> _levelScales;
    std::vector<LevelIconsConfig> _levelIcons;

    /// The scale of the first range that holds the level, else 1.
    float TryGetScaleForLevel(int level) const {
        for (const LevelScaleConfig& entry : _levelScales) {
            if (entry.LevelRange.x <= level && level <= entry.LevelRange.y) return entry.Scale;
        }
        return 1;
    }
    /// The icons that a level shows, empty for most levels.
    std::vector<std::string> IconsForLevel(int level) const {
        for (const LevelIconsConfig& entry : _levelIcons) {
            if (entry.LevelRange.x <= level && level <= entry.LevelRange.y) return entry.Sprites;
        }
        return {};
    }
};
BOOST_DESCRIBE_STRUCT(GameplayConfig, (BaseFeatureConfig), (_levelScales, _levelIcons))

}  // namespace vantrel
