#include "engine/audio/mixer.h"

#define AL_ALEXT_PROTOTYPES
#include <alc.h>
#include <al.h>
#include <alext.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/audio_clip.h"
#include "engine/audio/vorbis_reader.h"
#include "engine/base/log.h"

namespace vantrel {

static constexpr float StreamedFrom = 8;  ///< seconds; anything shorter is decoded at once
static constexpr int MemoryRate = 44100;

struct AudioSource::Stream {
    static constexpr int Pieces = 4;

    explicit Stream(const AudioClip& clip) : reader(clip.Encoded()) {
        alGenBuffers(Pieces, buffers);
        samples.resize(static_cast<size_t>(reader.SampleRate() / 4 * reader.Channels()));
    }
    ~Stream() { alDeleteBuffers(Pieces, buffers); }

    /// The next quarter of a second. False at the end of a clip that does not loop.
    bool Fill(uint32_t buffer, bool isLooping) {
        size_t frames = reader.Read(samples);
        const size_t all = samples.size() / static_cast<size_t>(reader.Channels());
        while (isLooping && frames < all) {
            reader.Rewind();
            const size_t more = reader.Read(std::span(samples).subspan(frames * static_cast<size_t>(reader.Channels())));
            if (more == 0) break;
            frames += more;
        }
        if (frames == 0) return false;
        alBufferData(buffer, reader.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                     static_cast<int>(frames) * reader.Channels() * 2, reader.SampleRate());
        return true;
    }

    VorbisReader reader;
    uint32_t buffers[Pieces] = {};
    std::vector<int16_t> samples;
};

AudioSource::AudioSource(Mixer& mixer) : _mixer(mixer) {
    if (!mixer._context) return;
    alGenSources(1, &_name);
    alSourcei(_name, AL_SOURCE_RELATIVE, AL_TRUE);
}

AudioSource::~AudioSource() {
    Silence();
    if (_name) alDeleteSources(1, &_name);
}

void AudioSource::Play(const AudioClip* clip, std::function<void()> onEnd) {
    Stop();
    _clip = clip;
    _onEnd = std::move(onEnd);
    _isPlaying = true;
    _time = 0;
    if (clip && clip->Length() > 0) Restart();
}

void AudioSource::Restart() {
    if (!_name) return;
    ApplyGain();
    alSourcef(_name, AL_PITCH, _pitch);
    if (_clip->Length() >= StreamedFrom) {
        _stream = std::make_unique<Stream>(*_clip);
        for (const uint32_t buffer : _stream->buffers) {
            if (_stream->Fill(buffer, _isLooping)) alSourceQueueBuffers(_name, 1, &buffer);
        }
    } else {
        alSourcei(_name, AL_BUFFER, static_cast<int>(_mixer.BufferOf(*_clip)));
        alSourcei(_name, AL_LOOPING, _isLooping);
    }
    alSourcePlay(_name);
}

void AudioSource::Silence() {
    if (!_name) return;
    alSourceStop(_name);
    alSourcei(_name, AL_BUFFER, 0);
    _stream = nullptr;
}

void AudioSource::Stop() {
    if (!_isPlaying) return;
    _isPlaying = false;
    Silence();
    if (_onEnd) _mixer._ended.push_back(std::exchange(_onEnd, nullptr));
}

void AudioSource::Step(float seconds) {
    if (!_isPlaying) return;
    const float length = _clip ? _clip->Length() : 0;
    _time += seconds * _pitch;
    if (_time >= length) {
        if (!_isLooping || length <= 0) return Stop();
        _time = std::fmod(_time, length);
    }
    if (!_stream) return;
    int played = 0;
    alGetSourcei(_name, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        uint32_t buffer = 0;
        alSourceUnqueueBuffers(_name, 1, &buffer);
        if (_stream->Fill(buffer, _isLooping)) alSourceQueueBuffers(_name, 1, &buffer);
    }
    int state = 0;
    alGetSourcei(_name, AL_SOURCE_STATE, &state);
    if (state == AL_STOPPED) alSourcePlay(_name);  // a long frame has let it run dry
}

void AudioSource::ApplyGain() {
    if (_name) alSourcef(_name, AL_GAIN, _isMuted ? 0 : std::clamp(_volume, 0.0f, 1.0f));
}

void AudioSource::SetVolume(float volume) {
    _volume = volume;
    ApplyGain();
}

void AudioSource::SetMute(bool isMuted) {
    _isMuted = isMuted;
    ApplyGain();
}

void AudioSource::SetPitch(float pitch) {
    _pitch = std::clamp(pitch, 0.1f, 4.0f);
    if (_name) alSourcef(_name, AL_PITCH, _pitch);
}

Mixer::Mixer(Output output) {
    if (output == Output::Device) _device = alcOpenDevice(nullptr);
    if (_device) {
        _context = alcCreateContext(_device, nullptr);
    } else {
        _isInMemory = true;
        _device = alcLoopbackOpenDeviceSOFT(nullptr);
        const int attributes[] = {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_SHORT_SOFT,
                                  ALC_FREQUENCY, MemoryRate, 0};
        if (_device) _context = alcCreateContext(_device, attributes);
    }
    if (!_context || !alcMakeContextCurrent(_context)) LogWarning("there will be no sound");
}

Mixer::~Mixer() {
    for (const auto& [clip, buffer] : _buffers) alDeleteBuffers(1, &buffer);
    alcMakeContextCurrent(nullptr);
    if (_context) alcDestroyContext(_context);
    if (_device) alcCloseDevice(_device);
}

std::shared_ptr<AudioSource> Mixer::CreateSource() {
    std::shared_ptr<AudioSource> source(new AudioSource(*this));
    _sources.push_back(source);
    return source;
}

uint32_t Mixer::BufferOf(const AudioClip& clip) {
    for (const auto& [known, buffer] : _buffers) {
        if (known == &clip) return buffer;
    }
    uint32_t buffer = 0;
    alGenBuffers(1, &buffer);
    const std::vector<int16_t>& samples = clip.Samples();
    alBufferData(buffer, clip.Channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16, samples.data(),
                 static_cast<int>(samples.size() * 2), clip.SampleRate());
    _buffers.emplace_back(&clip, buffer);
    return buffer;
}

void Mixer::Step(float seconds) {
    for (size_t i = 0; i < _sources.size(); ++i) {
        if (const auto source = _sources[i].lock()) source->Step(seconds);
    }
    std::erase_if(_sources, [](const auto& source) { return source.expired(); });
    const auto ended = std::exchange(_ended, {});
    for (const auto& onEnd : ended) Guard("end of a sound", onEnd);

    if (!_isInMemory || !_context) return;
    _owedFrames += seconds * MemoryRate;
    const int frames = std::min(static_cast<int>(_owedFrames), MemoryRate);
    _owedFrames -= std::floor(_owedFrames);
    _samples.resize(static_cast<size_t>(frames) * 2);
    if (frames > 0) alcRenderSamplesSOFT(_device, _samples.data(), frames);
}

void Mixer::SetPaused(bool isPaused) {
    if (!_isInMemory && _context) isPaused ? alcDevicePauseSOFT(_device) : alcDeviceResumeSOFT(_device);
}

}  // namespace vantrel
