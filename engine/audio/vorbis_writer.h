#pragma once

#include <span>
#include <string>

namespace vantrel {

/// Interleaved samples between -1 and 1 as Ogg Vorbis. Equal samples give equal bytes.
std::string EncodeVorbis(std::span<const float> samples, int channels, int sampleRate);

}  // namespace vantrel
