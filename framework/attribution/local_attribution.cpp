#include "framework/attribution/local_attribution.h"

#include "engine/base/thread_injector.h"
#include "engine/device/device.h"
#include "engine/device/link_value.h"
#include "engine/storage/preferences.h"
#include "framework/net/http_service.h"
#include "framework/platform/device_service.h"

namespace vantrel {

namespace {

constexpr char DeviceIdKey[] = "attribution_device_id", FirstLinkKey[] = "attribution_first_link";

}  // namespace

template <class TEvent, class TAnswer>
void LocalAttribution::Answer(TEvent IAttributionSdk::*event, TAnswer answer) {
    _frames.Execute([self = Ref(this), event, answer = std::move(answer)] {
        if (self) ((*self).*event).Raise(answer);
    });
}

void LocalAttribution::Start(const AppsFlyerConfig& config) {
    _inviteLinkId = config.InviteLinkId;
    const std::string& link = _device.LaunchUrl();
    const bool isFirstLaunch = DeviceId().empty();
    if (isFirstLaunch) {
        _preferences.SetText(DeviceIdKey, NewGuid());
        _preferences.SetText(FirstLinkKey, link);
        _preferences.Save();
    }
    const std::string firstLink = _preferences.GetText(FirstLinkKey);
    Value::Map origin{{"af_status", firstLink.empty() ? "Organic" : "Non-organic"},
                      {"is_first_launch", isFirstLaunch}};
    if (std::string value = LinkValue(firstLink, DeepLinkValue); !value.empty())
        origin.emplace_back(DeepLinkValue, std::move(value));
    Answer(&LocalAttribution::OnConversionData, ResultOf(std::move(origin)));
    if (!link.empty()) Follow(link);
    _links = _device.OnLaunchUrl.Add([this](const std::string& next) { Follow(next); });
}

std::string LocalAttribution::DeviceId() const { return _preferences.GetText(DeviceIdKey); }

void LocalAttribution::Follow(const std::string& link) {
    Value::Map values;
    for (auto& [name, value] : QueryValues(link)) values.emplace_back(name, std::move(value));
    const DeepLinkStatus status = values.empty() ? DeepLinkStatus::NOT_FOUND : DeepLinkStatus::FOUND;
    Answer(&LocalAttribution::OnAppOpenAttribution, ResultOf(values));
    Answer(&LocalAttribution::OnDeepLinkReceivedEvent,
           DeepLinkEventArgs{.status = status, .deepLink = std::move(values)});
}

void LocalAttribution::GenerateInviteLink(const std::map<std::string, std::string>& parameters) {
    Answer(&LocalAttribution::OnInviteLinkGenerated,
           _inviteLinkId.empty() ? ResultOf<std::string>::Failure("there is nothing to make links from")
                                 : ResultOf(WithQuery(std::string(GameScheme) + _inviteLinkId, parameters)));
}

}  // namespace vantrel
