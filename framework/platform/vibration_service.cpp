#include "framework/platform/vibration_service.h"

#include <cmath>

#include "framework/platform/vibrate_service.h"

namespace vantrel {

int64_t VibrationService::GetVibrationStrength(VibrationTarget target) const {
    if (const auto found = _vibrationConfigsOverride.find(target); found != _vibrationConfigsOverride.end())
        return found->second;
    const VibrationServiceConfig* config = GetConfig();
    if (!config) return 0;
    for (const VibrationTargetConfig& entry : config->VibrationConfigs) {
        if (entry.Target == target)
            return static_cast<int64_t>(std::ceil(static_cast<float>(entry.VibrateMs) * config->_multiplier));
    }
    return 0;
}

void VibrationService::Vibrate(int64_t strengthMs) const {
    if (strengthMs <= 0) return;
    if (const auto* motor = GetService<VibrateService>()) motor->Vibrate(strengthMs);
}

}  // namespace vantrel
