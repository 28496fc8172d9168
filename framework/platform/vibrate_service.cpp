#include "framework/platform/vibrate_service.h"

#include "engine/device/device.h"
#include "engine/storage/preferences.h"

namespace vantrel {

static constexpr std::string_view VibrateSettingKey = "VibrateEnabled";

bool VibrateService::IsVibrateOn() const { return _preferences.GetInt(VibrateSettingKey, 1) == 1; }

void VibrateService::SetVibrateEnabled(bool isEnabled) {
    _preferences.SetInt(VibrateSettingKey, isEnabled ? 1 : 0);
    _preferences.Save();
}

void VibrateService::Vibrate(int64_t milliseconds) const {
    if (IsVibrateOn()) _device.Vibrate(static_cast<int>(milliseconds));
}

void VibrateService::Cancel() const { _device.Vibrate(0); }

}  // namespace vantrel
