#pragma once

#include <string>

#include "framework/platform/vibration_targets.h"

namespace vantrel {

// The sounds and vibrations that a player gets, for everybody who has something to give. Where nobody can,
// nothing happens.

/// Plays an effect, now or in some seconds, and higher with a greater pitch; none without a name.
void PlaySound(const std::string& name, float delay = 0, float pitch = 1);
/// Plays the steps of a scale, each once, while things are counted one after the other: a sound for each of
/// many would rattle. `before` of them were counted already, `now` are.
void PlayCount(const std::string& sound, int before, int now, int count);
/// Plays a piece of music in place of the one before, until another one is asked for.
void PlayMusic(const std::string& name);
/// Lowers the music for that long, so that a great moment is heard.
void DuckMusic(float seconds);
void Vibrate(VibrationTarget moment);

}  // namespace vantrel
