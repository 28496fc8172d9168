#pragma once

#include <vector>

#include "framework/video/video_data.h"

namespace vantrel {

/// The view in which a video is shown that brings no place of its own.
class DefaultVideoPlayerPrefab : public Component {
public:
    Ref<vantrel::Image> Image;

private:
    BOOST_DESCRIBE_CLASS(DefaultVideoPlayerPrefab, (Component), (Image), (), ())
};

/// What a view says about a video. By itself it plays nothing: somebody hands it to the `VideoPlayService`.
class BaseVideoPlayComponent : public Component {
public:
    std::string ChannelUniqueId() const;
    bool IsUsedDefaultChannel() const { return _channelUniqueId.empty(); }

private:
    std::string _channelUniqueId;

    BOOST_DESCRIBE_CLASS(BaseVideoPlayComponent, (Component), (), (), (_channelUniqueId))
};

class BeginVideoPlayDataComponent : public BaseVideoPlayComponent {
public:
    std::string FileName;       ///< without the extension
    std::string CustomFileExt;  ///< in place of the configured one
    QualityData CustomQualityData;
    MountData CustomMountData;

    /// All that it takes to play the video. Without a mount of its own, image and root stay open.
    BeginVideoPlayData BuildData(const VideoPlayConfig& config) const;

private:
    BOOST_DESCRIBE_CLASS(BeginVideoPlayDataComponent, (BaseVideoPlayComponent),
                         (FileName, CustomFileExt, CustomQualityData, CustomMountData), (), ())
};

class EndVideoPlayDataComponent : public BaseVideoPlayComponent {
    BOOST_DESCRIBE_CLASS(EndVideoPlayDataComponent, (BaseVideoPlayComponent), (), (), ())
};

void AddVideoComponents(std::vector<const ComponentClass*>& classes);

}  // namespace vantrel
