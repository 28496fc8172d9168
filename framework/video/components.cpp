#include "framework/video/components.h"

namespace vantrel {

std::string BaseVideoPlayComponent::ChannelUniqueId() const {
    return IsUsedDefaultChannel() ? "default-prefab-channel-id" : _channelUniqueId;
}

BeginVideoPlayData BeginVideoPlayDataComponent::BuildData(const VideoPlayConfig& config) const {
    const bool isBlank = CustomFileExt.find_first_not_of(" \t\r\n") == std::string::npos;
    const QualityData& quality = CustomQualityData.IsConfigured ? CustomQualityData : config.QualityData;
    BeginVideoPlayData data{
        .ChannelUniqueId = ChannelUniqueId(),
        .Url = config.CdnUrl + "/" + FileName + "." + (isBlank ? config.FileExt : CustomFileExt),
        .Height = quality.Height,
        .Width = quality.Width,
        .Format = quality.Format,
        .VideoAspectRatio = quality.VideoAspectRatio};
    if (CustomMountData.IsConfigured) {
        data.Root = CustomMountData.Root;
        data.Image = CustomMountData.Image;
    }
    return data;
}

void AddVideoComponents(std::vector<const ComponentClass*>& classes) {
    classes.insert(classes.end(),
                   {&ClassOf<DefaultVideoPlayerPrefab>(), &ClassOf<BeginVideoPlayDataComponent>(),
                    &ClassOf<EndVideoPlayDataComponent>()});
}

}  // namespace vantrel
