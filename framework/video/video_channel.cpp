#include "framework/video/video_channel.h"

#include <algorithm>

#include "engine/audio/mixer.h"
#include "framework/net/network_utils.h"
#include "framework/platform/sound_service.h"
#include "framework/video/video_data.h"

namespace vantrel {

VideoChannel::VideoChannel(const BeginVideoPlayData& data, SoundService& sound)
    : ChannelUniqueId(data.ChannelUniqueId),
      _soundService(sound),
      _audio(sound.AcquireSoundSource()),
      _video(data.Root->Add<VideoPlayer>()) {
    constexpr int MostPixels = 4096;
    _video->ShowOn(
        *data.Image,
        {.size = {std::clamp(data.Width, 1, MostPixels), std::clamp(data.Height, 1, MostPixels)},
         .format = data.Format == RenderTextureFormat::RGB565 ? PixelFormat::Rgb565 : PixelFormat::Rgba,
         .aspectRatio = data.VideoAspectRatio});
    _video->SetSound(_audio);
    Listen(_video->OnSeekCompleted, [this] { Play(); });
    Listen(_video->OnLoopPointReached, [this] {
        const auto kept = shared_from_this();
        OnLoopPointReached.Raise(this);
    });
    Listen(_video->OnError, [this](const std::string& report) {
        _video->Pause();
        MuteMusic(false);
        const auto kept = shared_from_this();
        OnError.Raise(this, report);
    });
    SetVolume(1);
    MuteMusic(true);
    if (NetworkUtils::IsSecure(data.Url))
        _video->Load(data.Url);
    else
        _video->Fail("videos come by https only, not from " + data.Url);
}

void VideoChannel::Dispose() {
    if (IsGone()) return;
    StopListening();
    SetVolume(1);  // others play on the same source after us
    if (_video) {
        _video->Close();
        _video->Object().Remove(*_video);
        _video = nullptr;
    }
    MuteMusic(false);
    MarkGone();
}

void VideoChannel::MuteMusic(bool isMuted) { _soundService.SetForceMuteMusic(this, isMuted); }

float VideoChannel::Volume() const { return _audio->Volume(); }
void VideoChannel::SetVolume(float volume) { _audio->SetVolume(volume); }

void VideoChannel::Play() {
    if (!_video || _video->IsPlaying()) return;
    _video->Play();
    MuteMusic(true);
}

void VideoChannel::Pause() {
    if (!_video || !_video->IsPlaying()) return;
    _video->Pause();
    MuteMusic(false);
}

void VideoChannel::Resume() {
    if (_video && _video->IsPaused()) Play();
}

void VideoChannel::Stop() {
    if (!_video || !(_video->IsPlaying() || _video->IsPaused())) return;
    _video->Stop();
    MuteMusic(false);
}

void VideoChannel::SetHidden(bool isHidden) {
    if (_video) _video->SetEnabled(!isHidden);
}

void VideoChannel::Rewind(float factor) {
    if (!_video) return;
    MuteMusic(true);
    if (_video->IsPlaying()) _video->Pause();
    _video->SetTime(_video->Length() * factor);
}

}  // namespace vantrel
