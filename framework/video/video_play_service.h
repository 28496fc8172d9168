#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "framework/core/base_service.h"
#include "framework/core/result.h"
#include "framework/video/components.h"
#include "framework/video/video_channel.h"

namespace vantrel {

class Scene;
class ViewFiles;

/// Shows videos from the server, each in a channel with a name. A view describes them with its begin and end
/// components:
///
///     service.CreateVideoChannel(service.BuildBeginVideoPlayData(begin));
///     service.GetChannel("intro")->Pause();
///     service.DisposeVideoChannel(service.BuildEndVideoPlayData(end));
///
/// Without a place of its own a video gets the configured view, which goes with the default channel.
class VideoPlayService : public BaseService {
public:
    /// `storage` replaces the configured address of the videos, for this run.
    VideoPlayService(ViewFiles& views, Scene& scene, std::string storage = {});
    ~VideoPlayService() override;

    Event<VideoChannel*, const std::string&> OnError;  ///< without a channel when there is none
    Event<VideoChannel*> OnLoopPointReached;

    BeginVideoPlayData BuildBeginVideoPlayData(const BeginVideoPlayDataComponent& component);
    EndVideoPlayData BuildEndVideoPlayData(const EndVideoPlayDataComponent& component);
    void CreateVideoChannel(BeginVideoPlayData data, const Done& onComplete = {});
    void DisposeVideoChannel(const EndVideoPlayData& data, const Done& onComplete = {});
    /// The channel of that name, none without one. It ends when it is disposed: keep a `Ref`.
    VideoChannel* GetChannel(const std::string& channelUniqueId) const;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    const VideoPlayConfig& Config();
    void BuildDefaultVideoPrefab(BeginVideoPlayData& data);
    void DestroyDefaultVideoPrefab();
    void Refuse(const std::string& report, const Done& onComplete);
    void OnErrorInner(VideoChannel* channel, const std::string& report);

    ViewFiles& _views;
    Scene& _scene;
    const std::string _storage;
    std::optional<VideoPlayConfig> _config;
    Ref<SceneObject> _builtPrefab;
    std::map<std::string, std::shared_ptr<VideoChannel>> _channels;
};

}  // namespace vantrel
