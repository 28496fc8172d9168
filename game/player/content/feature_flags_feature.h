#pragma once

#include <map>
#include <string>
#include <string_view>

#include "framework/flow/ab_testing_service.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

/// Tells which things the server has switched on or off by name. The framework learns them too, as its flags.
class FeatureFlagsFeature : public BaseFeature {
public:
    /// Whether a flag is on; `defaultValue` for one that the server does not know.
    bool IsFlagActive(std::string_view name, bool defaultValue) const {
        const auto& flags = GetFeature<GameContentFeature>()->GameContent().featureFlags.data;
        if (!flags) return defaultValue;
        for (const FeatureFlagData& flag : flags->flags) {
            if (flag.name == name) return flag.isActive;
        }
        return defaultValue;
    }

protected:
    void Initialize() override {
        Listen(GetFeature<GameContentFeature>()->OnGameContentFetched,
               [this](const GameContentData& content) {
                   std::map<std::string, bool> flags;
                   if (content.featureFlags.data) {
                       for (const FeatureFlagData& flag : content.featureFlags.data->flags)
                           flags.emplace(flag.name, flag.isActive);
                   }
                   GetService<ABTestingService>()->InitFlags(std::move(flags));
               });
    }
};

}  // namespace vantrel
