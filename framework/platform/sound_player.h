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
    /// One of those from `min` on.
    void PlayRandomSound(int min);
    /// The same as music, of which there is one piece at a time.
    void PlayMusic(int index);
    void PlayRandomMusic(int min);
    /// The number of the last one.
    int ClipsAmount() const { return static_cast<int>(_audioClips.size()) - 1; }

    void OnCreate() override;
    void OnEnable() override;

protected:
    std::vector<ClipData> _audioClips;

private:
    /// None stands for -1.
    int AnyFrom(int min) const;

    BOOST_DESCRIBE_CLASS(SoundPlayer, (Component), (), (_audioClips), ())
};

/// The same with a source of its own: one sound at a time, which can end before it is over.
class AudioSourcePlayer : public SoundPlayer {
public:
    /// Not when it is told that it goes, since one that was never awake is told nothing.
    ~AudioSourcePlayer() override;

    void PlaySound(int index) override;
    /// For the sound that comes next. Its time counts from where it can be heard.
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
