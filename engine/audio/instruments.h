#pragma once

#include <string>
#include <vector>

namespace vantrel {

inline constexpr int SampleRate = 44100;

/// One note of an instrument, from its start to its last breath. Empty when there is no such instrument.
std::vector<float> PlayNote(const std::string& instrument, float frequency, float seconds, float force);

}  // namespace vantrel
