#include "engine/audio/audio_clip.h"

#include <cmath>
#include <limits>

#include "engine/audio/vorbis_reader.h"
#include "engine/base/log.h"

namespace vantrel {

static constexpr float StreamedFrom = 8;  ///< seconds

AudioClip::AudioClip(std::string name, std::string encoded, bool isStreamed)
    : _name(std::move(name)), _encoded(std::move(encoded)) {
    const VorbisReader reader(_encoded);
    if (!reader.IsOpen()) LogError("the sound " + _name + " is broken");
    _length = reader.Length();
    _channels = reader.Channels();
    _sampleRate = reader.SampleRate();
    _isStreamed = isStreamed || _length >= StreamedFrom;
}

AudioClip::AudioClip(std::string name, std::shared_ptr<ISampleReader> live)
    : _name(std::move(name)),
      _live(std::move(live)),
      _length(std::numeric_limits<float>::max()),
      _channels(_live->Channels()),
      _sampleRate(_live->SampleRate()),
      _isStreamed(true) {}

std::shared_ptr<ISampleReader> AudioClip::Open() const {
    return _live ? _live : std::make_shared<VorbisReader>(_encoded);
}

std::vector<int16_t> AudioClip::Decode() const {
    VorbisReader reader(_encoded);
    const size_t channels = static_cast<size_t>(_channels);
    std::vector<int16_t> samples(static_cast<size_t>(std::lround(_length * static_cast<float>(_sampleRate))) *
                                 channels);
    samples.resize(reader.Read(samples) * channels);
    return samples;
}

}  // namespace vantrel
