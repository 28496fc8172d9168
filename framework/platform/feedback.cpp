#include "framework/platform/feedback.h"

#include "framework/core/running_services.h"
#include "framework/platform/sound_service.h"
#include "framework/platform/vibration_service.h"

namespace vantrel {

void PlaySound(const std::string& name, float delay, float pitch) {
    auto* sound = name.empty() ? nullptr : RunningServices::Find<SoundService>();
    if (sound) sound->LoadAndPlaySound(name, delay, true, {.Pitch = pitch});
}

void PlayMusic(const std::string& name) {
    if (auto* sound = RunningServices::Find<SoundService>()) sound->LoadAndPlayMusic(name);
}

void QuietMusic(float seconds) {
    if (auto* sound = RunningServices::Find<SoundService>()) sound->QuietMusic(seconds);
}

void Vibrate(VibrationTarget moment) {
    if (auto* vibration = RunningServices::Find<VibrationService>()) vibration->Vibrate(moment);
}

}  // namespace vantrel
