#include "engine/audio/mixer.h"

#define AL_ALEXT_PROTOTYPES
#include <al.h>
#include <alext.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>

#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_output.h"
#include "engine/audio/sample_reader.h"
#include "engine/base/log.h"

namespace vantrel {

static constexpr int MixerRate = 44100;

/// The volume of all sounds together. It is above 1, since even many at once stay well below the limit.
static constexpr float MasterGain = 1.3f;

static int FormatOf(int channels) { return channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16; }

/// Keeps more than a second of a long clip ready, since a covered window may get only one frame in that time.
/// The pieces are so small that no frame notices the decoding of one.
class AudioSource::Stream {
public:
    Stream(const AudioClip& clip, uint32_t source, float start) : _reader(clip.Open()), _source(source) {
        if (start > 0) _reader->Seek(start);
        alGenBuffers(Pieces, _buffers);
        _free.assign(_buffers, _buffers + Pieces);
        _samples.resize(static_cast<size_t>(_reader->SampleRate() / PiecesPerSecond * _reader->Channels()));
    }
    ~Stream() { alDeleteBuffers(Pieces, _buffers); }

    /// Decodes what the next frames need: always a little more than has been played, which can be more than
    /// the game's time says.
    void Fill(float seconds, bool isLooping) {
        int played = 0;
        alGetSourcei(_source, AL_BUFFERS_PROCESSED, &played);
        int count = 2 + std::max(played, static_cast<int>(seconds * PiecesPerSecond));
        for (; played > 0; --played) {
            alSourceUnqueueBuffers(_source, 1, &_free.emplace_back());
        }
        for (; count > 0 && !_free.empty(); --count) {
            const size_t samples = Read(isLooping);
            if (samples == 0) return;
            alBufferData(_free.back(), FormatOf(_reader->Channels()), _samples.data(),
                         static_cast<int>(samples * 2), _reader->SampleRate());
            alSourceQueueBuffers(_source, 1, &_free.back());
            _free.pop_back();
        }
    }

private:
    static constexpr int PiecesPerSecond = 16, Pieces = 24;

    size_t Read(bool isLooping) {
        const size_t channels = static_cast<size_t>(_reader->Channels());
        size_t count = _reader->Read(_samples) * channels;
        while (isLooping && count < _samples.size()) {
            _reader->Seek(0);
            const size_t more = _reader->Read(std::span(_samples).subspan(count)) * channels;
            if (more == 0) break;
            count += more;
        }
        return count;
    }

