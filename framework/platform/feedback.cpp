#include "framework/platform/feedback.h"

#include <algorithm>
#include <iterator>

#include "framework/core/running_services.h"
#include "framework/platform/sound_service.h"
#include "framework/platform/vibration_service.h"

namespace vantrel {

void PlaySound(const std::string& name, float delay, float pitch) {
    auto* sound = name.empty() ? nullptr : RunningServices::Find<SoundService>();
    if (sound) sound->LoadAndPlaySound(name, delay, true, {.Pitch = pitch});
}

void PlayCount(const std::string& sound, int before, int now, int count) {
    constexpr float scale[] = {1, 9 / 8.0f, 5 / 4.0f, 3 / 2.0f, 5 / 3.0f, 2};
    const int steps = std::min(count, static_cast<int>(std::size(scale)));
    const auto step = [=](int counted) { return counted > 0 ? (counted - 1) * steps / count : -1; };
    if (step(now) > step(before)) PlaySound(sound, 0, scale[step(now)]);
}

void PlayMusic(const std::string& name) {
    if (auto* sound = RunningServices::Find<SoundService>()) sound->LoadAndPlayMusic(name);
}

void DuckMusic(float seconds) {
    if (auto* sound = RunningServices::Find<SoundService>()) sound->DuckMusic(seconds);
}

void Vibrate(VibrationTarget moment) {
    if (auto* vibration = RunningServices::Find<VibrationService>()) vibration->Vibrate(moment);
}

}  // namespace vantrel
