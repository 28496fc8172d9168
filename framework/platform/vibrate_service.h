#pragma once

#include <cstdint>

#include "framework/core/base_service.h"

namespace vantrel {

class Device;
class Preferences;

/// Haptics: lets the phone vibrate, unless the player has switched it off. Whoever has a reason for it calls
/// `Vibrate` of feedback.h; the `VibrationService` knows for how long.
class VibrateService : public BaseService {
public:
    VibrateService(const Device& device, Preferences& preferences)
        : _device(device), _preferences(preferences) {}

    bool IsVibrateOn() const;
    void SetVibrateEnabled(bool isEnabled);
    void Vibrate(int64_t milliseconds) const;
    void Cancel() const;

private:
    const Device& _device;
    Preferences& _preferences;
};

}  // namespace vantrel
