#pragma once

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class Camera;
class Clock;
class Device;
class Preferences;

enum class PlatformType { All = 0, Android = 1, WebGL = 2, iOS = 3, Unknown = 4 };
BOOST_DESCRIBE_ENUM(PlatformType, All, Android, WebGL, iOS, Unknown)
/// The shop that the game came from.
enum class PlatformAppType { Unknown = 0, Android = 1, Amazon = 2, iOS = 3, Facebook = 4, Webapp = 5 };
BOOST_DESCRIBE_ENUM(PlatformAppType, Unknown, Android, Amazon, iOS, Facebook, Webapp)

struct DeviceServiceConfig : BaseCommonServiceConfig {
    bool BlockScreenSleep = true;
    std::string playMarketLink, amazonMarketLink;
    bool SendLowMemory = false;
};
BOOST_DESCRIBE_STRUCT(DeviceServiceConfig, (BaseCommonServiceConfig),
                      (BlockScreenSleep, playMarketLink, amazonMarketLink, SendLowMemory))

struct AndroidBaseConfig : BaseServiceConfig {
    bool IsAmazon = false;
};
BOOST_DESCRIBE_STRUCT(AndroidBaseConfig, (BaseServiceConfig), (IsAmazon))

/// What the game and its servers want to know about the device and this installation.
class DeviceService : public ConfiguredService<DeviceServiceConfig> {
public:
    DeviceService(Device& device, Preferences& preferences, const Clock& clock, std::string appSeed);

    const std::string& AppSeed() const { return _appSeed; }  ///< one for each launch
    PlatformType CurrentPlatform() const { return PlatformType::Android; }
    PlatformAppType GetPlatformType() const;
    std::string ClientVersion() const;  ///< as one number
    /// Only in the first run after the installation.
    bool ProbablyNew() const { return _probablyNew; }
    /// Made once for each installation; known before the service is initialised.
    std::string GetLocalPlayerID();

    /// Always succeeds, in a later frame; there is no such identifier here, so it is empty.
    void RequestAdvertisingIdentifier(std::function<void(const ResultOf<std::string>&)> callback);
    void OpenAppStore(Done callback);

    Device& GetDevice() const { return _device; }

    void Dispose() override;

protected:
    void Initialize() override;

private:
    Device& _device;
    Preferences& _preferences;
    const Clock& _clock;
    const std::string _appSeed;
    std::string _localPlayerID;
    bool _probablyNew = false;
    Subscription _lowMemory;
};

/// A random identifier: 36 characters with hyphens.
std::string NewGuid();

}  // namespace vantrel
