#pragma once

#include <alc.h>

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/ref.h"

namespace vantrel {

class AudioClip;
class AudioOutput;
class Mixer;

/// Something that plays one clip at a time.
class AudioSource : public Tracked {
public:
    ~AudioSource() override;

    /// `onEnd` is called once, by a later step of the mixer: when the clip is over, when the source is
    /// stopped or plays something else, and also when there is no clip. It is not called if the source is
    /// gone. The clip begins at `start`, in seconds.
    void Play(const AudioClip* clip, std::function<void()> onEnd = {}, float start = 0);
    void Stop();
    bool IsPlaying() const { return _isPlaying; }
    /// The clip that it plays; none while it is still.
    const AudioClip* Clip() const { return _clip.Get(); }
    float PlaybackTime() const { return _time; }

    float Volume() const { return _volume; }
    void SetVolume(float volume);
    void SetPitch(float pitch);
    void SetMute(bool isMuted);
    void SetLoop(bool isLooping);
    /// Sets how important it is: 0 is the most, 128 is usual. It counts when a clip starts while too many
    /// others sound.
    void SetPriority(int priority) { _priority = priority; }

private:
    friend class Mixer;
    class Stream;

    explicit AudioSource(Mixer& mixer);
    void Step(float seconds);
    void Start();
    void Silence();
    void End();
    void ApplyVolume();
    bool HasStopped() const;
    /// Decides who falls silent when too many sound: of two sources the one with the larger rank does first.
    std::pair<int, float> Rank() const { return {_isLooping ? -1 : _priority, _time}; }

    Mixer& _mixer;
    Ref<const AudioClip> _clip;
    std::function<void()> _onEnd;
    float _time = 0, _volume = 1, _pitch = 1;
    int _priority = 128;
    bool _isPlaying = false, _isMuted = false, _isLooping = false;
    uint32_t _voice = 0;              ///< the device's; only while it is heard
    std::unique_ptr<Stream> _stream;  ///< of a long clip, which is decoded piece by piece
};

/// Where all sound comes together. A clip's time is the game's time: on a machine without a sound device, and
/// in a test that steps its clock, everything ends when it should.
class Mixer {
public:
    enum class Output {
        Device,  ///< while there is none, or it stands still, the same as `Nowhere`
        Memory,
        Nowhere  ///< nothing is decoded, and each clip takes its time all the same
    };

    /// How many clips are heard at once. Of more than these the least important are silent, and end in their
    /// time all the same.
    static constexpr int Voices = 32;

    explicit Mixer(Output output);
    ~Mixer();
    Mixer(const Mixer&) = delete;

    /// A new source. There may be as many as are needed; one that is no longer held is silent.
    std::shared_ptr<AudioSource> CreateSource();

    /// Frees the memory of clips that are not playing now. They are decoded again when they are played again.
    void ForgetUnused();

    /// Moves all sources on. Once a frame.
    void Step(float seconds);
    /// Falls silent, or goes on where it was. Clips still end in the game's time meanwhile.
    void SetPaused(bool isPaused);

    /// The samples of the last frame with `Output::Memory`: stereo, interleaved.
    const std::vector<int16_t>& LastSamples() const { return _samples; }

private:
    friend class AudioSource;

    bool FindVoiceFor(const AudioSource& newcomer);
    uint32_t BufferOf(const AudioClip& clip);
    void FollowAudioOutput();
    void SetHeard(bool isHeard);

    Output _output = Output::Nowhere;
    ALCdevice* _device = nullptr;
    ALCcontext* _context = nullptr;
    std::unique_ptr<AudioOutput> _audioOutput;
    bool _isHeard = false, _isPaused = false;
    std::vector<std::weak_ptr<AudioSource>> _sources;
    std::vector<std::pair<Ref<AudioSource>, std::function<void()>>> _ended;
    std::vector<std::pair<Ref<const AudioClip>, uint32_t>> _buffers;  ///< the short clips, decoded
    std::vector<int16_t> _samples;
    float _owedFrames = 0;
};

}  // namespace vantrel
