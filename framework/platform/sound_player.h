#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/component.h"

namespace vantrel {

class AudioClip;
class AudioSource;
class Timer;

struct ClipData {
    std::string Clip;
    float Delay = 0;                                ///< seconds
    bool PlayOnAwake = false, PlayOnEnable = false; /**< when the object is made; each time that it appears,
                                                       which includes the first one */
};
BOOST_DESCRIBE_STRUCT(ClipData, (), (Clip, Delay, PlayOnAwake, PlayOnEnable))

/// The sounds of a view, which its file lists: some play by themselves, the others when somebody asks.
/// Numbers that have no sound are silent.
class SoundPlayer : public Component {
public:
    virtual void PlaySound(int index);
    void PlaySoundByName(const std::string& soundName);
    /// Plays one of the sounds from `min` on.
    void PlayRandomSound(int min);
    /// Plays a sound as music, of which there is one piece at a time.
    void PlayMusic(int index);
    void PlayRandomMusic(int min);
    /// The number of the last sound.
    int ClipsAmount() const { return static_cast<int>(_audioClips.size()) - 1; }

    void OnCreate() override;
    void OnEnable() override;

protected:
    std::vector<ClipData> _audioClips;

private:
    /// A number from `min` on, by chance; -1 when there is none.
    int AnyFrom(int min) const;

    BOOST_DESCRIBE_CLASS(SoundPlayer, (Component), (), (_audioClips), ())
};

/// The same with a source of its own: one sound at a time, which can end before it is over.
class AudioSourcePlayer : public SoundPlayer {
public:
    /// Stops the sound here, since a player that was never awake is not told that it goes.
    ~AudioSourcePlayer() override;

    void PlaySound(int index) override;
    /// Says how long the sound that comes next may last. The time counts from where it can be heard.
    AudioSourcePlayer& SetDuration(float seconds);

private:
    void Play(const AudioClip& clip);

    std::shared_ptr<AudioSource> _audioSource;
    std::shared_ptr<Timer> _sfxDurationTimer, _sfxDelayedTimer;

    BOOST_DESCRIBE_CLASS(AudioSourcePlayer, (SoundPlayer), (), (), ())
};

/// The music of a view.
class MusicPlayer : public Component {
public:
    void PlayMusic(int index);
    void PlayMusic(const std::string& clip);

    void OnCreate() override;
    void OnEnable() override;

private:
    std::vector<std::string> _musicClip;
    bool _playOnAwake = false, _playOnEnable = false;

    BOOST_DESCRIBE_CLASS(MusicPlayer, (Component), (), (), (_musicClip, _playOnAwake, _playOnEnable))
};

}  // namespace vantrel
