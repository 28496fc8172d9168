#include "framework/platform/sound_service.h"

#include <algorithm>

#include "engine/audio/audio_clip.h"
#include "engine/audio/mixer.h"
#include "engine/storage/preferences.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/debugger.h"

namespace vantrel {

namespace {

constexpr std::string_view MusicSettingKey = "MusicEnabled", SoundSettingKey = "SoundEnabled",
                           VoiceSettingKey = "VoiceEnabled", GenderSettingKey = "VoiceMale",
                           MusicUserVolumeSaveKey = "musicUserVolume", SfxUserVolumeSaveKey = "sfxUserVolume",
                           VoiceUserVolumeSaveKey = "voiceUserVolume";

}  // namespace

void SoundService::Initialize() {
    _timerService = GetService<TimerService>();
    _musicSource = _mixer.CreateSource();
    _musicSource->SetLoop(true);
    _voiceSource = _mixer.CreateSource();
    for (int i = 0; i < Config()._initialSourcePoolSize; ++i)
        _soundSourceCollection.push_back(_mixer.CreateSource());
    _musicUserModifier = _preferences.GetFloat(MusicUserVolumeSaveKey, 1);
    _sfxUserModifier = _preferences.GetFloat(SfxUserVolumeSaveKey, 1);
    _voiceUserModifier = _preferences.GetFloat(VoiceUserVolumeSaveKey, 1);
    _voiceSource->SetVolume(Config().VoiceVolume * _voiceUserModifier);
    CheckMutedAudio();
}

AudioSwitchSettings SoundService::GetAudioSwitchSettings() const {
    const auto isOn = [this](std::string_view key) { return _preferences.GetInt(key, 1) == 1; };
    return {isOn(MusicSettingKey), isOn(SoundSettingKey), isOn(VoiceSettingKey), isOn(GenderSettingKey)};
}

void SoundService::SetSwitch(std::string_view key, bool isOn) {
    _preferences.SetInt(key, isOn ? 1 : 0);
    _preferences.Save();
    CheckMutedAudio();
}

void SoundService::CheckMutedAudio() {
    if (!_musicSource) return;
    const AudioSwitchSettings switches = GetAudioSwitchSettings();
    _musicSource->SetMute(!switches.IsMusicOn || !_forceMuteMusicInflictors.empty());
    _voiceSource->SetMute(!switches.IsVoiceOn);
    for (const auto& source : _soundSourceCollection) source->SetMute(!switches.IsSoundOn);
}

void SoundService::SetMusicEnabled(bool isEnabled) { SetSwitch(MusicSettingKey, isEnabled); }
void SoundService::SetSoundEnabled(bool isEnabled) { SetSwitch(SoundSettingKey, isEnabled); }
void SoundService::SetVoiceEnabled(bool isEnabled) { SetSwitch(VoiceSettingKey, isEnabled); }
void SoundService::SetVoiceGender(bool isMale) { SetSwitch(GenderSettingKey, isMale); }

void SoundService::SetForceMuteMusic(const void* inflictor, bool isMuted) {
    if (isMuted) {
        _forceMuteMusicInflictors.insert(inflictor);
    } else {
        _forceMuteMusicInflictors.erase(inflictor);
    }
    CheckMutedAudio();
}

const std::string& SoundService::DefaultButtonClickSound() const {
    static const std::string none;
    return GetConfig() ? GetConfig()->DefaultButtonClickSound : none;
}

std::shared_ptr<AudioSource> SoundService::AcquireSoundSource() {
    // A source is busy while it plays or somebody else holds it.
    const auto free = std::ranges::find_if(_soundSourceCollection, [](const auto& source) {
        return !source->IsPlaying() && source.use_count() == 1;
    });
    const auto source = free != _soundSourceCollection.end()
                            ? *free
                            : _soundSourceCollection.emplace_back(_mixer.CreateSource());
    source->SetMute(!IsInitialized() || !GetAudioSwitchSettings().IsSoundOn);
    source->SetVolume(_sfxUserModifier * Config().SfxVolume);
    source->SetPitch(1);  // whatever it played before
    return source;
}

void SoundService::PlaySoundClip(const AudioClip* clip, const SoundSettings& settings, float delay,
                                 bool overlap) {
    if (!_timerService || !clip) return;
    _timerService->StartTimer(delay, [this, clip, settings, overlap] {
        if (_timerService && GetAudioSwitchSettings().IsSoundOn) PlaySound(*clip, settings, overlap);
    });
}

void SoundService::LoadAndPlaySound(const std::string& name, float delay, bool overlap,
                                    const SoundSettings& settings) {
    if (!_timerService || name.empty()) return;
    _timerService->StartTimer(delay, [=, this] {
        if (!_timerService || !GetAudioSwitchSettings().IsSoundOn) return;
        LoadSoundClip(name, [=, this](const AudioClip& clip) { PlaySound(clip, settings, overlap); });
    });
}

void SoundService::PlaySound(const AudioClip& clip, const SoundSettings& settings, bool overlap) {
    const std::string& name = clip.Name();
    if (!overlap && _notOverlappingPlayingSoundNames.contains(name)) return;
    if (!_justStarted.insert(name).second) return;
    if (!overlap) _notOverlappingPlayingSoundNames.insert(name);
    _timerService->StartTimer(Config().SfxAvoidDuplicationTime, [this, name] { _justStarted.erase(name); });

    const auto source = AcquireSoundSource();
    source->SetVolume(_sfxUserModifier * settings.Volume * Config().SfxVolume);
    source->SetPitch(settings.Pitch);
    source->SetPriority(settings.Priority);
    source->Play(&clip, [this, name, overlap] {
        if (!overlap) _notOverlappingPlayingSoundNames.erase(name);
    });
}

void SoundService::LoadSoundClip(const std::string& name, std::function<void(const AudioClip&)> play,
                                 std::function<void()> fail) {
    auto* content = GetService<AssetBundlesService>();
    if (!content) return;
    content->LoadSound(name, [this, name, play = std::move(play),
                              fail = std::move(fail)](const ResultOf<const AudioClip*>& clip) {
        if (clip.Success()) return _timerService ? play(*clip.Data) : void();
        Debugger::LogError("Could not load sound: " + name);
        if (fail) fail();
    });
}

std::string SoundService::GetCurrentMusicClip() const {
    return _musicSource && _musicSource->Clip() ? _musicSource->Clip()->Name() : "";
}

void SoundService::LoadAndPlayMusic(const std::string& name) {
    if (!_timerService || name.empty()) return;
    const int request = ++_musicRequest;
    _wantedMusicName = name;
    LoadSoundClip(
        name,
        [this, request](const AudioClip& clip) {
            if (request == _musicRequest) PlayMusic(&clip);
        },
        // What plays goes on, and whoever interrupts it must know what to bring back.
        [this, request] {
            if (request == _musicRequest) _wantedMusicName = _wantedMusic ? _wantedMusic->Name() : "";
        });
}

void SoundService::PlayMusic(const AudioClip* clip) {
    if (!_timerService || !clip) return;
    ++_musicRequest;
    _wantedMusicName = clip->Name();
    if (clip == _wantedMusic) return;
    _wantedMusic = clip;
    ChangeTrack();
}

void SoundService::StopMusic() {
    if (!_timerService) return;
    ++_musicRequest;
    _wantedMusicName.clear();
    _wantedMusic = nullptr;
    if (_musicSource->IsPlaying())
        FadeToVolume(0, Config().MusicFadeOutDuration, [this] {
            KeepMusicPlace();
            _musicSource->Stop();
        });
}

void SoundService::KeepMusicPlace() {
    if (const AudioClip* clip = _musicSource->Clip())
        _musicPlaces[clip->Name()] = _musicSource->PlaybackTime();
}

void SoundService::ChangeTrack() {
    const auto begin = [this] {
        if (_musicSource->Clip() != _wantedMusic || !_musicSource->IsPlaying()) {
            KeepMusicPlace();
            _musicSource->SetVolume(0);
            _musicSource->Play(_wantedMusic, {}, _musicPlaces[_wantedMusic->Name()]);
        }
        FadeToVolume(MusicTarget(), Config().MusicFadeInDuration);
    };
    if (!_musicSource->IsPlaying() || _musicSource->Clip() == _wantedMusic) {
        begin();
    } else {
        FadeToVolume(0, Config().MusicFadeOutDuration, begin);
    }
}

float SoundService::MusicTarget() const {
    return (_isMusicLowered ? Config().MusicVolumeLowered : Config().MusicVolume) * _musicUserModifier;
}

void SoundService::FadeToVolume(float volume, float seconds, std::function<void()> onEnd) {
    TimerService::StopTimer(_musicFadeTimer);
    const float from = _musicSource->Volume();
    const auto end = [this, volume, onEnd] {
        _musicSource->SetVolume(volume);
        if (onEnd) onEnd();
    };
    _musicFadeTimer = _timerService->StartTimer(
        seconds, end, {.onTick = [this, from, volume, seconds](float left) {
            _musicSource->SetVolume(volume + (from - volume) * std::max(left, 0.0f) / seconds);
        }});
}

void SoundService::ApplyMusicVolume(float seconds) {
    // Music that is fading out for the next piece goes on doing so; the next piece starts with the new
    // volume.
    if (_musicSource->Clip() == _wantedMusic) FadeToVolume(MusicTarget(), seconds);
}

void SoundService::ChangeMusicVolume(float volume, float fadeTime) {
    if (!_timerService) return;
    _musicUserModifier = volume;
    ApplyMusicVolume(fadeTime);
    _preferences.SetFloat(MusicUserVolumeSaveKey, volume);
}

void SoundService::ChangeSfxVolume(float volume) {
    _sfxUserModifier = volume;
    _preferences.SetFloat(SfxUserVolumeSaveKey, volume);
}

void SoundService::ChangeVoiceVolume(float volume) {
    if (!_timerService) return;
    _voiceUserModifier = volume;
    _voiceSource->SetVolume(Config().VoiceVolume * volume);
    _preferences.SetFloat(VoiceUserVolumeSaveKey, volume);
}

void SoundService::SetLoweredMusicMode(bool isEnabled, float fadeDuration) {
    if (!_timerService) return;
    _isMusicLowered = isEnabled;
    ApplyMusicVolume(fadeDuration);
}

void SoundService::DuckMusic(float seconds) {
    constexpr float stepBackTime = 0.3f, returnTime = 1.2f;
    if (!_timerService || (_ducking && _ducking->IsActive() && _ducking->SecondsLeft() > seconds)) return;
    TimerService::StopTimer(_ducking);
    SetLoweredMusicMode(true, stepBackTime);
    _ducking = _timerService->StartTimer(seconds, [this] { SetLoweredMusicMode(false, returnTime); });
}

void SoundService::LoadAndPlayVoice(const std::string& name) {
    if (!_timerService || !GetAudioSwitchSettings().IsVoiceOn) return;
    const std::string gender = GetAudioSwitchSettings().IsVoiceMale ? "male" : "female";
    LoadSoundClip(gender + name, [this](const AudioClip& clip) { PlayVoice(&clip); });
}

void SoundService::PlayVoice(const AudioClip* clip) {
    if (!_timerService || !clip || !GetAudioSwitchSettings().IsVoiceOn) return;
    if (_voiceSource->IsPlaying()) {
        _nextVoice = clip;
        return;
    }
    _voiceSource->Play(clip, [this] {
        if (const AudioClip* next = std::exchange(_nextVoice, nullptr)) PlayVoice(next);
    });
}

void SoundService::Dispose() {
    TimerService::StopTimer(_musicFadeTimer);
    TimerService::StopTimer(_ducking);
    _timerService = nullptr;
    _musicSource = _voiceSource = nullptr;
    _soundSourceCollection.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
