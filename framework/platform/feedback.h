#pragma once

#include <string>

#include "framework/platform/vibration_targets.h"

namespace vantrel {

// What a player hears and feels, for everybody who has something to give. Where nobody can, nothing happens.

/// An effect, now or in some seconds, and higher with a greater pitch; none without a name.
void PlaySound(const std::string& name, float delay = 0, float pitch = 1);
/// In place of the music that plays, until another one is asked for.
void PlayMusic(const std::string& name);
/// The music steps back for that long, so that a great moment is heard.
void QuietMusic(float seconds);
void Vibrate(VibrationTarget moment);

}  // namespace vantrel
