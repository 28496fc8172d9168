#pragma once

#include <functional>
#include <string>

#include "engine/scene/links.h"
#include "engine/ui/image.h"
#include "engine/video/video_player.h"
#include "framework/core/config.h"

namespace vantrel {

enum class RenderTextureFormat { RGB565, ARGB32 };
BOOST_DESCRIBE_ENUM(RenderTextureFormat, RGB565, ARGB32)

/// How large and how fine a video becomes.
struct QualityData {
    bool IsConfigured = false;
    int Height = 720, Width = 1280;
    RenderTextureFormat Format = RenderTextureFormat::RGB565;
    vantrel::VideoAspectRatio VideoAspectRatio = vantrel::VideoAspectRatio::FitOutside;
};
BOOST_DESCRIBE_STRUCT(QualityData, (), (IsConfigured, Height, Width, Format, VideoAspectRatio))

struct VideoPlayConfig : BaseCommonServiceConfig {
    std::string CdnUrl;  ///< where the videos lie
    std::string FileExt = "mp4";
    std::string _defaultPrefab;  ///< the view for videos that bring no place of their own
    vantrel::QualityData QualityData;
};
BOOST_DESCRIBE_STRUCT(VideoPlayConfig, (BaseCommonServiceConfig),
                      (CdnUrl, FileExt, _defaultPrefab, QualityData))

/// Where a video is shown: the player lives on the root, the image shows it.
struct MountData {
    bool IsConfigured = false;
    Ref<SceneObject> Root;
    Ref<vantrel::Image> Image;
};
BOOST_DESCRIBE_STRUCT(MountData, (), (IsConfigured, Root, Image))

/// All that it takes to play a video.
struct BeginVideoPlayData {
    std::string ChannelUniqueId, Url;
    Ref<SceneObject> Root;
    Ref<vantrel::Image> Image;
    int Height = 0, Width = 0;
    RenderTextureFormat Format = RenderTextureFormat::RGB565;
    vantrel::VideoAspectRatio VideoAspectRatio = vantrel::VideoAspectRatio::FitOutside;
    std::function<void(BeginVideoPlayData&)> PrepareToPlayVideo;  ///< fills in what is still open
};

struct EndVideoPlayData {
    std::string ChannelUniqueId;
    std::function<void()> OnAfterDispose;
};

}  // namespace vantrel
