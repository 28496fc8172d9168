#include "framework/analytics/analytic_app_launched_event_handler.h"

#include "engine/base/clock.h"
#include "engine/records/value.h"
#include "framework/core/enum_names.h"
#include "framework/flow/mono_service.h"
#include "framework/net/http_service.h"
#include "framework/platform/device_service.h"

namespace vantrel {

namespace {

struct AppLaunchData {
    std::string local_player_id, fbuid, platform_type, app_seed;
    int64_t timestamp = 0;
};
BOOST_DESCRIBE_STRUCT(AppLaunchData, (), (local_player_id, fbuid, platform_type, app_seed, timestamp))

}  // namespace

void AnalyticAppLaunchedEventHandler::Initialize() {
    std::string address = Config().ServerUrl;
    constexpr std::string_view place = "{server}";
    if (const size_t at = address.find(place); at != std::string::npos)
        address.replace(at, place.size(), _server);
    if (address.empty()) return;

    auto& device = *GetService<DeviceService>();
    const UtcTime now = GetService<MonoService>()->GetClock().UtcNow();
    const AppLaunchData data{.local_player_id = device.GetLocalPlayerID(),
                             .fbuid = _fbuid,
                             .platform_type = std::string(EnumName(device.GetPlatformType())),
                             .app_seed = device.AppSeed(),
                             .timestamp = now.time_since_epoch().count()};
    auto* http = GetService<HTTPService>();
    HTTPOptions once{
        .requestConfig = http->GetBasicConfig(), .queryData = {}, .priority = {}, .progressCallback = {}};
    once.requestConfig->RetryCount = 0;
    once.requestConfig->PrintError = false;  // the server may answer whatever it likes
    once.requestConfig->Headers["Content-Type"] = "application/json";
    http->Post<AppLaunchData, Value>(address, data, {}, std::move(once));
}

}  // namespace vantrel
