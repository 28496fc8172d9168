#include "engine/audio/audio_clip.h"

#include "engine/audio/vorbis_reader.h"
#include "engine/base/log.h"

namespace vantrel {

AudioClip::AudioClip(std::string name, std::string encoded) : _name(std::move(name)), _encoded(std::move(encoded)) {
    const VorbisReader reader(_encoded);
    if (!reader.IsOpen()) LogError("the sound " + _name + " is broken");
    _length = reader.Length();
    _channels = reader.Channels();
    _sampleRate = reader.SampleRate();
}

const std::vector<int16_t>& AudioClip::Samples() const {
    if (!_samples.empty() || _length <= 0) return _samples;
    VorbisReader reader(_encoded);
    _samples.resize(static_cast<size_t>(_length * static_cast<float>(_sampleRate) + 0.5f) * static_cast<size_t>(_channels));
    _samples.resize(reader.Read(_samples) * static_cast<size_t>(_channels));
    return _samples;
}

}  // namespace vantrel
