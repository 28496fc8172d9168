#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace vantrel {

/// A sound or a piece of music, kept as it was encoded (Ogg Vorbis) and decoded when it is first played.
class AudioClip {
public:
    AudioClip(std::string name, std::string encoded);

    const std::string& Name() const { return _name; }
    /// In seconds; 0 for a broken one, which is silent.
    float Length() const { return _length; }
    int Channels() const { return _channels; }
    int SampleRate() const { return _sampleRate; }
    const std::string& Encoded() const { return _encoded; }

    /// All of it, interleaved. Kept for the next time.
    const std::vector<int16_t>& Samples() const;

private:
    const std::string _name, _encoded;
    float _length = 0;
    int _channels = 1, _sampleRate = 44100;
    mutable std::vector<int16_t> _samples;
};

}  // namespace vantrel
