#pragma once

#include <map>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/platform/vibration_targets.h"

namespace vantrel {

struct VibrationTargetConfig {
    VibrationTarget Target{};
    int64_t VibrateMs = 0;
};
BOOST_DESCRIBE_STRUCT(VibrationTargetConfig, (), (Target, VibrateMs))

struct VibrationServiceConfig : BaseFeatureConfig {
    float _multiplier = 1;
    std::vector<VibrationTargetConfig> VibrationConfigs;
};
BOOST_DESCRIBE_STRUCT(VibrationServiceConfig, (BaseFeatureConfig), (_multiplier, VibrationConfigs))

/// Knows how long each moment lets the phone vibrate.
class VibrationService : public ConfiguredService<VibrationServiceConfig> {
public:
    /// How long the phone vibrates at a moment, in milliseconds; 0 for one that is not configured.
    int64_t GetVibrationStrength(VibrationTarget target) const;
    /// Changes that for this run.
    void OverrideVibrationStrength(VibrationTarget target, int64_t strength) {
        _vibrationConfigsOverride[target] = strength;
    }
    void Vibrate(VibrationTarget target) const { Vibrate(GetVibrationStrength(target)); }
    void Vibrate(int64_t strengthMs) const;

private:
    std::map<VibrationTarget, int64_t> _vibrationConfigsOverride;
};

}  // namespace vantrel
