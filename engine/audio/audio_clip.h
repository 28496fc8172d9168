#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/ref.h"

namespace vantrel {

/// A sound or a piece of music, kept as it was encoded (Ogg Vorbis). The mixer decodes it when it is first
/// played.
class AudioClip : public Tracked {
public:
    AudioClip(std::string name, std::string encoded);

    const std::string& Name() const { return _name; }
    /// In seconds; 0 for a broken one, which is silent.
    float Length() const { return _length; }
    int Channels() const { return _channels; }
    int SampleRate() const { return _sampleRate; }
    const std::string& Encoded() const { return _encoded; }

    /// All of it, interleaved.
    std::vector<int16_t> Decode() const;

private:
    const std::string _name, _encoded;
    float _length = 0;
    int _channels = 1, _sampleRate = 44100;
};

}  // namespace vantrel
