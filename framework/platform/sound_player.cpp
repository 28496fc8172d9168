#include "framework/platform/sound_player.h"

#include <algorithm>

#include "engine/audio/mixer.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/running_services.h"
#include "framework/flow/timer_service.h"
#include "framework/platform/sound_service.h"

namespace vantrel {

namespace {

template <class T>
const T* At(const std::vector<T>& list, int index) {
    return index >= 0 && static_cast<size_t>(index) < list.size() ? &list[static_cast<size_t>(index)]
                                                                  : nullptr;
}

void StartMusic(const std::string& clip) {
    if (auto* service = RunningServices::Find<SoundService>()) service->LoadAndPlayMusic(clip);
}

}  // namespace

void SoundPlayer::PlaySound(int index) {
    const ClipData* sound = At(_audioClips, index);
    auto* service = RunningServices::Find<SoundService>();
    if (sound && service) service->LoadAndPlaySound(sound->Clip, sound->Delay);
}

void SoundPlayer::PlaySoundByName(const std::string& soundName) {
    const auto sound = std::ranges::find(_audioClips, soundName, &ClipData::Clip);
    if (sound != _audioClips.end()) PlaySound(static_cast<int>(sound - _audioClips.begin()));
}

int SoundPlayer::AnyFrom(int min) const {
    return min > ClipsAmount() ? -1 : Engine().decoration->Range(min, ClipsAmount() + 1);
}

void SoundPlayer::PlayRandomSound(int min) { PlaySound(AnyFrom(min)); }

void SoundPlayer::PlayMusic(int index) {
    if (const ClipData* sound = At(_audioClips, index)) StartMusic(sound->Clip);
}

void SoundPlayer::PlayRandomMusic(int min) { PlayMusic(AnyFrom(min)); }

void SoundPlayer::OnCreate() {
    for (size_t i = 0; i < _audioClips.size(); ++i) {
        if (_audioClips[i].PlayOnAwake && !_audioClips[i].PlayOnEnable) PlaySound(static_cast<int>(i));
    }
}

void SoundPlayer::OnEnable() {
    for (size_t i = 0; i < _audioClips.size(); ++i) {
        if (_audioClips[i].PlayOnEnable) PlaySound(static_cast<int>(i));
    }
}

void AudioSourcePlayer::PlaySound(int index) {
    const ClipData* sound = At(_audioClips, index);
    auto* service = RunningServices::Find<SoundService>();
    auto* content = RunningServices::Find<AssetBundlesService>();
    if (!sound || !service || !content || !service->GetAudioSwitchSettings().IsSoundOn) return;
    if (!_audioSource) _audioSource = service->AcquireSoundSource();
    const auto play = [self = Ref(this)](const ResultOf<const AudioClip*>& clip) {
        if (self && clip.Success()) self->Play(*clip.Data);
    };
    const auto load = [content, name = sound->Clip, play] { content->LoadSound(name, play); };
    if (sound->Delay <= 0) return load();
    _sfxDelayedTimer = RunningServices::Find<TimerService>()->StartTimer(
        sound->Delay, load, {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
}

void AudioSourcePlayer::Play(const AudioClip& clip) {
    if (_sfxDurationTimer) _sfxDurationTimer->UnpauseTimer();
    _audioSource->Play(&clip);
}

AudioSourcePlayer& AudioSourcePlayer::SetDuration(float seconds) {
    TimerService::StopTimer(_sfxDurationTimer);
    _sfxDurationTimer = RunningServices::Find<TimerService>()->StartTimer(
        seconds,
        [this] {
            _sfxDurationTimer = nullptr;
            if (_audioSource) _audioSource->Stop();
        },
        {.timeMode = TimerService::TimeMode::RealTime, .onTick = {}});
    _sfxDurationTimer->PauseTimer();
    return *this;
}

AudioSourcePlayer::~AudioSourcePlayer() {
    for (const auto& timer : {_sfxDurationTimer, _sfxDelayedTimer}) TimerService::StopTimer(timer);
}

void MusicPlayer::PlayMusic(int index) {
    if (const std::string* music = At(_musicClip, index)) PlayMusic(*music);
}

void MusicPlayer::PlayMusic(const std::string& clip) { StartMusic(clip); }

void MusicPlayer::OnCreate() {
    if (_playOnAwake && !_playOnEnable) PlayMusic(0);
}

void MusicPlayer::OnEnable() {
    if (_playOnEnable) PlayMusic(0);
}

}  // namespace vantrel
