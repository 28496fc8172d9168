#pragma once

#include <string>
#include <vector>

namespace vantrel {

inline constexpr int SampleRate = 44100;

/// One note of an instrument, from its start to its last breath; it glides to the second frequency while it
/// is held. Empty when there is no such instrument.
std::vector<float> PlayNote(const std::string& instrument, float frequency, float bendTo, float seconds);

}  // namespace vantrel
