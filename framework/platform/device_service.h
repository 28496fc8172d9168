#pragma once

#include <memory>
#include <string>

#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

class AdvertisingInfo;
class Camera;
class Clock;
class Device;
class Preferences;

enum class PlatformType { All = 0, Android = 1, WebGL = 2, iOS = 3, Unknown = 4 };
BOOST_DESCRIBE_ENUM(PlatformType, All, Android, WebGL, iOS, Unknown)
/// The shop that the game came from.
enum class PlatformAppType { Unknown = 0, Android = 1, Amazon = 2, iOS = 3, Facebook = 4, Webapp = 5 };
BOOST_DESCRIBE_ENUM(PlatformAppType, Unknown, Android, Amazon, iOS, Facebook, Webapp)

/// The kind of device, by the screen that the game fills.
enum class DeviceType { Desktop = 0, Smartphone = 1, Tablet = 2 };

struct DeviceServiceConfig : BaseCommonServiceConfig {
    bool BlockScreenSleep = true;
    std::string playMarketLink, amazonMarketLink;
    /// What happens when memory runs short. The server's flags can ask for both too.
    bool SendLowMemory = false, UnloadUnusedAssetsAfterLowMemory = false;
};
BOOST_DESCRIBE_STRUCT(DeviceServiceConfig, (BaseCommonServiceConfig),
                      (BlockScreenSleep, playMarketLink, amazonMarketLink, SendLowMemory,
                       UnloadUnusedAssetsAfterLowMemory))

struct AndroidBaseConfig : BaseServiceConfig {
    bool IsAmazon = false;
};
BOOST_DESCRIBE_STRUCT(AndroidBaseConfig, (BaseServiceConfig), (IsAmazon))

/// What the game and its servers want to know about the device and this installation.
class DeviceService : public ConfiguredService<DeviceServiceConfig> {
public:
    DeviceService(Device& device, Preferences& preferences, const Clock& clock, std::string appSeed,
                  const Camera* camera = nullptr);
    ~DeviceService() override;

    const std::string& AppSeed() const { return _appSeed; }  ///< one for each launch
    PlatformType CurrentPlatform() const { return PlatformType::Android; }
    PlatformAppType GetPlatformType() const;
    std::string ClientVersion() const;  ///< as one number
    /// Whether this is the first run after the installation.
    bool ProbablyNew() const { return _probablyNew; }
    /// The id of this installation, made once. It is known before the service is initialised.
    std::string GetLocalPlayerID();

    bool IsTablet() const;
    DeviceType GetDeviceType() const { return IsTablet() ? DeviceType::Tablet : DeviceType::Smartphone; }

    /// The device's identifier for advertisers. None before the service is initialised.
    AdvertisingInfo* GetAdvertisingInfo() const { return _advertisingInfo.get(); }
    void OpenAppStore(Done callback);
    /// Opens the store's own question for stars, over the game. Here there is only a line in the log.
    void OpenRateUsDialog();

    Device& GetDevice() const { return _device; }

protected:
    void Initialize() override;

private:
    void MakeRoom();
    std::string DescribeMemory() const;

    Device& _device;
    Preferences& _preferences;
    const Clock& _clock;
    const std::string _appSeed;
    const Camera* const _camera;
    std::unique_ptr<AdvertisingInfo> _advertisingInfo;
    std::string _localPlayerID;
    bool _probablyNew = false;
};

/// A random identifier: 36 characters with hyphens.
std::string NewGuid();

}  // namespace vantrel
