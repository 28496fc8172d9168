#include "game/ground/analytics/marketing_analytics_service.h"

#include "engine/device/device.h"
#include "engine/records/json.h"
#include "framework/core/debugger.h"
#include "framework/platform/device_service.h"

namespace vantrel {

void MarketingAnalyticsService::SendEvent(MarketingAnalyticsEvent name,
                                          std::map<std::string, std::string> parameters) {
    if (const auto* device = GetService<DeviceService>()) {
        parameters["app_version"] = device->GetDevice().ApplicationVersion();
    }
    Debugger::Log("[Marketing] " + std::string(NameOf(name)), ToJson(parameters));
}

}  // namespace vantrel
