#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/ref.h"

struct ALCcontext_struct;
struct ALCdevice_struct;

namespace vantrel {

class AudioClip;
class Mixer;

/// Something that plays one clip at a time. Whoever holds it decides when it is free again.
class AudioSource : public Tracked {
public:
    ~AudioSource() override;

    /// `onEnd` is called once, in a later frame: when the clip is over, when the source is stopped or plays something
    /// else, and also when there is no clip.
    void Play(const AudioClip* clip, std::function<void()> onEnd = {});
    void Stop();
    bool IsPlaying() const { return _isPlaying; }
    const AudioClip* Clip() const { return _clip; }
    float PlaybackTime() const { return _time; }

    float Volume() const { return _volume; }
    void SetVolume(float volume);
    void SetPitch(float pitch);
    void SetMute(bool isMuted);
    bool IsMuted() const { return _isMuted; }
    void SetLoop(bool isLooping) { _isLooping = isLooping; }

private:
    friend class Mixer;
    struct Stream;

    explicit AudioSource(Mixer& mixer);
    void Step(float seconds);
    void Restart();
    void Silence();
    void ApplyGain();

    Mixer& _mixer;
    const AudioClip* _clip = nullptr;
    std::function<void()> _onEnd;
    float _time = 0, _volume = 1, _pitch = 1;
    bool _isPlaying = false, _isMuted = false, _isLooping = false;
    uint32_t _name = 0;
    std::unique_ptr<Stream> _stream;  ///< of a long clip, which is decoded piece by piece
};

/// Where all sound comes together. A clip's time is the game's time: on a machine without a sound device, and in a test
/// that steps its clock, everything ends when it should.
class Mixer {
public:
    enum class Output { Device, Memory };

    /// Without a device it falls back to memory.
    explicit Mixer(Output output);
    ~Mixer();
    Mixer(const Mixer&) = delete;

    std::shared_ptr<AudioSource> CreateSource();

    /// Once a frame.
    void Step(float seconds);
    void SetPaused(bool isPaused);

    /// With `Output::Memory` what the last frame sounded like: stereo, interleaved.
    const std::vector<int16_t>& LastSamples() const { return _samples; }

private:
    friend class AudioSource;

    uint32_t BufferOf(const AudioClip& clip);

    ALCdevice_struct* _device = nullptr;
    ALCcontext_struct* _context = nullptr;
    bool _isInMemory = false;
    std::vector<std::weak_ptr<AudioSource>> _sources;
    std::vector<std::function<void()>> _ended;
    std::vector<std::pair<const AudioClip*, uint32_t>> _buffers;
    std::vector<int16_t> _samples;
    float _owedFrames = 0;
};

}  // namespace vantrel
