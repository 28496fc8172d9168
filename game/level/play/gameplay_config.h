#pragma once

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

struct GameplayConfig : BaseFeatureConfig {
    std::vector<LevelScaleConfig> _levelScales;

    /// The scale of the first range that holds the level, else 1.
    float TryGetScaleForLevel(int level) const {
        for (const LevelScaleConfig& entry : _levelScales) {
            if (entry.LevelRange.x <= level && level <= entry.LevelRange.y) return entry.Scale;
        }
        return 1;
    }
};
BOOST_DESCRIBE_STRUCT(GameplayConfig, (BaseFeatureConfig), (_levelScales))

}  // namespace vantrel