    const std::shared_ptr<ISampleReader> _reader;
    const uint32_t _source;
    uint32_t _buffers[Pieces] = {};
    std::vector<uint32_t> _free;
    std::vector<int16_t> _samples;
};

AudioSource::AudioSource(Mixer& mixer) : _mixer(mixer) {}

AudioSource::~AudioSource() { Silence(); }

void AudioSource::Play(const AudioClip* clip, std::function<void()> onEnd, float start) {
    Stop();
    _clip = clip;
    _onEnd = std::move(onEnd);
    _isPlaying = true;
    _time = start;
    Start();
}

/// Lets it be heard from where it is, if it can be.
void AudioSource::Start() {
    if (!_clip || _clip->Length() <= 0 || !_mixer.FindVoiceFor(*this)) return;
    alGenSources(1, &_voice);
    if (!_voice) return;
    alSourcei(_voice, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(_voice, AL_PITCH, _pitch);
    ApplyVolume();
    if (_clip->IsStreamed()) {
        _stream = std::make_unique<Stream>(*_clip, _voice, _time);
        _stream->Fill(0, _isLooping);
    } else {
        alSourcei(_voice, AL_LOOPING, _isLooping);
        alSourcei(_voice, AL_BUFFER, static_cast<int>(_mixer.BufferOf(*_clip)));
        if (_time > 0) alSourcef(_voice, AL_SEC_OFFSET, _time);
    }
    alSourcePlay(_voice);
}

void AudioSource::Silence() {
    if (!_voice) return;
    alDeleteSources(1, &_voice);
    _voice = 0;
    _stream = nullptr;
}

bool AudioSource::HasStopped() const {
    int state = 0;
    alGetSourcei(_voice, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED;
}

void AudioSource::Stop() {
    Silence();
    End();
}

/// Ends the clip in game time. The device lags a little behind, and may still play the rest.
void AudioSource::End() {
    if (!_isPlaying) return;
    _isPlaying = false;
    _clip = nullptr;
    if (_onEnd) _mixer._ended.emplace_back(this, std::exchange(_onEnd, nullptr));
}

void AudioSource::Step(float seconds) {
    if (!_isPlaying) {
        // Frees the voice once the device has played the rest. After a pause there is no rest to play.
        if (_voice && (_mixer._isPaused || HasStopped())) Silence();
        return;
    }
    const float length = _clip ? _clip->Length() : 0;
    if (length <= 0) return Stop();
    _time += seconds * _pitch;
    if (_time >= length) {
        if (!_isLooping) return End();
        _time = std::fmod(_time, length);
    }
    if (!_stream) return;
    _stream->Fill(seconds * _pitch, _isLooping);
    if (HasStopped()) alSourcePlay(_voice);  // after a buffer underrun in a long frame
}

void AudioSource::ApplyVolume() {
    if (_voice) alSourcef(_voice, AL_GAIN, _isMuted ? 0 : std::clamp(_volume, 0.0f, 1.0f));
}

void AudioSource::SetVolume(float volume) {
    _volume = volume;
    ApplyVolume();
}

void AudioSource::SetMute(bool isMuted) {
    _isMuted = isMuted;
    ApplyVolume();
}

void AudioSource::SetPitch(float pitch) {
    _pitch = std::clamp(pitch, 0.1f, 4.0f);
    if (_voice) alSourcef(_voice, AL_PITCH, _pitch);
}

void AudioSource::SetLoop(bool isLooping) {
    _isLooping = isLooping;
    if (_voice && !_stream) alSourcei(_voice, AL_LOOPING, isLooping);
}

Mixer::Mixer(Output output) {
    if (output == Output::Nowhere) return;
    setenv("ALSOFT_DRIVERS", "null", 0);  // the library only mixes, and needn't look for sound cards
    _device = alcLoopbackOpenDeviceSOFT(nullptr);
    if (!_device) return;
    constexpr std::array<int, 7> format{ALC_FORMAT_CHANNELS_SOFT,
                                        ALC_STEREO_SOFT,
                                        ALC_FORMAT_TYPE_SOFT,
                                        ALC_SHORT_SOFT,
                                        ALC_FREQUENCY,
                                        MixerRate,
                                        0};
    _context = alcCreateContext(_device, format.data());
    if (!_context || !alcMakeContextCurrent(_context)) {
        LogWarning("no sound: can't create an OpenAL context");
        return;
    }
    alListenerf(AL_GAIN, MasterGain);
    _output = output;
    _isHeard = output == Output::Memory;
}

Mixer::~Mixer() {
    _audioOutput = nullptr;
    for (const auto& [clip, buffer] : _buffers) alDeleteBuffers(1, &buffer);
    if (_context) {
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(_context);
    }
    if (_device) alcCloseDevice(_device);
}

std::shared_ptr<AudioSource> Mixer::CreateSource() {
    std::shared_ptr<AudioSource> source(new AudioSource(*this));
    _sources.push_back(source);
    return source;
}

bool Mixer::FindVoiceFor(const AudioSource& newcomer) {
    if (!_isHeard) return false;
    int voices = 0;
    std::shared_ptr<AudioSource> least;
    for (const auto& place : _sources) {
        const auto source = place.lock();
        if (!source || !source->_voice) continue;
        ++voices;
        if (!least || source->Rank() > least->Rank()) least = source;
    }
    if (voices < Voices) return true;
    if (least->Rank() < newcomer.Rank()) return false;
    least->Silence();
    return true;
}

uint32_t Mixer::BufferOf(const AudioClip& clip) {
    for (const auto& [known, buffer] : _buffers) {
        if (known == &clip) return buffer;
    }
    uint32_t buffer = 0;
    alGenBuffers(1, &buffer);
    const std::vector<int16_t> samples = clip.Decode();
    alBufferData(buffer, FormatOf(clip.Channels()), samples.data(), static_cast<int>(samples.size() * 2),
                 clip.SampleRate());
    _buffers.emplace_back(&clip, buffer);
    return buffer;
}

void Mixer::ForgetUnused() {
    alGetError();
    std::erase_if(_buffers, [](const auto& known) {
        alDeleteBuffers(1, &known.second);  // refused while it is heard
        return alGetError() == AL_NO_ERROR;
    });
}

/// Without an audio device nothing is decoded. What still plays when one is there goes on in the middle.
void Mixer::SetHeard(bool isHeard) {
    if (_isHeard == isHeard) return;
    _isHeard = isHeard;
    for (const auto& place : _sources) {
        const auto source = place.lock();
        if (source) isHeard ? source->Start() : source->Silence();
    }
}

/// Looks for an audio device from the first frame on. Before that the program still sets up its environment,
/// which other threads must not read meanwhile.
void Mixer::FollowAudioOutput() {
    if (!_audioOutput) {
        _audioOutput = std::make_unique<AudioOutput>(MixerRate, [this](std::span<int16_t> samples) {
            alcRenderSamplesSOFT(_device, samples.data(), static_cast<int>(samples.size() / 2));
        });
        _audioOutput->SetPaused(_isPaused);
    }
    SetHeard(_audioOutput->IsPlaying());
}

void Mixer::Step(float seconds) {
    if (_output == Output::Device) FollowAudioOutput();
    for (const auto& place : _sources) {
        if (const auto source = place.lock()) source->Step(seconds);
    }
    std::erase_if(_sources, [](const auto& source) { return source.expired(); });
    const auto ended = std::exchange(_ended, {});
    for (const auto& [source, onEnd] : ended) {
        if (source) Guard("end of a sound", onEnd);
    }

    if (_output != Output::Memory || _isPaused) return;
    _owedFrames += seconds * MixerRate;
    const int frames = std::min(static_cast<int>(_owedFrames), MixerRate);
    _owedFrames -= std::floor(_owedFrames);
    _samples.resize(static_cast<size_t>(frames) * 2);
    if (frames > 0) alcRenderSamplesSOFT(_device, _samples.data(), frames);
}

void Mixer::SetPaused(bool isPaused) {
    _isPaused = isPaused;
    if (_audioOutput) _audioOutput->SetPaused(isPaused);
}

}  // namespace vantrel
