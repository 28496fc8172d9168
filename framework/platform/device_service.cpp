#include "framework/platform/device_service.h"

#include <malloc.h>

#include <random>

#include "engine/base/clock.h"
#include "engine/device/device.h"
#include "engine/device/machine.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/storage/preferences.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/client_version_utils.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/mono_service.h"
#include "framework/flow/time_utils.h"
#include "framework/flow/timer_formatter.h"
#include "framework/flow/timer_service.h"
#include "framework/platform/advertising_info.h"

namespace vantrel {

namespace {

constexpr std::string_view PROBABLY_NEW_KEY = "probably_new", LOCAL_PLAYER_ID = "local_player_ID_v2";

}  // namespace

std::string NewGuid() {
    static std::random_device chance;  // identifiers are no part of the game's own chance
    std::string guid;
    for (const int length : {8, 4, 4, 4, 12}) {
        if (!guid.empty()) guid += '-';
        for (int i = 0; i < length; ++i) guid += "0123456789abcdef"[chance() & 15];
    }
    guid[14] = '4';  // a random one
    guid[19] = "89ab"[static_cast<size_t>(guid[19]) & 3];
    return guid;
}

DeviceService::DeviceService(Device& device, Preferences& preferences, const Clock& clock,
                             std::string appSeed, const Camera* camera)
    : _device(device),
      _preferences(preferences),
      _clock(clock),
      _appSeed(std::move(appSeed)),
      _camera(camera) {}

DeviceService::~DeviceService() = default;

void DeviceService::Initialize() {
    _probablyNew = _preferences.GetInt(PROBABLY_NEW_KEY) == 0;
    if (_probablyNew) {
        _preferences.SetInt(PROBABLY_NEW_KEY, 1);
        _preferences.Save();
    }
    GetLocalPlayerID();
    // A game that nobody can see must not keep the screen from going dark.
    const auto onHidden = [this](bool isHidden) {
        _device.KeepAwake(Config().BlockScreenSleep && !isHidden);
    };
    onHidden(false);
    if (auto* mono = GetService<MonoService>()) Listen(mono->OnApplicationPauseEvent, onHidden);
    _advertisingInfo = std::make_unique<AdvertisingInfo>(*GetService<TimerService>());
    Listen(_device.OnLowMemory, [this] { MakeRoom(); });
}

void DeviceService::MakeRoom() {
    const auto* flags = GetService<ABTestingService>();
    const auto isOn = [flags](std::string_view flag) { return flags && flags->FlagEnabled(flag, false); };
    if (Config().SendLowMemory || isOn("send_low_memory_error"))
        Debugger::LogError("Low memory alert!", DescribeMemory());
    if (!Config().UnloadUnusedAssetsAfterLowMemory && !isOn("unload_unused_assets_after_low_memory")) return;
    if (auto* content = Services()->Find<AssetBundlesService>()) content->UnloadUnusedAssets();
    malloc_trim(0);  // the system gets back what is free here
}

std::string DeviceService::DescribeMemory() const {
    const auto sinceStart = static_cast<int64_t>(_clock.RealTime());
    const MemoryUse memory = ReadMemoryUse();
    std::string text =
        "Time since start: " + TimerFormatter{.UseSuffix = true, .AutoTrim = true}.FormatTime(sinceStart);
    const auto add = [&text](const char* name, auto value) {
        text += "\n" + (name + (": " + std::to_string(value)));
    };
    add("Temp Allocator Size", memory.tempAllocatorSize);
    add("Total Allocated Memory", _device.TotalAllocatedMemory());
    add("Total Reserved Memory", memory.totalReservedMemory);
    add("Total UnusedReserved Memory", memory.totalUnusedReservedMemory);
    add("Mono Used Size", memory.used);
    add("Mono Heap Size", memory.totalReservedMemory);
    add("Graphics Memory Size", ReadGraphics().memoryMegabytes);
    add("System Memory Size", _device.GetSystemMemorySize());
    add("time", sinceStart);
    return text;
}

bool DeviceService::IsTablet() const { return _camera && vantrel::IsTablet(_camera->Pixels(), GetDPI()); }

PlatformAppType DeviceService::GetPlatformType() const {
    const auto* build = Configs() ? Configs()->GetConfig<AndroidBaseConfig>() : nullptr;
    return build && build->IsAmazon ? PlatformAppType::Amazon : PlatformAppType::Android;
}

std::string DeviceService::ClientVersion() const {
    return ClientVersionUtils::Version(_device.ApplicationVersion());
}

std::string DeviceService::GetLocalPlayerID() {
    if (!_localPlayerID.empty()) return _localPlayerID;
    _localPlayerID = _preferences.GetText(LOCAL_PLAYER_ID);
    if (_localPlayerID.empty()) {
        _localPlayerID = NewGuid() + "_" + ClientVersion() + "_" + std::string(EnumName(GetPlatformType())) +
                         "_" + std::to_string(ToTicks(ToUnixMs(TimeUtils::ToLocal(_clock.UtcNow()))));
        _preferences.SetText(LOCAL_PLAYER_ID, _localPlayerID);
        _preferences.Save();
    }
    return _localPlayerID;
}

void DeviceService::OpenAppStore(Done callback) {
    const std::string& link =
        GetPlatformType() == PlatformAppType::Amazon ? Config().amazonMarketLink : Config().playMarketLink;
    const bool isOpen = !link.empty() && _device.OpenUrl(link);
    Report(callback, isOpen ? Result() : Result::Failure("there is no store"));
}

void DeviceService::OpenRateUsDialog() { Debugger::Log("[Device] in-app review requested"); }

}  // namespace vantrel
