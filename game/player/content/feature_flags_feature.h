#pragma once

#include <string_view>

#include "game/player/content/game_content_feature.h"

namespace vantrel {

/// Tells which things the server has switched on or off by name.
class FeatureFlagsFeature : public BaseFeature {
public:
    /// `defaultValue` for a flag that the server does not know.
    bool IsFlagActive(std::string_view name, bool defaultValue) const {
        const auto& flags = GetFeature<GameContentFeature>()->Content().featureFlags.data;
        if (!flags) return defaultValue;
        for (const FeatureFlagData& flag : flags->flags) {
            if (flag.name == name) return flag.isActive;
        }
        return defaultValue;
    }
};

}  // namespace vantrel
