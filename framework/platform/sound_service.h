#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

class AssetBundlesService;
class AudioClip;
class AudioSource;
class Mixer;
class Preferences;

struct SoundConfig : BaseCommonServiceConfig {
    int _initialSourcePoolSize = 1;
    std::string DefaultButtonClickSound;
    float SfxVolume = 1;
    float SfxAvoidDuplicationTime =
        0.001f;  ///< within this time a clip is started once, however often it is asked for
    float VoiceVolume = 1;
    float MusicVolume = 1;
    float MusicVolumeLowered = 0.4f;
    float MusicFadeInDuration = 2;
    float MusicFadeOutDuration = 0.5f;
};
BOOST_DESCRIBE_STRUCT(SoundConfig, (BaseCommonServiceConfig),
                      (_initialSourcePoolSize, DefaultButtonClickSound, SfxVolume, SfxAvoidDuplicationTime,
                       VoiceVolume, MusicVolume, MusicVolumeLowered, MusicFadeInDuration,
                       MusicFadeOutDuration))

struct SoundSettings {
    int Priority = 128;
    float Volume = 1;
    float Pitch = 1;
};
BOOST_DESCRIBE_STRUCT(SoundSettings, (), (Priority, Volume, Pitch))

struct AudioSwitchSettings {
    bool IsMusicOn = true, IsSoundOn = true, IsVoiceOn = true, IsVoiceMale = true;
};

/// All sound of the game: one piece of music at a time, faded from one to the next, one voice, and any number
/// of effects. The player's switches and volumes outlive the run.
class SoundService : public ConfiguredService<SoundConfig> {
public:
    SoundService(Mixer& mixer, Preferences& preferences) : _mixer(mixer), _preferences(preferences) {}

    /// Plays an effect. One that does not overlap is dropped while the same one still plays.
    void PlaySoundClip(const AudioClip* clip, const SoundSettings& settings = {}, float delay = 0,
                       bool overlap = true);
    void LoadAndPlaySound(const std::string& name, float delay = 0, bool overlap = true,
                          const SoundSettings& settings = {});

    /// Changes the music. The latest request wins; asking for what plays already takes back a change that is
    /// under way.
    void PlayMusic(const AudioClip* clip);
    void LoadAndPlayMusic(const std::string& name);
    /// Lets the music fall silent until somebody asks for some again.
    void StopMusic();
    /// The music that plays; while one piece gives way to the next, the one that goes.
    std::string GetCurrentMusicClip() const;
    /// The music that was asked for last, even if it has yet to come; empty for silence.
    const std::string& WantedMusicClip() const { return _wantedMusicName; }

    /// Plays a line that is spoken. While another one is, the latest line waits for its end.
    void PlayVoice(const AudioClip* clip);
    void LoadAndPlayVoice(const std::string& name);

    /// A free source for callers that play on it themselves; it is free again when they let go of it.
    std::shared_ptr<AudioSource> AcquireSoundSource();

    void ChangeMusicVolume(float volume, float fadeTime);
    void ChangeSfxVolume(float volume);
    void ChangeVoiceVolume(float volume);
    void SetLoweredMusicMode(bool isEnabled, float fadeDuration);
    /// Lowers the music for so many seconds. Of several wishes the one that ends last counts.
    void DuckMusic(float seconds);

    AudioSwitchSettings GetAudioSwitchSettings() const;
    void SetMusicEnabled(bool isEnabled);
    void SetSoundEnabled(bool isEnabled);
    void SetVoiceEnabled(bool isEnabled);
    void SetVoiceGender(bool isMale);
    /// Keeps the music silent for as long as anybody wants it to be, whatever the player's switch says.
    void SetForceMuteMusic(const void* inflictor, bool isMuted);

    const std::string& DefaultButtonClickSound() const;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    void PlaySound(const AudioClip& clip, const SoundSettings& settings, bool overlap);
    void LoadSoundClip(const std::string& name, std::function<void(const AudioClip&)> play,
                       std::function<void()> fail = {});
    void ChangeTrack();
    void KeepMusicPlace();
    void FadeToVolume(float volume, float seconds, std::function<void()> onEnd = {});
    void ApplyMusicVolume(float seconds);
    float MusicTarget() const;
    void CheckMutedAudio();
    void SetSwitch(std::string_view key, bool isOn);

    Mixer& _mixer;
    Preferences& _preferences;
    TimerService* _timerService = nullptr;
    std::shared_ptr<AudioSource> _musicSource, _voiceSource;
    std::vector<std::shared_ptr<AudioSource>> _soundSourceCollection;
    std::set<std::string> _justStarted, _notOverlappingPlayingSoundNames;
    std::set<const void*> _forceMuteMusicInflictors;
    const AudioClip* _wantedMusic = nullptr;
    std::string _wantedMusicName;
    std::map<std::string, float> _musicPlaces;  ///< where each piece goes on when it comes again, in seconds
    int _musicRequest = 0;  ///< a load that is slower than a later request comes to nothing
    std::shared_ptr<Timer> _musicFadeTimer, _ducking;
    const AudioClip* _nextVoice = nullptr;
    bool _isMusicLowered = false;
    float _musicUserModifier = 1, _sfxUserModifier = 1, _voiceUserModifier = 1;
};

}  // namespace vantrel
