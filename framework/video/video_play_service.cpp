/*
 * Keeps a map from a channel's name to its video and turns view components into the data that
 * opens or closes one. Opening checks the name and the sound service, lets the data fill in a
 * missing place, and only then builds the channel and passes its events on to the service's own.
 * Closing takes the channel out of the map, disposes it and runs the follow-up that the data
 * carries. Refusals and playback errors meet in one function that logs and raises them.
 */
#include "framework/video/video_play_service.h"

#include "engine/scene/scene.h"
#include "engine/views/view_files.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/platform/sound_service.h"

namespace vantrel {

VideoPlayService::VideoPlayService(ViewFiles& views, Scene& scene, std::string storage)
    : _views(views), _scene(scene), _storage(std::move(storage)) {}

VideoPlayService::~VideoPlayService() = default;

void VideoPlayService::Initialize() {
    Listen(GetService<MonoService>()->OnApplicationPauseEvent, [this](bool isPaused) {
        for (const auto& [id, channel] : _channels) channel->SetHidden(isPaused);
    });
}

// Read at the first call and kept from then on; default settings stand in when no configuration is
// found.
const VideoPlayConfig& VideoPlayService::Config() {
    if (!_config) {
        const auto* config = Configs() ? Configs()->GetConfig<VideoPlayConfig>() : nullptr;
        _config = config ? *config : VideoPlayConfig();
        if (!_storage.empty()) _config->CdnUrl = _storage;
    }
    return *_config;
}

BeginVideoPlayData VideoPlayService::BuildBeginVideoPlayData(const BeginVideoPlayDataComponent& component) {
    BeginVideoPlayData data = component.BuildData(Config());
    if (!component.CustomMountData.IsConfigured)
        data.PrepareToPlayVideo = [this](BeginVideoPlayData& open) { BuildDefaultVideoPrefab(open); };
    return data;
}

EndVideoPlayData VideoPlayService::BuildEndVideoPlayData(const EndVideoPlayDataComponent& component) {
    EndVideoPlayData data{component.ChannelUniqueId(), {}};
    // Only the default channel takes the built view down with it; closing another one leaves that
    // view alone.
    if (component.IsUsedDefaultChannel()) data.OnAfterDispose = [this] { DestroyDefaultVideoPrefab(); };
    return data;
}

void VideoPlayService::BuildDefaultVideoPrefab(BeginVideoPlayData& data) {
    Debugger::Assert("There is a default video player already", !_builtPrefab);
    DestroyDefaultVideoPrefab();
    SceneObject* built = _views.Create(_scene, Config()._defaultPrefab, nullptr);
    const auto* prefab = built ? built->Get<DefaultVideoPlayerPrefab>() : nullptr;
    // If nothing could be built, Root stays empty and CreateVideoChannel refuses the request.
    _builtPrefab = data.Root = built;
    if (prefab) data.Image = prefab->Image;
}

void VideoPlayService::DestroyDefaultVideoPrefab() {
    if (_builtPrefab) _builtPrefab->Destroy();
    _builtPrefab = nullptr;
}

void VideoPlayService::CreateVideoChannel(BeginVideoPlayData data, const Done& onComplete) {
    const std::string refusal = "can't create new channel " + data.ChannelUniqueId;
    if (GetChannel(data.ChannelUniqueId)) return Refuse(refusal + " - it already exists", onComplete);
    auto* sound = GetService<SoundService>();
    if (!sound) return Refuse(refusal + " - the service does not run", onComplete);
    // Runs after the name check: a second request for the default channel is turned away before it
    // could destroy the view that the first one shows.
    if (data.PrepareToPlayVideo) data.PrepareToPlayVideo(data);
    if (!data.Root || !data.Image) return Refuse(refusal + " - there is no image for it", onComplete);

    auto& channel = _channels[data.ChannelUniqueId] = std::make_shared<VideoChannel>(data, *sound);
    channel->Listen(channel->OnLoopPointReached,
                    [this](VideoChannel* ended) { OnLoopPointReached.Raise(ended); });
    channel->Listen(channel->OnError, [this](VideoChannel* broken, const std::string& report) {
        OnErrorInner(broken, report);
    });
    Report(onComplete);
}

void VideoPlayService::DisposeVideoChannel(const EndVideoPlayData& data, const Done& onComplete) {
    // Taken out before Dispose, so GetChannel no longer finds the name while the channel closes.
    // The extracted node keeps the channel alive until this function returns.
    const auto found = _channels.extract(data.ChannelUniqueId);
    if (!found)
        return Refuse("can't dispose channel " + data.ChannelUniqueId + " - it doesn't exist", onComplete);
    found.mapped()->Dispose();
    if (data.OnAfterDispose) data.OnAfterDispose();
    Report(onComplete);
}

VideoChannel* VideoPlayService::GetChannel(const std::string& channelUniqueId) const {
    const auto found = _channels.find(channelUniqueId);
    return found == _channels.end() ? nullptr : found->second.get();
}

void VideoPlayService::Refuse(const std::string& report, const Done& onComplete) {
    // Listeners of OnError hear of a refusal before the caller's onComplete does.
    OnErrorInner(nullptr, report);
    Report(onComplete, Result::Failure(report));
}

void VideoPlayService::OnErrorInner(VideoChannel* channel, const std::string& report) {
    Debugger::LogError("VideoChannel error: " + report);
    OnError.Raise(channel, report);
}

void VideoPlayService::Dispose() {
    for (const auto& [id, channel] : _channels) channel->Dispose();
    _channels.clear();
    BaseService::Dispose();
}

}  // namespace vantrel
